// Paths lead round solid things, so that the player can follow anybody on foot.
#include <doctest/doctest.h>

#include "character/character.h"
#include "core/first_day.h"
#include "engine/base/random.h"
#include "engine/nav/nav_area.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "world/landmarks.h"
#include "world/trip.h"

namespace {
bool isPassable(const Object& thing) {
    const Ref<NavShape> shape = thing.getAbove<NavShape>();
    return shape && shape->use != nav::Use::solid;
}
}  // namespace

TEST_CASE("paths don't lead through solid things or double back") {
    FirstDay day;
    day.play();
    const vec3 gate = person(Character::playerNo)->object().position();
    std::vector<vec3> places;
    for (int i = 0; i < 3000; i++) {
        vec3 place;
        const vec3 draw(randomFloat(-165, 100), 0, randomFloat(-185, 165));
        if (nav::nearest(draw, 2, place) && nav::canReach(gate, place)) places.push_back(place);
    }
    REQUIRE(places.size() > 1000);
    CHECK(nav::findPath({-70, 0, 42.2f}, {-17.8f, 0, 41.5f}).length() < 62);  // crosses the street before the goal
    constexpr vec3 hips{0, 0.75f, 0};
    constexpr float thin = 0.08f;
    for (size_t i = 1; i < places.size(); i++) {
        const nav::Path way = nav::findPath(places[i - 1], places[i]);
        for (size_t k = 2; k < way.corners.size(); k++) {
            const vec3 corner = way.corners[k - 1], before = corner - way.corners[k - 2],
                       after = way.corners[k] - corner;
            CAPTURE(corner.x);
            CAPTURE(corner.z);
            CHECK(glm::dot(normalized({before.x, 0, before.z}), normalized({after.x, 0, after.z})) > -0.95f);
            const bool hops = before.y * after.y < 0 && std::abs(before.y) > 1.3f * flatDistance(before, vec3(0)) &&
                              std::abs(after.y) > 1.3f * flatDistance(after, vec3(0));
            CHECK(!hops);
        }
        for (size_t k = 1; k < way.corners.size(); k++) {
            const vec3 from = way.corners[k - 1], along = way.corners[k] - from;
            const Hit hit = castSphere(from + hips, normalized(along), thin, glm::length(along), seesStandard);
            if (!hit || hit.object->getAbove<Body>()) continue;  // moving things are avoided on the way
            if (isPassable(*hit.object)) continue;               // people walk through the stage's curtain
            CAPTURE(hit.object->name().text());
            CAPTURE(hit.point.x);
            CAPTURE(hit.point.z);
            CHECK(hit.object->parent()->name().text() == "slide tower");  // people step over the ends of the slides
        }
    }
}

TEST_CASE("there is no walkable ground under large fixed obstacles") {
    FirstDay day;
    day.play();
    for (const Ref<Collider>& shape : everyOf<Collider>()) {
        const Object& thing = shape->object();
        const std::string& name = thing.name().text();
        const bool letsThrough = name.find("oor") != name.npos || isPassable(thing);
        if (shape->trigger || letsThrough || thing.getAbove<Body>() || thing.getAbove<Character>() ||
            name == "FerrisWheel")
            continue;
        const vec3 size = shape->size * thing.size(), middle = thing.toWorld(shape->centre);
        const vec3 foot = middle - vec3(0, size.y / 2, 0);
        vec3 ground;
        constexpr float wide = 0.45f, step = 0.15f;
        if (std::min(size.x, size.z) < wide || size.y < step) continue;
        CAPTURE(name);
        CAPTURE(middle.x);
        CAPTURE(middle.z);
        CHECK(!(nav::nearest(foot, 0.3f, ground) && flatDistance(ground, foot) < 0.05f && ground.y < middle.y));
    }
}

TEST_CASE("paths don't cut through the player's home, but lead in by both doors") {
    FirstDay day;
    day.play();
    constexpr vec3 fromSchool(-22, 0, 11.8f), garden(0, 0, 5), porch(18.7f, 0, 4.8f), park(26, 0, -30), bed(5.6f, 0, 8),
        table(9.5f, 0, 5);
    const auto isInside = [](vec3 at) { return at.x > 3.6f && at.x < 13.4f && at.z > -1.1f && at.z < 10.9f; };
    const auto leadsThrough = [&](vec3 from, vec3 to) {
        const std::vector<vec3> way = nav::findPath(from, to).corners;
        for (size_t i = 1; i < way.size(); i++)
            for (float part = 0; part < 1; part += 0.05f)
                if (isInside(glm::mix(way[i - 1], way[i], part))) return true;
        return false;
    };
    for (vec3 there : {porch, park})
        for (vec3 here : {fromSchool, garden}) {
            CAPTURE(here.x);
            CAPTURE(there.x);
            CHECK(!leadsThrough(here, there));
            CHECK(!leadsThrough(there, here));
        }
    for (vec3 room : {bed, table}) {
        CHECK(nav::findPath(garden, room).length() < 15);
        CHECK(nav::findPath(porch, room).length() < 20);
    }
}

TEST_CASE("a person's place beside their goal is never behind a wall or a counter") {
    FirstDay day;
    day.play();
    Character& boy = *person(7);
    const ObjectRef locker = Character::getLocker(boy.no), store = landmark(boy.main2, mark::schoolStore);
    REQUIRE(locker);
    REQUIRE(store);
    const vec3 atCounter = store->position() + vec3(0.3f, 0, 1.8f);
    for (vec3 goal : {locker->position() + locker->forward() * 0.5f, atCounter})
        for (float turn = 0; turn < 360; turn += 45) {
            CAPTURE(goal.x);
            CAPTURE(turn);
            boy.goal = nullptr, boy.goalNo = -1;
            boy.goalPos = goal;
            boy.goalBias = yaw(turn) * vec3(0, 0, 1.4f);
            boy.calcPath();
            constexpr vec3 knee(0, 0.5f, 0);
            CHECK(!lineBlocked(goal + knee, boy.goalPos + knee, seesStandard | seesItems));
        }
}

TEST_CASE("people on the shrine's steps walk on them, not above them") {
    Trip trip;
    Character& who = *trip.friend_;
    who.timer5 = 1e6f;  // prevents the person's own ideas
    int arrived = 0;
    float highest = 0;
    for (float x : {-112.f, -104.f, -96.f, -88.f})
        for (bool isUp : {true, false}) {
            const vec3 street(x, 0, 84), yard(-100 + (x + 100) / 6, 1.2f, 91);
            who.stopAll();
            who.object().setPosition(isUp ? street : yard);
            who.headFor(isUp ? yard : street);
            who.goalBias = vec3(0);
            who.speed = 2;
            who.isGoal = who.isGoal2 = false;
            who.calcPath();
            for (int i = 0; i < 60 * 15 && !who.isGoal; i++) {
                Engine::frame();
                constexpr vec3 knee(0, 0.5f, 0);
                const Hit ground = castRay(who.object().position() + knee, {0, -1, 0}, 2);
                REQUIRE(ground);
                highest = std::max(highest, ground.distance - knee.y);
            }
            arrived += who.isGoal;
        }
    CHECK(arrived == 8);
    CHECK(highest < 0.18f);
}

TEST_CASE("the player can't walk through the soldier at the heliport") {
    Trip trip;
    Character& player = *trip.player;
    const ObjectRef soldier = find("/Town/soldier");
    REQUIRE(soldier);
    const vec3 ahead = soldier->forward();
    trip.main->warp(&player, soldier->position() + ahead * 1.5f);
    for (int i = 0; i < 120; i++) {
        player.cc->move(ahead * -0.03f);
        Engine::frame();
        REQUIRE(flatDistance(player.object().position(), soldier->position()) > 0.35f);
    }
}
