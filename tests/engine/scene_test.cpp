/*
 * Runs a headless engine frame by frame and checks how routines, component calls, dozing,
 * destruction, lookup and poses behave. Each case starts the engine, builds its own objects and
 * stops the engine at its end. Small components defined here count or write down their calls, and
 * the cases compare those records after a fixed number of frames. A frame lasts a sixtieth of a
 * second, so frame counts are picked to fall clearly before or after a waiting time, such as 70
 * frames for a wait of one second.
 */
#include <doctest/doctest.h>

#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "faults.h"
#include "passing.h"

namespace {
/// A person who reserves a chair while sitting on it.
struct Sitter final : Component {
    // Gives the chair back from its destructor. It lives inside the routine, so it runs when the
    // routine finishes, fails or is stopped in the middle of a wait, where no later line would
    // run. It refers to the Ref itself, which must therefore outlive the routine.
    struct Hold {
        Ref<Sitter>& chair;
        ~Hold() { chair = nullptr; }
    };
    // Points to a Ref that the test owns, so that two sitters can compete for one chair. Set it
    // before starting a routine: sit() follows it without a check.
    Ref<Sitter>* chair = nullptr;
    int sat = 0;

    Routine<> sit(float time) {
        // A taken chair ends the routine at once, and sat does not count it.
        if (*chair) co_return;
        *chair = this;
        Hold hold{*chair};
        co_await seconds(time);
        sat++;
    }
    // The first sit must have given the chair back before the second one looks at it, or the
    // second would end at once.
    Routine<> twice() {
        co_await sit(1);
        co_await sit(1);
    }
    /// Counts a thing's children after a second, and sits until then.
    Routine<> lookLater(ObjectRef thing) {
        co_await seconds(1);
        sat = thing->childCount();
    }
    // Holds the chair while a nested routine waits. If lookLater() fails, this routine ends with
    // it: sat never becomes 100, but hold still frees the chair.
    Routine<> sitAndLook(ObjectRef thing) {
        *chair = this;
        Hold hold{*chair};
        co_await lookLater(thing);
        sat = 100;
    }
    // Stops itself along with the component's other routines. It is not resumed after its next
    // wait, so 100 is written and 200 is not.
    Routine<> restart() {
        stopAll();
        sat = 100;  // runs on to the next wait
        co_await nextFrame();
        sat = 200;
    }
};

constexpr auto frames = Passing::frames;
}  // namespace

TEST_CASE("a stopped routine gives back what it held") {
    Engine::start({.mode = Settings::Mode::headless});
    Ref<Sitter> chair;
    auto anna = createObject("Anna")->add<Sitter>(), ben = createObject("Ben")->add<Sitter>();
    anna->chair = ben->chair = &chair;
    anna->start(anna->twice());
    // Anna has the chair already, so this routine is over as soon as it starts.
    ben->start(ben->sit(1));
    CHECK(chair == anna);  // started at once, up to the first wait
    // 70 frames are about 1.17 seconds: the first sit is over, and the second has taken the chair
    // again.
    frames(70);
    CHECK(anna->sat == 1);
    CHECK(chair == anna);

    anna->stopAll();
    CHECK(!chair);
    ben->start(ben->sit(1));
    CHECK(chair == ben);
    // doctest runs the whole case anew for each subcase, so both ways of stopping Ben begin with
    // him on the chair.
    SUBCASE("destroyed") { ben->object().destroy(); }
    SUBCASE("switched off") { ben->object().setOn(false); }
    CHECK(!chair);

    anna->start(anna->restart());
    frames(3);
    CHECK(anna->sat == 100);
    CHECK(routines::alive() == 0);
    Engine::stop();
}

TEST_CASE("a routine that uses a destroyed object ends alone, and gives back what it held") {
    Engine::start({.mode = Settings::Mode::headless});
    Ref<Sitter> chair, stool;
    auto anna = createObject("Anna")->add<Sitter>(), ben = createObject("Ben")->add<Sitter>();
    // Two separate chairs show whose routine has ended.
    anna->chair = &chair, ben->chair = &stool;
    ObjectRef vase = createObject("Vase");
    ExpectedFaults faults;
    anna->start(anna->sitAndLook(vase));
    ben->start(ben->sit(1.5f));
    // Anna's routine is already waiting at this point, and wakes to an empty reference.
    vase->destroy();
    frames(70);
    CHECK(faults.count() == 1);
    CHECK(!chair);
    CHECK(anna->sat == 0);
    CHECK(stool == ben);
    // Ben's 1.5 seconds are not over after the first 70 frames, but they are after 100, about 1.67
    // seconds.
    frames(30);
    CHECK(ben->sat == 1);
    CHECK(routines::alive() == 0);
    Engine::stop();
}

namespace {
/// Records the order of its calls. Letters: c created, s start, p physics, f frame, l late, r a routine, w delayed
/// call.
struct Diarist final : Component {
    // Shared by all diarists, so that the calls of different objects form one sequence. The letter
    // o marks onPose, R the routine's second waking and e its third.
    static inline std::string diary;
    std::string name, written;
    bool parent = false;

    // Goes through three kinds of wait. Started in one frame, it writes r in the next and R in the
    // one after, as even seconds(0) waits for another frame. endOfFrame() then resumes in that
    // same frame, after the late calls.
    Routine<> wait() {
        diary += "(r" + name;
        co_await nextFrame();
        diary += " r" + name;
        co_await seconds(0);
        diary += " R" + name;
        co_await endOfFrame();
        diary += " e" + name;
    }
    void call() { diary += " w" + name; }
    void onCreate() override { diary += " c"; }
    // The parent creates its child while it is being started itself. The child's onCreate runs
    // inside add(), but its onStart only after the parent's has closed the bracket, though still
    // in the same frame.
    void onStart() override {
        diary += " s" + name + written;
        if (!parent) return;
        auto child = createObject("Child")->add<Diarist>();
        child->name = "2";
        child->written = "!";  // after onCreate and before onStart
        start(wait());
        later(0, &Diarist::call);
        diary += ")";
    }
    void onPhysicsStep() override { diary += " p" + name; }
    void onFrame() override { diary += " f" + name; }
    void onPose() override { diary += " o" + name; }
    void onLateFrame() override { diary += " l" + name; }
};
}  // namespace

TEST_CASE("the calls of a frame reach all components in a fixed order") {
    Engine::start({.mode = Settings::Mode::headless});
    frames(6);  // of the next three frames the first has no physics step
    Diarist::diary.clear();
    auto one = createObject("Parent")->add<Diarist>();
    one->name = "1";
    one->parent = true;
    // Returns what a single frame adds to the diary.
    auto next = [] {
        Diarist::diary.clear();
        frames(1);
        return Diarist::diary;
    };
    // Only onCreate has run so far; onStart waits for the first frame.
    CHECK(Diarist::diary == " c");
    // The call delayed by 0 seconds still comes in this frame, after every onFrame and before the
    // first onPose.
    CHECK(next() == " s1 c(r1) s2! f1 f2 w1 o1 o2 l1 l2");
    CHECK(next() == " p1 p2 f1 f2 r1 o1 o2 l1 l2");
    CHECK(next() == " p1 p2 f1 f2 R1 o1 o2 l1 l2 e1");
    one->object().setOn(false);
    one->object().setOn(true);  // onStart is called only once
    // Two equal calls must both be kept, not merged into one. They are due after 6 frames, and the
    // loop below runs for 9.
    one->later(0.1f, &Diarist::call);
    one->later(0.1f, &Diarist::call);
    one->stopAll();  // ends routines, not delayed calls
    int calls = 0;
    for (int i = 0; i < 9; i++) {
        const std::string turn = next();
        // The step of one moves past the match just found, so that it is not counted again.
        for (size_t at = 0; (at = turn.find(" w1", at)) != turn.npos; at++) calls++;
        // Names are digits here, so an s could only come from onStart.
        CHECK(turn.find('s') == turn.npos);
    }
    CHECK(calls == 2);
    Engine::stop();
}

namespace {
/// Dozes after each step for as long as `pause` says.
struct Dozer final : Component {
    int steps = 0;
    float pause = 0;
    // Each waking leads to one step and then to the next doze, so steps counts the wakings.
    // Without a pause the doze has no end of its own.
    void onFrame() override {
        steps++;
        pause > 0 ? doze(pause) : doze();
    }
    // Does nothing itself, so in the touched case it is the engine that does the waking.
    void onTouch(const Touch&) override {}
};
}  // namespace

TEST_CASE("a dozing component takes no steps until its time is up or something wakes it") {
    Engine::start({.mode = Settings::Mode::headless});
    const auto first = createObject("First")->add<Dozer>(), gone = createObject("Gone")->add<Dozer>(),
               last = createObject("Last")->add<Dozer>();
    last->pause = 0.5f;
    frames(5);
    CHECK(first->steps == 1);
    CHECK(last->steps == 1);
    gone->object().destroy();  // while others still doze
    // The last dozer stepped in the first frame and is due again 30 frames later, within these 35.
    // Its third step would come about frame 61, after the end of the case.
    frames(30);
    CHECK(first->steps == 1);
    CHECK(last->steps == 2);
    SUBCASE("woken") { first->stir(); }
    SUBCASE("switched on again") {
        first->object().setOn(false);
        frames(2);
        first->object().setOn(true);
    }
    SUBCASE("touched") {
        // Both objects stay at the origin where they were created, so their triggers overlap and
        // touch.
        for (const ObjectRef& one : {first->object().root(), createObject("Visitor")}) {
            one->add<Collider>()->trigger = true;
            one->add<Body>()->kinematic = true;
        }
    }
    frames(5);
    CHECK(first->steps == 2);
    CHECK(last->steps == 2);
    Engine::stop();
}

TEST_CASE("a component that is woken early dozes for its full time again") {
    Engine::start({.mode = Settings::Mode::headless});
    const auto one = createObject("One")->add<Dozer>();
    one->pause = 0.5f;
    // Wakes the dozer early 20 times, by turns through the switch and through stir(). Wake-up
    // times left over from the interrupted dozes would add steps to the count below.
    for (int i = 0; i < 20; i++) {
        frames(1);
        if (i % 2) {
            one->stir();
        } else {
            one->object().setOn(false);
            one->object().setOn(true);
        }
    }
    frames(2);
    const int before = one->steps;
    frames(120);
    // 120 frames are 2 seconds, which has room for four dozes of half a second.
    CHECK(one->steps - before <= 4);
    Engine::stop();
}

namespace {
struct Idler final : Component {
    int oneIn = 1, steps = 0, poses = 0;
    float lived = 0;
    void onFrame() override {
        steps++;
        // In a step, stepTime() covers the skipped frames too, so the sum keeps up with the clock.
        lived += stepTime();
        stepOneIn(oneIn);
    }
    void onPose() override { poses++; }
};
}  // namespace

TEST_CASE("a component that skips frames still counts all the time that passes") {
    Engine::start({.mode = Settings::Mode::headless});
    const auto idler = createObject("Idler")->add<Idler>();
    idler->oneIn = 3;
    // Each phase holds the frames to run and the total of steps after them. With one step in 3,
    // steps fall on frames 1, 4, 7 and 10. The change to 1 is noticed in frame 13, and frames 14
    // to 17 then have a step each, which makes 9. Every phase ends on a step, so no time is
    // outstanding when lived is compared.
    struct {
        int frames, steps;
    } phases[] = {{1, 1}, {9, 4}, {3, 5}, {4, 9}};
    int past = 0;
    for (const auto& phase : phases) {
        if (phase.frames == 3) idler->oneIn = 1;  // takes effect in its next step
        frames(phase.frames);
        past += phase.frames;
        CHECK(idler->steps == phase.steps);
        CHECK(idler->poses == phase.steps);
        CHECK(idler->lived == doctest::Approx(float(past) * frameTime));
        CHECK(stepTime() == frameTime);
    }
    Engine::stop();
}

TEST_CASE("a reference to a destroyed object is empty at once") {
    Engine::start({.mode = Settings::Mode::headless});
    ObjectRef room = createObject("Room");
    for (int i = 0; i < 6; i++) createObject("Chair", room);
    int number = 0;
    for (Object& chair : room->children())
        if (number++ % 2) chair.destroy();
    // Chairs 1, 3 and 5 went while the loop was running. Had it skipped the sibling after a
    // destroyed one, four would be left.
    CHECK(room->childCount() == 3);
    ObjectRef first = room->child(0), second = room->child(1);
    createObject("Cushion", first);
    destroy(first);
    // The reference is empty by now; destroying it again must do no harm.
    destroy(first);
    CHECK(!first);
    CHECK(room->child(0) == second);
    CHECK(!find("/Room/Chair/Cushion"));
    // Using an empty reference throws instead of reaching into a dead object.
    CHECK_THROWS_AS(first->childCount(), NothingThere);
    second->destroy(0.5f);
    second->destroy(2);  // the earliest time counts
    // 35 frames are past the half second but far short of the 2 seconds.
    frames(35);
    CHECK(!second);
    Engine::stop();
}

namespace {
/// Destroys the objects in its list when it is destroyed itself.
struct Last final : Component {
    std::vector<ObjectRef> others;
    void onDestroy() override {
        for (ObjectRef& other : others) destroy(other);
    }
};
}  // namespace

TEST_CASE("a destroyed object may destroy others with it, even its own parent") {
    Engine::start({.mode = Settings::Mode::headless});
    const int before = Scene::objectCount();
    ObjectRef tray = createObject("Tray"), cup = createObject("Cup", tray), spoon = createObject("Spoon", cup);
    ObjectRef saucer = createObject("Saucer", tray), table = createObject("Table");
    // The list names the parent, the object itself, a sibling, a stranger and a child, so
    // destruction runs back into objects that are already being destroyed.
    cup->add<Last>()->others = {tray, cup, saucer, table, spoon};
    SUBCASE("from above") { tray->destroy(); }
    SUBCASE("from below") { cup->destroy(); }
    for (const ObjectRef& gone : {tray, cup, spoon, saucer, table}) CHECK(!gone);
    frames(1);
    CHECK(Scene::objectCount() == before);
    CHECK(!find("Cup"));
    Engine::stop();
}

TEST_CASE("objects are found by path, name and tag") {
    Engine::start({.mode = Settings::Mode::headless});
    // These two names differ only in one capital letter, so the path checks below also show that
    // case matters.
    ObjectRef way = createObject("WayPoint"), other = createObject("Waypoint");
    ObjectRef one = createObject("(0)", other);
    ObjectRef body = createObject("Hips", way);
    ObjectRef phones = createObject("Headphone", createObject("Neck", body)), head = createObject("Head", body);
    CHECK(find("/Waypoint/(0)/") == one);
    CHECK(!find("/WayPoint/(0)"));
    CHECK(find("Neck/Headphone") == phones);
    CHECK(body->findContaining("Head") == phones);  // searches depth first, in the order of the children
    CHECK(body->findNamed("Head") == head);
    // Switching off a parent hides its children from find(), while findAny() still sees them.
    way->setOn(false);
    CHECK(!find("/WayPoint/Hips"));
    CHECK(findAny("/WayPoint/Hips") == body);
    way->setOn(true);
    head->setTag("House");
    one->setTag("House");
    phones->setTag("House");
    // The result follows the order of the scene tree, not the order in which the tags were set.
    CHECK(withTag("House") == std::vector<ObjectRef>{phones, head, one});
    Engine::stop();
}

TEST_CASE("space is left-handed, and a thing keeps its place and size when its parent changes") {
    Engine::start({.mode = Settings::Mode::headless});
    CHECK(glm::length(yaw(90) * vec3(0, 0, 1) - vec3(1, 0, 0)) < 1e-5f);
    // Angles come back between 0 and 360: 330 must not turn into -30.
    CHECK(glm::length(eulerOf(euler(20, 330, 50)) - vec3(20, 330, 50)) < 1e-3f);
    ObjectRef hand = createObject("Hand"), cup = createObject("cup");
    hand->setPose({1, 2, 3}, euler(10, 20, 30));
    hand->setLocalSize(vec3(2));
    cup->setPosition({4, 5, 6});
    cup->setParent(hand);
    CHECK(glm::length(cup->position() - vec3(4, 5, 6)) < 1e-4f);
    // The cup's size of 1 under a hand of size 2 becomes a local size of 0.5.
    CHECK(cup->localSize().x == doctest::Approx(0.5f));
    hand->setLocalSize(vec3(0));  // a thing keeps its own size, even if it leaves a parent of size 0
    cup->setLocalPosition({0, 0, 0});
    cup->setParent(nullptr);
    CHECK(cup->position() == vec3(1, 2, 3));
    CHECK(cup->size().x == doctest::Approx(0.5f));
    Engine::stop();
}
