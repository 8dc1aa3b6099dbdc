// Where people spend their free time.
#include "npc/room.h"

TEST_CASE_FIXTURE(Room, "visitors to the shrine choose places where nobody stands") {
    vec3 middle, from, taken;
    SUBCASE("in a corner, to which all places beyond it lead") {
        middle = {16.5f, 0, 16.5f}, from = {12, 0, 12}, taken = {19.7f, 0, 19.7f};
    }
    SUBCASE("before the shrine, where newcomers pray") {
        middle = {0, 0, 0}, from = {0, 0, -16}, taken = {0, 0, -1.5f};
    }
    createObject("13 shrine", landmarks->object().childNamed("wayPoints"))->setPosition(middle);
    landmarks->onStart();
    main->datetime = clockAt(12);
    const Ref<Character> other = add(4, {}, taken), who = add(5, {}, from);
    // A single visit shows only one choice of place, so many are made, with both people put back
    // at their starting points each time.
    for (int visits = 0; visits < 150; visits++) {
        who->object().setPosition(from);
        other->object().setPosition(taken);
        who->newGoal0(st::shrine, nullptr);
        // A goal equal to the starting point stands for "nothing chosen yet"; the loop below waits
        // up to 60 frames for it to change.
        who->goalPos = from;
        for (int i = 0; i < 60 && who->goalPos == from; i++) frames(1);
        REQUIRE(who->goalPos != from);
        CHECK(flatDistance(who->goalPos, taken) > 0.8f);
    }
}
