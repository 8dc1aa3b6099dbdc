// People in a cardboard box.
#include "combat/afflictions.h"
#include "npc/doing.h"
#include "npc/room.h"

TEST_CASE_FIXTURE(Room, "a person hidden in a box wanders about, but not through walls") {
    constexpr float wall = 20;
    // Starts 1.5 from two walls at once, where a step in a wrong direction soon leaves the room.
    const vec3 corner(wall - 1.5f, 0, wall - 1.5f);
    Ref<Character> who = add(3, {}, corner);
    frames(1);
    who->state = st::inBox;
    who->newGoal();
    float farthest = 0;
    for (int i = 0; i < 3600; i++) {
        frames(1);
        const vec3 at = who->object().position();
        REQUIRE(std::max(std::abs(at.x), std::abs(at.z)) < wall);
        // Keeps the greatest distance from the start. Without it, someone who never moved would
        // pass the wall check too.
        farthest = std::max(farthest, flatDistance(at, corner));
    }
    CHECK(farthest > 2);
    CHECK(isInBox(*who));
    fallAsleep(*who);  // otherwise the box would hang in the air
    CHECK(!who->tempItem);
}

TEST_CASE_FIXTURE(Room, "a giant's box is as large as the giant") {
    Ref<Character> who = add(3, {});
    frames(1);
    // The size is set before the box appears, so the box has to take it from its wearer.
    who->object().setLocalSize(vec3(3));
    who->state = st::inBox;
    who->newGoal();
    frames(60);
    REQUIRE(who->tempItem);
    CHECK(who->tempItem->size().y == doctest::Approx(3));
}
