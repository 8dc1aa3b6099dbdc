// Restrooms: closed cabins, of which there are few.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
constexpr float urgent = 80, atEase = 20;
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
                               sex ? landmark(main2, mark::boysRoom) : toilet03, sex ? nullptr : landmark(main2, mark::girlsRoom2)};
    const ObjectRef* nearest = nullptr;
    auto away = [&](const ObjectRef& room) { return glm::distance(room->position(), object().position()); };
    for (const ObjectRef& room : rooms)
        if (room && (!nearest || away(room) < away(*nearest))) nearest = &room;
    if (nearest) main->warp(this, (*nearest)->position());
}

Routine<> Character::stateGotoToilet() {
    const ObjectRef hall = goal;  // with the wash basins, where people wait
    std::vector<ObjectRef> cabins = {Main::Toilet01Pos, Main::Toilet02Pos};
    if (hall && hall == landmark(main2, mark::girlsRoom2)) cabins = {landmark(main2, mark::girlsRoom2Cabin)};

    co_await scaledWait(2, 3);
    speed = randomFloat(2, 4);
    standUp();
    if (urine < urgent || !hall || !co_await walkToGoal()) co_return goOnWith(st::freetime);
    personalSpaceMini();
    Seat mine = takeNearest(*this, cabins);
    if (!mine) {
        showTalkText(words("早く出ろー", "hurry up"));
        angrySakura();
    }
    while (!mine) {
        if (urine < urgent) co_return goOnWith(st::freetime);
        co_await nextFrame();
        mine = takeNearest(*this, cabins);
    }
    co_await useCabin(mine.place);
    mine.giveBack();
    goal = hall;
    if (co_await walkToGoal() && goal) object().setRotation(goal->rotation());
    personalSpaceMini();
    co_await scaledWait(3, 4);
    goOnWith(st::freetime);
}

Routine<> Character::stateMensToilet() {
    const ObjectRef room = landmark(main2, mark::boysRoom);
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
        if (Seat cabin = takeNearest(*this, main2->mensToilets)) {
            co_await useCabin(cabin.place);
            continue;
        }
        showTalkText(words("早く出ろー", "hurry up"));
        angrySakura();
        co_await scaledWait(2, 4);
    }
    goOnWith(st::freetime);
}
