// Start here: one person uses the whole engine layer once.
//
//     ./test -tc="the first room"              plays it without graphics and checks it
//     WINDOW=1 ./test -tc="the first room"     shows it
//
// Anna comes in, walks round a table to a chair and sits. A ball falls into the room and startles her, she falls off the
// chair like a sack, and gets up again.
#include <doctest/doctest.h>

#include <cstdlib>

#include "engine/animation/animator.h"
#include "engine/engine.h"
#include "engine/nav/navigation.h"
#include "engine/physics/ragdoll.h"
#include "engine/scene/scene.h"

namespace {
/// What Anna does. A component hangs on an object; the frame loop calls the steps that it overrides.
class Visitor final : public Component {
public:
    Ref<Animator> body;  // others may take it away, so fields keep handles, never pointers
    ObjectRef chair;
    std::vector<std::string> diary;

    void onStart() override {
        body = object().getBelow<Animator>();
        chair = find("/Room/Chair");
        start(visit());  // a routine belongs to the component that starts it, and ends with it
    }

    /// An activity is one function that waits.
    Routine<> visit() {
        co_await walkTo(chair->position() + chair->forward() * 0.45f);
        diary.push_back("arrived");
        co_await sitDown();
        diary.push_back("sits");

        find("/Room/Ball")->get<Body>()->setKinematic(false);  // let go, it falls
        co_await seconds(1);
        body->trigger("Surprised");  // a gesture ends by itself
        co_await seconds(0.5);

        Ref<Ragdoll> limbs = body->object().getOrAdd<Ragdoll>();
        limbs->fall(vec3(25, 10, 0));
        diary.push_back("falls");
        while (!limbs->atRest()) co_await nextFrame();
        diary.push_back("lies at " + std::to_string(int(body->bone(Bone::hips)->position().y + 0.5f)));

        body->set("SitDown", false);
        limbs->getUp();
        co_await seconds(1.5);
        diary.push_back("stands");
    }

    Routine<> walkTo(vec3 goal) {
        nav::Path path = nav::findPath(object().position(), goal);
        for (vec3 corner : path.corners)
            while (flatDistance(object().position(), corner) > 0.01f) {
                vec3 here = object().position();
                object().setPosition(moveTowards(here, corner, 1.4f * frameTime));
                object().setRotation(rotateTowards(object().rotation(), lookYaw(corner - here, object().rotation()), 6));
                body->set("speed", 1.4f);
                co_await nextFrame();
            }
        body->set("speed", 0.f);
    }

    Routine<> sitDown() {
        object().setRotation(chair->rotation());
        body->set("SitDown", true);
        while (!body->playing("SitDown")) co_await nextFrame();
    }
};
}  // namespace

TEST_CASE("the first room") {
    bool window = std::getenv("WINDOW");
    Engine::start({.mode = window ? Settings::Mode::window : Settings::Mode::headless});
    loadScene("first room");  // assets/scenes/first room.json
    Engine::frame();          // scenes are switched when a frame ends

    ObjectRef anna = createObject("Anna");
    anna->setPose({-2.5f, 0, 0}, yaw(90));
    create("Velmora/f02_h_noRag", anna);  // a stored model: assets/models/people.json
    Ref<Visitor> visitor = anna->add<Visitor>();

    float nearestToTable = 9;
    double begun = timeNow();
    Engine::run([&] {
        vec3 here = anna->position();
        vec2 besideTable = glm::max(glm::abs(vec2(here.x, here.z)) - vec2(0.6f, 1.5f), vec2(0));
        nearestToTable = std::min(nearestToTable, glm::length(besideTable));
        if ((!visitor->diary.empty() && visitor->diary.back() == "stands") || timeNow() > begun + 60) Engine::quit();
    });

    CHECK(visitor->diary == std::vector<std::string>{"arrived", "sits", "falls", "lies at 0", "stands"});
    CHECK(nearestToTable > 0.05f);  // she walked round it
    CHECK(find("/Room/Ball")->position().y < 0.2f);
    CHECK(anna->position().y == doctest::Approx(0).epsilon(0.05));
    Engine::stop();
}
