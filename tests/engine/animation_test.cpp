/*
 * Measures how simulated bodies move: a test starts the engine, builds a Person, sets animator
 * parameters or moves the root, lets frames pass and then compares states or bone positions with
 * limits. The animator never moves the root in these tests; they shift it themselves, frame by
 * frame, and the steps have to fit that movement. Every Person is built after Engine::start, and a
 * request to the animator shows its effect only after at least one frame.
 */
#include <doctest/doctest.h>

#include "engine/animation/graph.h"
#include "engine/animation/upright.h"
#include "engine/base/one_of.h"
#include "engine/engine.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"

namespace {
// Tests move, turn and scale the root, while the figure and the animator sit on its child. The
// skeleton is built before the animator is added. There is no destructor that removes the objects,
// so a test that wants a person gone destroys the root itself.
struct Person {
    ObjectRef root, body;
    Ref<Figure> figure;
    Ref<Animator> anim;
    explicit Person(float height = 1.6f) {
        root = createObject("npc");
        body = createObject("body", root);
        figure = body->add<Figure>();
        figure->build({.height = height});
        anim = body->add<Animator>();
    }
    vec3 place(Bone bone) const { return figure->bone(bone)->position(); }
};

// Adding 0.5 rounds to the nearest whole frame: 0.25 s gives 15 frames, and 1 / 60.f gives one
// frame even if the product comes out slightly below 1.
void frames(float seconds) {
    for (int i = 0; i < int(seconds * 60 + 0.5f); i++) Engine::frame();
}
}  // namespace

TEST_CASE("animation parameters select the right movement") {
    Engine::start({.mode = Settings::Mode::headless});
    using Set = std::pair<const char*, float>;
    // Rows with two parameters fix which one wins: Zombie beats SitDown, and speed beats Sanity
    // but not Aim. An unknown name must leave the person idle.
    struct {
        std::vector<Set> set;
        const char* state;
    } cases[] = {
        {{}, "idle"},
        {{{"speed", 1.2f}}, "Walk"},
        {{{"speed", 3}}, "Run"},
        {{{"SitDown", 1}}, "SitDown"},
        {{{"SitDown", 1}, {"SitDown2", 1}}, "SitDown2"},
        {{{"SitDown", 1}, {"Zombie", 1}}, "Zombie"},
        {{{"Zombie", 1}, {"speed", 1}}, "ZomWalk"},
        {{{"SitDown", 1}, {"APPREHENDED", 1}}, "APPREHENDED"},
        {{{"Crouch", 1}}, "CrouchIdle"},
        {{{"Crouch", 1}, {"speed", 1}}, "CrouchWalk"},
        {{{"FlyMove", 2}}, "FlyMove2"},
        {{{"Sanity", 1}}, "Sanity"},
        {{{"Sanity", 1}, {"speed", 1}}, "Walk"},
        {{{"Aim", 1}, {"speed", 1}}, "Aim"},  // only the upper body aims; the legs walk
        {{{"no such thing", 1}}, "idle"},
    };
    for (auto& [set, state] : cases) {
        Person person;
        for (auto [name, value] : set) person.anim->set(name, value);
        frames(1);
        CAPTURE(state);
        CHECK(person.anim->playing(state));
        CHECK(isUpright(*person.anim) == isOneOf(std::string_view(state), {"idle", "Walk", "Run"}));
        // Parameters are lasting values, not events, so the person must find the way back to idle
        // from every state once they are zero again.
        for (auto [name, value] : set) person.anim->set(name, 0);
        frames(1);
        CHECK(person.anim->playing("idle"));
    }
    Engine::stop();
}

TEST_CASE("every gesture interrupts the current movement and then returns to it") {
    Engine::start({.mode = Settings::Mode::headless});
    const Graph& graph = Graph::of("person");
    // The list comes from the graph itself, so a gesture added there is tested here without a new
    // row.
    for (const Graph::Way& way : graph.gestures) {
        Person person;
        const std::string &trigger = Graph::parameters()[way.parameter], &state = Graph::stateNames()[way.state];
        CAPTURE(trigger);
        const char* before = "idle";
        // The parameter's index spreads the gestures over the situations: the remainder by 3 picks
        // idle, sitting or walking, and the remainder by 2 whether the animator is enabled.
        // Parameter 7, for example, starts from SitDown (7 % 3 = 1) with the animator disabled (7
        // % 2 = 1).
        if (way.parameter % 3 == 1) person.anim->set(before = "SitDown", true);
        if (way.parameter % 3 == 2) person.anim->set("speed", 1.f), before = "Walk";
        person.anim->setEnabled(way.parameter % 2 == 0);
        frames(1);
        person.anim->trigger(trigger);
        // Must not cancel the gesture that was triggered just before it in the same frame.
        person.anim->fadeTo("idle");  // as at the start of every activity
        frames(0.25f);
        CHECK(person.anim->playing(state));
        // Together with the 0.25 s above, a clip of 2 s is checked 2.75 s after its trigger, which
        // leaves time to blend back.
        frames(graph.states[size_t(way.state)].clip->length + 0.5f);
        CHECK_FALSE(person.anim->playing(state));
        CHECK(person.anim->playing(before));
    }
    Engine::stop();
}

TEST_CASE("the movement reported as playing changes only between frames") {
    Engine::start({.mode = Settings::Mode::headless});
    Person person;
    Animator& anim = *person.anim;
    frames(0.1f);
    anim.set("SitDown", true);
    CHECK(anim.playing("idle"));
    // After 12 frames, or 0.2 s, the change is still under way: playing() keeps naming the old
    // state, and only changing() knows both.
    frames(0.2f);
    CHECK(anim.playing("idle"));  // sitting down takes 0.3 s
    CHECK(anim.changing("idle", "SitDown"));
    frames(0.2f);
    CHECK(anim.playing("SitDown"));

    anim.fadeTo("Dance");
    anim.fadeTo("Seiza");  // the last call wins
    CHECK(anim.playing("SitDown"));
    frames(1 / 60.f);
    CHECK(anim.playing("Seiza"));
    frames(0.5f);
    anim.fadeTo("Seiza");  // already playing: goes on
    frames(1 / 60.f);
    // About 32 frames have passed since Seiza began, some 0.53 s. A restart by the second fadeTo
    // would have put the time back to almost nothing.
    CHECK(anim.stateTime() > 0.5f);
    anim.fadeTo("idle");  // returns to the state that the parameters ask for
    frames(1 / 60.f);
    CHECK(anim.playing("SitDown"));
    anim.fadeTo("Dance");
    // A state entered by fadeTo outlasts the clearing of a parameter, but ends when a parameter
    // asks for another movement, as speed does below.
    anim.set("SitDown", false);
    frames(1);
    CHECK(anim.playing("Dance"));
    anim.set("speed", 1.f);
    frames(1);
    CHECK(anim.playing("Walk"));
    Engine::stop();
}

// Walks several heights at several speeds and averages how far points of the sole shift while they
// touch the ground. The root advances by speed / 60 per frame, so stride and pace have to agree
// for the feet to stay in place.
TEST_CASE("feet don't slide on the ground while a person walks straight on") {
    Engine::start({.mode = Settings::Mode::headless});
    for (float height : {1.3f, 1.6f, 1.85f})
        for (float speed : {0.5f, 1.f, 1.5f, 3.f, 4.5f}) {
            Person person(height);
            person.anim->set("speed", speed);
            constexpr int steps = 240;
            float slid = 0, stood = 0;
            vec3 before[2][2];
            for (int i = 0; i < 60 + steps; i++) {
                person.root->setPosition(person.root->position() + vec3(0, 0, speed / 60));
                Engine::frame();
                for (int side : {0, 1})
                    for (int part : {0, 1}) {  // heel and ball of the foot
                        ObjectRef foot = person.figure->bone(side ? Bone::rightFoot : Bone::leftFoot);
                        float ankle = person.figure->measures().ankle;
                        // A point on the sole, found from the ankle bone: one ankle height down,
                        // then 1.1 ankle heights forward for the ball or 0.7 back for the heel.
                        vec3 at = foot->toWorld({0, -ankle, ankle * (part ? 1.1f : -0.7f)}), &old = before[side][part];
                        // A point counts as standing if it was below 6 mm in this frame and in the
                        // one before. The first second is left out, until the walk is steady.
                        if (i > 60 && at.y < 0.006f && old.y < 0.006f) slid += std::abs(at.z - old.z), stood++;
                        old = at;
                    }
            }
            CAPTURE(height);
            CAPTURE(speed);
            // Keeps the average below meaningful: feet that never touched the ground would leave
            // nothing to divide by.
            CHECK(stood > 40);
            // At 1.5 m/s the body covers 25 mm per frame, so a standing point may shift by less
            // than 3.75 mm on average.
            CHECK(slid / stood < 0.15f * speed / 60);  // relative to the distance covered in a frame
            person.root->destroy();
        }
    Engine::stop();
}

TEST_CASE("feet don't slide on the ground while a person turns, starts or stops") {
    Engine::start({});
    Person person;
    float heading = 0, pace = 0, slid = 0, carried = 0;
    vec3 before[2];
    for (int i = 0; i < 480; i++) {
        // Each half of 240 frames stands, walks from frame 40 to 200 and stands again. The heading
        // changes in frames 71 to 200: by 130 * 1.5 = 195 degrees in the first half, and by 325
        // degrees the other way in the second.
        const int phase = i % 240;
        pace = phase < 40 || phase > 200 ? 0 : 1.2f;
        if (pace > 0 && phase > 70) heading += i < 240 ? 1.5f : -2.5f;
        person.anim->set("speed", pace);
        person.root->setPose(person.root->position() + yaw(heading) * vec3(0, 0, pace / 60), yaw(heading));
        Engine::frame();
        for (int side : {0, 1}) {
            const ObjectRef foot = person.figure->bone(side ? Bone::rightFoot : Bone::leftFoot);
            const vec3 at = foot->toWorld({0, -person.figure->measures().ankle, 0.03f}), old = before[side];
            before[side] = at;
            // Leaves out a foot that is in the air, being lifted or being set down.
            if (at.y > 0.012f || std::abs(at.y - old.y) > 0.002f) continue;
            carried++;
            // Adds 1 for a frame in which the foot shifted by more than 3 mm, not the distance, so
            // the limit below means fewer than one such frame in a hundred.
            slid += flatDistance(at, old) > 0.003f;
        }
    }
    CHECK(carried > 300);
    CHECK(slid / carried < 0.01f);
    Engine::stop();
}

// The speed parameter stays at 1 throughout while the root moves backwards, forwards or not at
// all. The steps must follow the root, so a person who is held in place doesn't walk on the spot.
TEST_CASE("a person's steps match how far the body really moves") {
    Engine::start({});
    Person person;
    person.anim->set("speed", 1.f);
    // Runs two seconds at one pace and returns how much the distance between the feet varies in
    // the second one. The first lets the change from the previous pace fade, but its steps are
    // counted too.
    auto strides = [&](float pace) {
        float least = 9, most = -9;
        int steps = 0;
        for (int i = 0; i < 120; i++) {
            person.root->setPosition(person.root->position() + vec3(0, 0, pace / 60));
            Engine::frame();
            steps += person.anim->landed().has_value();
            if (i < 60) continue;
            const float ahead = person.place(Bone::leftFoot).z - person.place(Bone::rightFoot).z;
            least = std::min(least, ahead), most = std::max(most, ahead);
        }
        // Approx adds 1 to the larger value before it applies epsilon. At a pace of 1 this allows
        // 2 to 5 steps around 3.4; at 0 even a single step fails, since 1 is more than 0.35 * 2.
        CHECK(steps == doctest::Approx(std::abs(pace) * 3.4f).epsilon(0.35));
        return most - least;
    };
    for (float pace : {-1.f, 1.f, 0.f, 1.f}) {
        CAPTURE(pace);
        CHECK((strides(pace) > 0.4f) == (pace != 0));
    }
    Engine::stop();
}

// Runs the same scene twice and reads a foot after each frame only in the second run. The results
// are compared exactly, because reading a position must not alter the pose at all.
TEST_CASE("a bone's position doesn't depend on whether somebody asked for it before") {
    vec3 seen[2];
    for (bool watched : {false, true}) {
        Engine::start({});
        Person person;
        person.anim->set("speed", 1.f);
        ObjectRef cup = createObject("cup", person.figure->bone(Bone::rightHand));
        for (int i = 0; i < 100; i++) {
            Engine::frame();
            // The gesture starts nine frames before the end, so the positions are compared while
            // the body is in quick motion.
            if (i == 90) person.anim->trigger("damage");
            if (watched) person.place(Bone::leftFoot);
        }
        seen[watched] = cup->position();
        CHECK(seen[watched] == person.place(Bone::rightHand));
        Engine::stop();
    }
    CHECK(seen[0] == seen[1]);
}

TEST_CASE("people of different heights sit on the chair with their feet on the floor") {
    Engine::start({});
    for (float height : {1.3f, 1.6f, 1.85f}) {
        Person person(height);
        person.anim->set("SitDown", true);
        frames(1);
        CAPTURE(height);
        // The hips are at 0.525 m for every height, because the seat sets them and not the length
        // of the legs.
        CHECK(person.place(Bone::hips).y == doctest::Approx(0.45f + 0.075f).epsilon(0.01));
        CHECK(std::abs(person.place(Bone::hips).z) < 0.1f);  // a person's position is that of the seat
        for (Bone foot : {Bone::leftFoot, Bone::rightFoot}) {
            CHECK(person.place(foot).y == doctest::Approx(person.figure->measures().ankle).epsilon(0.15));
            CHECK(person.place(foot).z > 0.2f);
        }
    }
    Engine::stop();
}

TEST_CASE("a giant sits on a normal chair with stretched legs") {
    Engine::start({});
    for (float size : {2.f, 3.f, 7.f}) {
        Person person;
        person.root->setLocalSize(vec3(size));
        person.anim->set("SitDown", true);
        frames(1);
        CAPTURE(size);
        const vec3 hips = person.place(Bone::hips);
        // Gives 0.525 m for size 2, 0.6 m for size 3 and 0.9 m for size 7.
        CHECK(hips.y == doctest::Approx(0.45f + 0.075f * (size - 1)).epsilon(0.01));  // their thighs are thicker, too
        for (auto [knee, foot] : {std::pair(Bone::leftLeg, Bone::leftFoot), {Bone::rightLeg, Bone::rightFoot}}) {
            CHECK(person.place(knee).y < hips.y + 0.05f * size);
            // The measures don't include the scale of the root, so they are multiplied by the size
            // here.
            CHECK(person.place(foot).y == doctest::Approx(person.figure->measures().ankle * size).epsilon(0.15));
            CHECK(person.place(foot).z > person.place(knee).z + 0.1f * size);
        }
    }
    Engine::stop();
}

namespace {
/// Touches a place in every frame while `touches` is true.
struct Toucher final : Component {
    vec3 place{0};
    bool touches = true;
    void onPose() override {
        if (touches) object().get<Animator>()->reach(Limb::rightHand, place);
    }
};
}  // namespace

TEST_CASE("a hand reaches for a target only while the target is set in every frame") {
    Engine::start({});
    Person person;
    // Away from the origin and turned, so that a target confused with local coordinates would be
    // missed.
    person.root->setPose({2, 0, 3}, yaw(90));
    auto toucher = person.body->add<Toucher>();
    toucher->place = {2.35f, 1.2f, 2.8f};
    frames(0.1f);
    CHECK(glm::length(person.place(Bone::rightHand) - toucher->place) < 0.01f);
    toucher->touches = false;
    frames(1 / 60.f);
    // One frame after the last request the hand has already left the target; the goal doesn't fade
    // out slowly.
    CHECK(glm::length(person.place(Bone::rightHand) - toucher->place) > 0.3f);
    Engine::stop();
}

TEST_CASE("a person turns gradually on the spot, but at once when moved to another place") {
    Engine::start({});
    Person person;
    auto faces = [&] { return yawOf(person.figure->bone(Bone::hips)->forward()); };
    frames(0.5f);
    vec3 foot = person.place(Bone::leftFoot);
    float before = faces();
    int stood = 0;
    person.root->setRotation(yaw(90));
    for (int i = 0; i < 15; i++) {
        frames(1 / 60.f);
        const float turned = faces() - std::exchange(before, faces());
        // With this epsilon a frame may turn the body by anything between about 0.1 and 26
        // degrees: it must neither pause, turn back nor make the whole turn at once.
        CHECK(turned == doctest::Approx(4.5f).epsilon(0.8));  // turns evenly, without a jerk
        const vec3 now = person.place(Bone::leftFoot);
        // Counts the frames in which the left foot stayed within 1 mm of its last position.
        stood += glm::distance(now, std::exchange(foot, now)) < 0.001f;
    }
    CHECK(stood > 3);  // turns by steps, doesn't slide
    frames(0.6f);
    CHECK(faces() == doctest::Approx(90).epsilon(0.1));
    person.root->setPose({20, 0, 0}, yaw(0));
    frames(1 / 60.f);
    // A gradual turn back would still be near 90 degrees after a single frame.
    CHECK(std::abs(faces()) < 10);
    Engine::stop();
}

TEST_CASE("a fallen person gets up from where they lie") {
    Engine::start({});
    auto ground = createObject("ground")->add<Collider>();
    // The box is 1 m high, so its upper side lies exactly at height 0.
    ground->object().setPosition({0, -0.5f, 0});
    ground->size = {20, 1, 20};
    Person person;
    auto ragdoll = person.body->add<Ragdoll>();
    frames(0.5f);
    vec3 before = person.place(Bone::head);
    ragdoll->fall();
    // Checked before any frame runs: the ragdoll has to take over the current pose without a jump.
    CHECK(glm::length(person.place(Bone::head) - before) < 1e-3f);
    // A gesture triggered during the fall must not lift the body off the ground.
    person.anim->trigger("Joy");
    frames(4);
    vec3 lies = person.place(Bone::head);
    CHECK(lies.y < 0.5f);
    ragdoll->getUp();
    frames(1 / 60.f);
    // Getting up starts from the lying pose, so the head has hardly moved after one frame.
    CHECK(glm::length(person.place(Bone::head) - lies) < 0.05f);
    frames(0.8f);  // on hands and knees in between
    CHECK(person.place(Bone::head).y < before.y * 0.8f);
    frames(1.2f);
    CHECK(person.place(Bone::head).y == doctest::Approx(before.y).epsilon(0.02));
    Engine::stop();
}
