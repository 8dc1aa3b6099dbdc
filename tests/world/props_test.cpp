#include "world/props.h"

#include <doctest/doctest.h>

#include <map>

#include "character/people.h"
#include "engine/physics/physics.h"
#include "world/scenery/auto_city.h"

TEST_CASE("a person who bumps into a sign stops for a moment, the player doesn't") {
    People people;
    Ref<Character> who = people.add(5, {});
    who->main = people.main;
    ObjectRef sign = create("structures/folding sign", vec3(0, 0, 0.2f));
    people.frames(5);
    CHECK(who->wait);
    people.frames(90);
    CHECK_FALSE(who->wait);

    Ref<Character> player = people.add(2, {}, vec3(20, 0, 0));
    player->object().rename("player");
    sign->setPosition(vec3(20, 0, 0.2f));
    people.frames(5);
    CHECK_FALSE(player->wait);
}

TEST_CASE("a vehicle knocks barrels away harder the faster it drives") {
    People people;
    Ref<Character> player = people.add(2, {}, vec3(50, 0, 0));
    create("Road/CrossX");
    auto hit = [&](bool rides, float speed) {
        player->isMobile = rides;
        player->speed = speed;
        ObjectRef barrel = create("structures/barrel", vec3(0, 0, 0)), car = createObject("Jeep");
        barrel->get<Body>()->setGravity(false);
        people.frames(2);
        car->setPosition({0, 0.5f, -0.9f});
        car->add<Collider>()->setShape(Collider::Shape::box, {1, 1, 1});
        people.frames(4);
        const float pace = glm::length(barrel->get<Body>()->velocity());
        barrel->destroy(), car->destroy();
        people.frames(2);
        return pace;
    };
    CHECK(hit(false, 10) < 0.5f);
    CHECK(hit(true, 0) < 0.5f);
    const float slow = hit(true, 4), fast = hit(true, 20);
    CHECK(slow > 2);
    CHECK(fast > slow * 1.5f);
}

TEST_CASE("the suburb has all its streets, and no house blocks the ways in") {
    People people;
    ObjectRef city = createObject("AutoCity");
    createObject("Road", city);
    auto plan = city->add<AutoCity>();
    plan->topx = 0, plan->topy = 450;
    plan->keepFree = {{-10, 220, 60, 230}};
    people.frames(2);
    std::map<std::string, int> count;
    for (Object& piece : find("/AutoCity/Road")->children()) {
        const vec3 at = piece.position();
        std::string name = piece.name().text();
        const bool street = name.starts_with("Street") || name.starts_with("Cross");
        count[street ? name : "house"]++;
        if (street) continue;
        if (at.z > 40 && at.z < 400) CHECK(at.x > 28);  // the westernmost blocks only have their eastern rows of houses
        CHECK_FALSE((at.x < 60 && at.z > 220 && at.z < 230));
    }
    CHECK(count["CrossX"] == 10);
    CHECK(count["CrossT"] == 10);
    CHECK(count["Street1Lane90m"] == 15);
    CHECK(count["Street1Lane60m"] == 16);
    CHECK(count["house"] > 500);
}

TEST_CASE("a bicycle's wheels turn as far as the bicycle rolls") {
    People people;
    const ObjectRef bicycle = create("vehicles/bicycle");
    people.frames(2);
    const ObjectRef wheel = bicycle->findContaining("Cylinder098");
    auto turned = [&](float step) {
        const quat before = wheel->localRotation();
        for (int i = 0; i < 10; i++) {
            bicycle->setPosition(bicycle->position() + bicycle->forward() * step);
            people.frames(1);
        }
        return glm::degrees(glm::angle(glm::inverse(before) * wheel->localRotation()));
    };
    CHECK(turned(0) < 0.1f);
    CHECK(turned(0.02f) == doctest::Approx(60).epsilon(0.05));
}

TEST_CASE("the steps in front of a house are solid from behind, too") {
    People people;
    create("places/house", vec3(0, 2.8f, 0));
    people.frames(1);
    const Hit hit = castRay({0, 1, 0.65f}, {-1, 0, 0}, 3);  // hits the porch from below
    REQUIRE(hit);
    CHECK(hit.distance == doctest::Approx(0.7f));
}

TEST_CASE("thin poles, hedges and bushes are solid") {
    People people;
    struct Thin {
        const char* model;
        vec3 part;  ///< a visible point at hip height
    };
    constexpr Thin all[] = {
        {"structures/parasol", {0.04f, 0.8f, 0}},       {"structures/swing frame", {1, 0.8f, 0.48f}},
        {"structures/bus stop sign", {-0.6f, 0.8f, 0}}, {"gardens/hedge", {0, 0.7f, 0.2f}},
        {"gardens/azaleas", {0.1f, 0.7f, -0.2f}},       {"gardens/washing", {1.2f, 0.8f, 0}}};
    for (const Thin& one : all) {
        CAPTURE(one.model);
        const ObjectRef thing = create(one.model, vec3(0));
        people.frames(1);
        CHECK(castSphere(one.part + vec3(0, 0, 2), {0, 0, -1}, 0.02f, 2, seesStandard | seesItems));
        thing->destroy();
        people.frames(1);
    }
}
