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
}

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
        pointText("-" + std::to_string(int(urine)), 0xFFFFFF);
        urine = 0;
        playSound(Main::se12);
    }
    object().setPosition(before);
    showTalkText(words("すっきり", "I feel so much better"));
    smileSakura();
    emotion += 10;
}

Routine<> Character::stateGotoToilet() {
    struct Cabin {
        int* user;
        ObjectRef place;
    };
    const ObjectRef hall = goal;  // with the wash basins, where people wait
    std::vector<Cabin> cabins;
    if (cafeType == 0)
        cabins = {{&Main::Toilet01, Main::Toilet01Pos}, {&Main::Toilet02, Main::Toilet02Pos}};
    else
        cabins = {{&Main::Toilet03, landmark(main2, 64)}};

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
    const ObjectRef room = landmark(main2, 1);
    if (urine < atEase || !room) co_return goOnWith(st::freetime);
    showTalkText(words("男子トイレに行きます", "I'll go to\n the boys restroom."));
    standUp();
    while (urine >= atEase) {
        for (const Ref<Character>& girl : Main::chcc) {
            if (!girl || girl->sex || girl->isDead || !girl->inMensToilet || !inMensToilet) continue;
            if (!lookable(girl->no, 5)) continue;
            Holding still(*this, &Character::wait);
            showTalkText(words("なんで\nいるの？", "Why？"));
            LookAtNow(girl->no);
            co_await gesture("Embar");
            co_await scaledWait(3, 6);
            break;
        }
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
