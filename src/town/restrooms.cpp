// Restrooms: closed cabins, of which there are few.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/claims.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
constexpr float urgent = 80, atEase = 20;
constexpr size_t boysRoom = 1, townHall = 65;
}  // namespace

/// Behind a closed door, and out again.
Routine<> Character::useCabin(ObjectRef cabin) {
    goal = cabin;
    goalNo = -1;
    goalBias = vec3(0);
    if (!cabin || !co_await walkToGoal() || urine < atEase) co_return;
    const vec3 before = object().position();
    showTalkText("");
    {
        Holding inside(*this, &Character::wait);
        object().setPose(cabin->position(), cabin->rotation());
        co_await scaledWait(6, 12);
        urine = 0;
        playSound(Main::se12);
    }
    object().setPosition(before);
    showTalkText(words("すっきり", "I feel so much better"));
    smileSakura();
    emotion += 10;
}

/// The player at the limit: the nearest restroom just in time, and little to be proud of.
void Character::hurryToRestroom() {
    showTalkText(words("間に合った…", "I just made it."));
    urine = 0;
    emotion -= 20;
    if (wait || freeze || isCommunicate || isMobile || isSki || isSliding || object().parent()) return;
    constexpr size_t atHome = 19;
    const ObjectRef rooms[] = {atHome < main->points.size() ? main->points[atHome] : nullptr,
                               sex ? landmark(main2, boysRoom) : toilet03, sex ? nullptr : landmark(main2, townHall)};
    const ObjectRef* nearest = nullptr;
    auto away = [&](const ObjectRef& room) { return glm::distance(room->position(), object().position()); };
    for (const ObjectRef& room : rooms)
        if (room && (!nearest || away(room) < away(*nearest))) nearest = &room;
    if (nearest) main->warp(this, (*nearest)->position());
}

Routine<> Character::stateGotoToilet() {
    struct Cabin {
        int* user;
        ObjectRef place;
    };
    const ObjectRef hall = goal;  // with the wash basins, where people wait
    std::vector<Cabin> cabins;
    if (hall && hall == landmark(main2, townHall))
        cabins = {{&Main::Toilet03, landmark(main2, 64)}};
    else
        cabins = {{&Main::Toilet01, Main::Toilet01Pos}, {&Main::Toilet02, Main::Toilet02Pos}};

    co_await scaledWait(2, 3);
    speed = randomFloat(2, 4);
    standUp();
    if (urine < urgent || !hall || !co_await walkToGoal()) co_return goOnWith(st::freetime);
    personalSpaceMini();
    auto free = [&] {
        return std::find_if(cabins.begin(), cabins.end(), [](const Cabin& c) { return *c.user == -1; });
    };
    if (free() == cabins.end()) {
        showTalkText(words("早く出ろー", "hurry up"));
        angrySakura();
    }
    while (free() == cabins.end()) {
        if (urine < urgent) co_return goOnWith(st::freetime);
        co_await nextFrame();
    }
    {
        auto mine = free();
        Claim door(main, *mine->user, no);
        co_await useCabin(mine->place);
    }
    goal = hall;
    if (co_await walkToGoal() && goal) object().setRotation(goal->rotation());
    personalSpaceMini();
    co_await scaledWait(3, 4);
    goOnWith(st::freetime);
}

Routine<> Character::stateMensToilet() {
    const ObjectRef room = landmark(main2, boysRoom);
    if (urine < atEase || !room) co_return goOnWith(st::freetime);
    showTalkText(words("男子トイレに行きます", "I'll go to\n the boys restroom."));
    standUp();
    while (urine >= atEase) {
        if (glm::distance(object().position(), room->position()) > 2) {
            if (!co_await walkNear(room->position())) {
                co_await scaledWait(1, 3);
                continue;
            }
            personalSpaceMini();
        }
        if (Seat cabin = claimNearest(*this, main2->mensToilets, main2->mensToiletsOwn)) {
            co_await useCabin(cabin.place);
            continue;
        }
        showTalkText(words("早く出ろー", "hurry up"));
        angrySakura();
        co_await scaledWait(2, 4);
    }
    goOnWith(st::freetime);
}
