/*
 * Checks how goats, pets and sea animals move, eat and come to rest. The small cases build a
 * People world, set an animal's state or surroundings by hand, run some frames and then look at
 * where it is and what it does. The long swim plays the real first day instead and drives the fish
 * by calling their onFrame directly.
 */
#include "world/animals/animals.h"

#include <doctest/doctest.h>

#include "character/people.h"
#include "core/first_day.h"
#include "engine/physics/physics.h"
#include "social/company.h"

TEST_CASE("an animal on a trail stops exactly at its end, however fast it moves") {
    People people;
    ObjectRef who = createObject("goat");
    for (float pace : {1.f, 50.f, 5000.f}) {
        who->setPose(vec3(0), yaw(0));
        Trail trail;
        trail.straight({0, 0, 3});
        float farthest = 0;
        // The limit keeps a trail that never ends from hanging the test, yet has to be enough for
        // the slowest pace, 1, over a length of 3.
        for (int i = 0; i < 400 && !trail.ended(); i++) {
            trail.follow(*who, pace);
            // Keeps the farthest point, not the last, so that running past the end and coming back
            // fails too.
            farthest = std::max(farthest, who->position().z);
        }
        CHECK(trail.ended());
        CHECK(farthest == doctest::Approx(3));
    }
}

TEST_CASE("a goat eats feed from the player's hand, and grazes on when its feed disappears") {
    People people;
    Ref<Character> player = people.add(2, {});
    player->main = people.main;
    ObjectRef body = create("animal/grazing goat", vec3(0, 0, 2.5f));
    Ref<Goat> goat = body->get<Goat>();
    people.frames(2);
    ObjectRef feed = create("feed", vec3(0, 0.5f, 0));
    // A kinematic body isn't pulled down by gravity, so the feed stays at hand height until it is
    // taken.
    feed->get<Body>()->setKinematic(true);
    player->holdItem = feed;
    goat->hp = 5;
    goat->esa = feed;
    goat->state = Goat::smells;
    goat->timer = 0;
    people.frames(200);
    CHECK_FALSE(player->holdItem);
    people.frames(330);
    // Nothing here assigns to `feed`; it turns false because its object has been destroyed.
    CHECK_FALSE(feed);
    CHECK(goat->hp == goat->hpMax);

    // Far enough away that the goat is still on its way when the feed is destroyed a few frames
    // later.
    ObjectRef stolen = create("feed", vec3(0, 0, 30));
    goat->esa = stolen;
    goat->state = Goat::smells;
    goat->timer = 0;
    people.frames(5);
    CHECK(goat->state == Goat::hurries);
    stolen->destroy();
    people.frames(2);
    CHECK(goat->state == Goat::grazes);
    CHECK(goat->speed == 1);
}

TEST_CASE("a following pet is moved along when its owner is moved to a distant place") {
    People people;
    Ref<Character> player = people.add(2, {});
    player->main = people.main;
    const ObjectRef mine = create("animal/pet", vec3(1, 0, 0)), stray = create("animal/pet", vec3(2, 0, 0));
    people.frames(2);
    // Only this pet is called, so only this one may come along. The stray stays about 83 from the
    // new place, which leaves it room to wander and still be more than 50 away.
    mine->get<animal>()->call(player->no);
    const vec3 there(60, 0, 60);
    goTogether(*player, there);
    CHECK(flatDistance(mine->position(), there) < 1);
    CHECK(flatDistance(stray->position(), there) > 50);
}

TEST_CASE("sea animals swim only while the player is at the sea") {
    People people;
    Ref<Character> player = people.add(2, {}, vec3(0, 0, -300));
    ObjectRef free = create("foods/Tuna", vec3(0, -1, -300)), held = create("foods/Tuna", vec3(5, -1, -300));
    // A fish with a parent must not swim. The exact comparison below also requires that getting
    // the parent leaves its place in the world unchanged.
    held->setParent(createObject("hand"));
    people.frames(600);
    CHECK(glm::distance(free->position(), vec3(0, -1, -300)) > 0.5f);
    CHECK(free->position().y <= -0.79f);
    CHECK(held->position() == vec3(5, -1, -300));
    // One frame runs before the position is taken, so that a change made just before the call can
    // take effect.
    const auto rests = [&] {
        people.frames(1);
        const vec3 there = free->position();
        people.frames(100);
        return free->position() == there;
    };
    people.main->pause = true;  // the rider is reading a menu
    CHECK(rests());
    people.main->pause = false;
    CHECK(!rests());
    player->object().setPosition(vec3(0));
    CHECK(rests());
}

TEST_CASE("sea animals are still moving in open water after hours of swimming" * doctest::skip(slow)) {
    FirstDay game;
    game.main->env1.quality = 1;
    game.play();
    person(Character::playerNo)->object().setPosition(vec3(-60, 0, -240));
    const std::vector<Ref<fish>> all = everyOf<fish>();
    REQUIRE(all.size() == 17);
    std::vector<vec3> before;
    // At 60 frames a second this is two hours. Positions are noted after 110 minutes, so the
    // comparison below covers the last ten. Only the fish are advanced, which leaves out the cost
    // of the whole world's frames.
    for (int i = 0; i < 60 * 60 * 120; i++) {
        if (i == 60 * 60 * 110)
            for (const Ref<fish>& one : all) before.push_back(one->object().position());
        for (const Ref<fish>& one : all) one->onFrame();
    }
    for (size_t i = 0; i < all.size(); i++) {
        const vec3 at = all[i]->object().position();
        CAPTURE(all[i]->object().name().text());
        CAPTURE(at.x);
        CAPTURE(at.y);
        CAPTURE(at.z);
        CHECK(at.y <= -0.79f);
        CHECK(at.y >= -1.51f);
        CHECK(at.z < -180);
        CHECK(glm::distance(at, before[i]) > 0.5f);
        // Nothing may block the line from the fish to a point 4 above it; a fish that has strayed
        // under solid ground fails here.
        CHECK_FALSE(lineBlocked(at, at + vec3(0, 4, 0), seesStandard));
    }
}
