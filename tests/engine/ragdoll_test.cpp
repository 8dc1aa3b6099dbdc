/*
 * Lets figures collapse onto a ground slab and steps the world frame by frame, judging the outcome
 * by where named bones end up. The first case follows one fall through rest, a shift and getting
 * up again; the second joins a standing person's hand to a fallen one's foot and pulls. In both,
 * the fall comes before bodies are looked up or moved.
 */
#include "engine/physics/ragdoll.h"

#include <doctest/doctest.h>

#include "engine/animation/animator.h"
#include "engine/render/figure.h"
#include "engine/small_world.h"

TEST_CASE("a person who falls comes to rest, and gets up where they lie") {
    World world;
    box("Ground", {0, -0.5f, 0}, {100, 1, 100});
    auto person = createObject("Body");
    person->setPosition({3, 0, 2});
    person->add<Figure>()->build({});
    auto fallen = person->add<Ragdoll>();
    ObjectRef hand = person->findNamed("RightHand");
    vec3 arm = person->findNamed("RightForeArm")->localPosition();
    frames(2);
    fallen->fall({0, 10, 60}, "Spine");
    float seconds = 0, stretched = 0;
    // The limit of 15 seconds ends the loop for a body that never settles, which then fails the
    // check for 6 seconds.
    for (; !fallen->atRest() && seconds < 15; seconds += 1 / 60.f) {
        frames(1);
        // Keeps the largest drift from the forearm's offset before the fall, so a joint that gives
        // way for a single frame is noticed too.
        stretched = std::max(stretched, glm::length(person->findNamed("RightForeArm")->localPosition() - arm));
    }
    CHECK(seconds < 6);
    CHECK(stretched < 0.15f);
    CHECK(fallen->speed() == 0);
    vec3 hips = person->findNamed("Hips")->position();
    CHECK(hips.y < 0.3f);
    CHECK(hips.y > 0);
    CHECK(person->findNamed("Head")->position().y < 0.4f);
    // The hand has no body of its own but shares the forearm's.
    CHECK(fallen->body("RightHand") == fallen->body("RightForeArm"));
    CHECK(person->findNamed("RightHand") == hand);

    fallen->moveBy({10, 0, 0});
    frames(60);
    CHECK(person->findNamed("Hips")->position().x == doctest::Approx(hips.x + 10).epsilon(0.01));
    fallen->getUp();
    CHECK(person->position().x == doctest::Approx(hips.x + 10).epsilon(0.01));
    CHECK(person->position().y == doctest::Approx(0));
    CHECK(person->findNamed("Head")->position().y > 1.2f);
    frames(60);
    CHECK(person->findNamed("Head")->position().y > 1.2f);
    CHECK(physics::load().bodies == 0);
}

TEST_CASE("a hand keeps hold of the fallen person it drags, even when both are moved far at once") {
    World world;
    box("Ground", {0, -0.5f, 0}, {100, 1, 100});
    auto person = [](const char* name, vec3 at) {
        ObjectRef body = createObject("Body", createObject(name));
        body->parent()->setPosition(at);
        body->add<Figure>()->build({});
        body->add<Animator>();
        return body;
    };
    ObjectRef victim = person("Ben", {0, 0, 0.6f}), dragger = person("Anna", {0, 0, -0.6f});
    frames(5);
    auto fallen = victim->add<Ragdoll>();
    fallen->fall({0, 0, 20});
    frames(240);
    ObjectRef hand = dragger->findNamed("RightHand"), foot = victim->findNamed("LeftFoot");
    hand->add<Body>()->setKinematic(true);
    // Brings the foot to the hand before the joint is connected, so that the grip has no gap to
    // close.
    fallen->moveBy(hand->position() - foot->position());
    auto grip = hand->add<Joint>();
    grip->kind = Joint::Kind::ball;
    grip->connect(fallen->body("LeftFoot"));
    auto held = [&] { return glm::distance(hand->position(), foot->position()) < 0.25f; };
    Object& anna = *dragger->parent();
    for (int i = 0; i < 180; i++) {
        // 1.2 m/s at 60 frames a second, so the 180 frames cover 3.6 m towards negative z.
        anna.setPosition(anna.position() - vec3(0, 0, 1.2f / 60));
        frames(1);
        CHECK(held());
    }
    CHECK(victim->findNamed("Hips")->position().z < -2);

    const vec3 leap(20, 0, 20);
    // Both sides leap by the same offset before the next frame, so the joint doesn't meet a gap of
    // 28 m.
    anna.setPosition(anna.position() + leap);
    fallen->moveBy(leap);
    frames(1);
    CHECK(held());
    frames(60);
    CHECK(held());
    grip->connect(nullptr);
    frames(120);
    CHECK(foot->position().y < 0.4f);
}
