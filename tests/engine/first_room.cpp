// Start here: one person uses the whole engine layer once.
//
//     ./test -tc="the first room"              plays it without graphics and checks it
//     WINDOW=1 ./test -tc="the first room"     shows it
//
// Anna walks round a table to a chair and sits. A ball falls, its bounce startles her off the chair, and she gets up
// again. The objects of the room are data: assets/scenes/first room.json.
#include <doctest/doctest.h>

#include <cstdlib>

#include "engine/animation/animator.h"
#include "engine/engine.h"
#include "engine/nav/navigation.h"
#include "engine/physics/ragdoll.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"

namespace {
/// What an object does is written in components that are attached to it. The frame loop calls the functions that a
/// component overrides; engine/scene/component.h lists all of them in their order.
class Ball final : public Component {
public:
    int bounces = 0;
    void onTouch(const Touch& touch) override {
        if (touch.speed < 0.5f) return;
        bounces++;
        object().getOrAdd<SoundSource>()->playOnce("se27", touch.speed / 8);
    }
};

class Visitor final : public Component {
public:
    Ref<Animator> body;  // other code may destroy these, so fields keep handles, never pointers
    ObjectRef chair, watched;
    std::vector<std::string> diary;
    bool done = false;

    void onStart() override {
        body = object().getBelow<Animator>();
        chair = find("/Room/Chair");
        start(visit());  // a routine belongs to the component that starts it, and ends with it
    }

    /// Between animation and drawing a body can be given goals. They hold for this frame only.
    void onPose() override {
        if (watched) body->lookAt(watched->position(), {.body = 0.2f});
    }

    /// An activity is one function that waits between its steps.
    Routine<> visit() {
        co_await walkTo(chair->position() + chair->forward() * 0.3f);
        diary.push_back("arrived");
        co_await sitDown();
        diary.push_back("sits");

        Ref<Ball> ball = find("/Room/Ball")->add<Ball>();
        watched = ball->object();
        ball->object().get<Body>()->setKinematic(false);  // the ball falls
        while (!ball->bounces) co_await nextFrame();
        body->trigger("Surprised");  // a gesture ends by itself
        co_await seconds(0.4);
        watched = nullptr;

        Ref<Ragdoll> limbs = body->object().getOrAdd<Ragdoll>();
        limbs->fall(chair->forward() * 25.f + chair->right() * 15.f, "Spine");
        diary.push_back("falls");
        while (!limbs->atRest()) co_await nextFrame();
        diary.push_back(body->bone(Bone::head)->position().y < 0.5f ? "lies" : "hangs");

        body->set("SitDown", false);
        limbs->getUp();
        do co_await nextFrame();
        while (body->playing("GetUp"));
        diary.push_back("stands");
        co_await seconds(1);
        done = true;
    }

    Routine<> walkTo(vec3 goal) {
        nav::Path path = nav::findPath(object().position(), goal);
        for (vec3 corner : path.corners)
            while (flatDistance(object().position(), corner) > 0.01f) {
                vec3 here = object().position();
                object().setPosition(moveTowards(here, corner, 1.2f * frameTime));
                object().setRotation(
                    rotateTowards(object().rotation(), lookYaw(corner - here, object().rotation()), 6));
                body->set("speed", 1.2f);
                co_await nextFrame();
            }
        body->set("speed", 0);
    }

    Routine<> sitDown() {
        object().setRotation(chair->rotation());
        body->set("SitDown", true);
        while (!body->playing("SitDown") || flatDistance(object().position(), chair->position()) > 0.01f) {
            object().setPosition(moveTowards(object().position(), chair->position(), frameTime));
            co_await nextFrame();
        }
        co_await seconds(1);
    }
};
}  // namespace

TEST_CASE("a visitor to the first room walks round the table, sits, falls and stands up") {
    bool window = std::getenv("WINDOW");
    Engine::start({.mode = window ? Settings::Mode::window : Settings::Mode::headless});
    loadScene("first room");
    Engine::frame();  // scenes are switched when a frame ends

    ObjectRef anna = find("/Anna");
    Ref<Visitor> visitor = anna->add<Visitor>();
    float nearestToTable = 9;
    double begun = timeNow();
    Engine::run([&] {  // called before each frame
        vec3 here = anna->position() - find("/Room/Table")->position();
        vec2 beside = glm::max(glm::abs(vec2(here.x, here.z)) - vec2(0.5f, 0.65f), vec2(0));
        nearestToTable = std::min(nearestToTable, glm::length(beside));
        if (visitor->done || timeNow() > begun + 60) Engine::quit();
    });

    CHECK(visitor->diary == std::vector<std::string>{"arrived", "sits", "falls", "lies", "stands"});
    CHECK(nearestToTable > 0.15f);  // she walked round it
    CHECK(find("/Room/Ball")->position().y < 0.2f);
    CHECK(visitor->body->bone(Bone::head)->position().y > 1.3f);
    Engine::stop();
}
