// Evenings and nights of those who have a home of their own: the sofa, a stroll, and bed from ten to six.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "ui/texts.h"
#include "world/markers.h"

Routine<> Character::stateHome() {
    struct Home {
        size_t sofa, bed;
    };
    constexpr Home homes[] = {{7, 6}, {12, 13}, {2, 3}, {15, 14}};
    if (no >= 4) co_return void(isExit = true);
    auto point = [&](size_t number) { return number < main->points.size() ? main->points[number] : nullptr; };
    co_await liveAtHome(point(homes[no].sofa), point(homes[no].bed));
}

Routine<> Character::stateHome2() {
    Ref<OneRoom> flat = getFlat();
    if (no > 7 || !flat) co_return void(isExit = true);
    co_await liveAtHome(flat->chair, flat->bed);
}

Routine<> Character::liveAtHome(ObjectRef seat, ObjectRef bed) {
    constexpr size_t sharedPlaces[] = {1, 20, 21};
    stackPoint = 0;
    if (!sex) main->costumeEyeChange(no, pajamas, eyeColor);
    bool dressed = sex == 1;  // nobody goes out in pajamas
    auto dress = [&](bool forTown) {
        if (!sex && dressed != forTown) main->costumeEyeChange(no, forTown ? cosNo : pajamas, eyeColor);
        dressed = forTown || sex == 1;
    };
    for (;;) {
        showTalkText("");
        const int wish = main->isNight() ? 250 : randomInt(0, 999);
        goalNo = -1;
        goal = wish < 200 ? seat : wish < 300 ? bed : nullptr;
        if (wish >= 300 && wish < 600) {
            size_t place = sharedPlaces[(wish - 300) / 100];
            if (place < main->points.size()) goal = main->points[place];
        }
        if (!goal) goalPos = getPosInSight(4);
        if (goal && goal == bed && anim && anim->playing("Sleep")) {
            co_await scaledWait(20, 30);
            continue;
        }
        pose("Sleep", false);
        standUp();
        if (wish >= 300 && wish < 600) dress(true);
        if (!co_await walkToGoal()) {
            co_await scaledWait(1, 2);
        } else if (goal && goal == seat) {
            dress(false);
            sitDown(*seat);
            co_await scaledWait(6, 20);
        } else if (goal && goal == bed) {
            dress(false);
            object().setPose(bed->position(), bed->rotation());
            pose("Sleep", true);
            co_await scaledWait(10, 20);
        } else {
            personalSpace();
            co_await scaledWait(3, 10);
        }
    }
}
