#include "npc/room.h"

TEST_CASE_FIXTURE(Room, "council members who stroll through their room don't stop too close to each other") {
    landmarks->wayPoints.resize(mark::councilRoom + 1);
    landmarks->wayPoints[mark::councilRoom] = createObject("2 council");
    landmarks->CouncilChairs = landmarks->libChairs;
    std::vector<Ref<Character>> council;
    for (int slot : {3, 4, 5, 6}) council.push_back(add(slot, {}, {float(slot), 0, 6}));
    frames(1);
    for (const Ref<Character>& who : council) {
        who->state = st::council;
        who->timer5 = 1e6f;  // prevents the person's own ideas
        who->newGoal();
    }
    constexpr float shoulders = 0.6f;
    int stand = 0, crowded = 0;  // frames in which two people stand, and in which two stand too close
    for (int i = 0; i < 60 * 240; i++) {
        frames(1);
        for (const Ref<Character>& one : council)
            for (const Ref<Character>& other : council) {
                if (one->no >= other->no || !one->isGoal || !other->isGoal) continue;
                stand++;
                crowded += flatDistance(one->object().position(), other->object().position()) < shoulders;
            }
    }
    CHECK(stand > 10000);
    CHECK(crowded < 200);
}
