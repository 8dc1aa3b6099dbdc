/*
 * Runs people through a small world without graphics and checks where they go and what they decide
 * to do. The fixture starts a headless engine, loads a navigation mesh of the yard and fills the
 * static lists of Main, in which people find each other by number. Most of the walking tests start
 * a coroutine that awaits gotoPos and then advance the engine frame by frame while measuring
 * distances. The tests of decisions set a person's fields after a first frame, let a little time
 * pass and compare the state. Rounds of a loop reuse numbers, so a person is destroyed and a frame
 * run before the next one is added.
 */
#include <doctest/doctest.h>

#include "character/character.h"
#include "character/elbow_room.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/nav/ground.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/every_activity.h"
#include "passing.h"

namespace {
/// A yard of 40 x 40 m with a long wall (z = 0, gap at its east end), a closed room in the north-west and a narrow lane
/// in the south (z = -16). Apart from the people it is empty.
struct Yard : Passing {
    EveryActivity every;
    Ref<Main> main;
    Yard() {
        // The fixture is built anew for each test, but the mesh only once, since it is the same
        // for all of them.
        static const nav::Bytes mesh = [] {
            nav::Ground g;
            g.addBox({0, -0.25f, 0}, {40, 0.5f, 40});
            // The wall is 36 m long around x = -2, so it spans -20 to 16 and leaves a gap of 4 m
            // up to the yard's edge at 20.
            g.addBox({-2, 1, 0}, {36, 2, 0.2f});
            // The walls are 0.2 m thick, which leaves a lane exactly 1 m wide, from z = -16.5 to
            // -15.5, and 8 m long.
            for (float z : {-15.4f, -16.6f}) g.addBox({0, 1, z}, {8, 2, 0.2f});
            // Four walls without a door enclose x from -19 to -11 and z from 7 to 15, a place that
            // no path reaches.
            for (auto [x, z, w, d] : {std::array{-15.f, 15.f, 8.f, 0.2f},
                                      {-15.f, 7.f, 8.f, 0.2f},
                                      {-19.f, 11.f, 0.2f, 8.f},
                                      {-11.f, 11.f, 0.2f, 8.f}})
                g.addBox({x, 1, z}, {w, 2, d});
            return nav::buildMesh(g);
        }();
        Engine::start({.mode = Settings::Mode::headless});
        REQUIRE(nav::use(mesh));
        main = createObject("Main")->add<Main>();
        main->setEnabled(false);  // no clock and no other people
        main->loadComplete = main->loadComplete3 = true;
        Main::isTopMenu = false;
        Main::speed4 = 1;
        // Eight entries allow the numbers 0 to 7. Both lists are indexed by a person's number and
        // need the same length.
        Main::ch.assign(8, nullptr);
        Main::chcc.assign(8, nullptr);
    }
    // The static values outlive the fixture, so whatever a test changed, such as a speed of 7, is
    // put back for the next one. The references to people and the mesh go before the engine stops.
    ~Yard() {
        Main::speed4 = 1;
        Main::isTopMenu = true;
        Main::ch.clear();
        Main::chcc.clear();
        nav::clear();
        Engine::stop();
    }
    // The number must be below the length of the lists. The returned reference is only valid until
    // the person's object is destroyed.
    Character& add(int no, vec3 at, int type = student) {
        ObjectRef root = createObject("npc");
        root->setPosition(at);
        Ref<Character> c = root->add<Character>();
        c->no = no;
        c->type = type;
        c->speed = 2;
        c->o2 = c->power = 100;
        c->timer2 = 1000;
        Main::ch[size_t(no)] = root;
        Main::chcc[size_t(no)] = c;
        return *c;
    }
};
float apart(const Character& c, vec3 at) { return flatDistance(c.object().position(), at); }
}  // namespace

TEST_CASE_FIXTURE(Yard, "people take the shortest way round a wall at any game speed") {
    for (float speed : {0.5f, 1.f, 7.f}) {
        CAPTURE(speed);
        Main::speed4 = speed;
        Character& c = add(5, {-5, 0, -3});
        vec3 goal(-5, 0, 3);
        // The way leads round the wall's east end at x = 16 and is a good 42 m long. At 2 m/s that
        // takes about 21 s at normal speed, twice as long at 0.5 and 3 s at 7.
        float shortest = nav::findPath(c.object().position(), goal).length(), walked = 0;
        // The lambda is a temporary that is gone after this line, while the coroutine runs on. It
        // therefore captures nothing and gets the person and the goal as parameters, which are
        // kept in the coroutine's frame.
        c.start([](Character& who, vec3 to) -> Routine<> { co_await who.gotoPos(to); }(c, goal));
        int frames = 0;
        for (vec3 before = c.object().position(); !c.isGoal && frames < 10'000; frames++) {
            Engine::frame();
            walked += glm::distance(before, c.object().position());
            before = c.object().position();
        }
        CHECK(apart(c, goal) < 0.01f);
        CHECK(walked < shortest + 0.5f);  // everybody rounds a corner a little differently
        CHECK(float(frames) / 60 == doctest::Approx(shortest / 2 / speed).epsilon(0.05));
        c.object().destroy();
        Engine::frame();
    }
}

TEST_CASE_FIXTURE(Yard, "people far from the camera walk as fast as others, but move in fewer steps") {
    const ObjectRef eye = createObject("Eye");
    Character& player = add(2, vec3(0));
    player.setEnabled(false);
    struct {
        int frames = 0, steps = 0;
        float hungry = 0;
    } seen, unseen;
    for (auto [walk, away] : {std::pair(&seen, 10.f), {&unseen, 500.f}}) {
        // The camera and the disabled player stand together, 18 m from the walker's line in the
        // first round and 508 m in the second. The walk itself is the same.
        for (Object* one : {eye.get(), &player.object()}) one->setPosition({0, 0, away});
        Character& c = add(5, {-8, 0, -8});
        Engine::frame();
        c.cameraTransform = eye;
        c.isNoRagDoll = true;
        c.start([](Character& who) -> Routine<> { co_await who.gotoPos({8, 0, -8}); }(c));
        for (vec3 before = c.object().position(); !c.isGoal && walk->frames < 2000; walk->frames++) {
            Engine::frame();
            // Counts the frames in which the position changed; exchange returns the old position
            // and stores the new one in one go.
            walk->steps += std::exchange(before, c.object().position()) != c.object().position();
        }
        CHECK(apart(c, {8, 0, -8}) < 0.01f);
        walk->hungry = c.hungry;
        c.object().destroy();
        Engine::frame();
    }
    CHECK(std::abs(seen.frames - unseen.frames) < 12);
    // Needs have to grow by the time that passed, not by the number of updates, or people far away
    // would hardly get hungry.
    CHECK(unseen.hungry == doctest::Approx(seen.hungry).epsilon(0.03));
    CHECK(unseen.steps < seen.steps / 2);
}

TEST_CASE_FIXTURE(Yard, "two people who meet or walk the same way don't walk through each other") {
    struct {
        const char* what;
        vec3 from, to;
    } cases[] = {{"towards each other", {5, 0, 10}, {-5, 0, 10}}, {"the same way", {-5, 0, 10}, {5, 0, 10}}};
    for (const auto& c : cases) {
        CAPTURE(c.what);
        Character &a = add(5, {-5, 0, 10}), &b = add(6, c.from);
        auto walk = [](Character& who, vec3 to) -> Routine<> { co_await who.gotoPos(to); };
        a.start(walk(a, {5, 0, 10}));
        b.start(walk(b, c.to));
        float closest = 99;
        for (int i = 0; i < 600 && !(a.isGoal && b.isGoal); i++) {
            Engine::frame();
            // In the second case both start at the very same spot and need a moment to separate,
            // so the first 90 frames don't count. Nor does the time after an arrival, because
            // there both have the same goal.
            if (i > 90 && !a.isGoal && !b.isGoal) closest = std::min(closest, apart(a, b.object().position()));
        }
        CHECK(a.isGoal);
        CHECK(b.isGoal);
        CHECK(closest > 0.3f);
        for (Character* who : {&a, &b}) who->object().destroy();
        Engine::frame();
    }
}

TEST_CASE_FIXTURE(Yard, "a walker passes a person who stands near a wall without walking through them") {
    // The wall's face is at z = 0.1, half a metre beside the walker's line, and the standing
    // person is 0.45 m on its other side. Since that person waits, the walker has to find the
    // room.
    Character &a = add(5, {-4, 0, 0.6f}), &b = add(6, {0, 0, 1.05f});
    b.isGoal = b.wait = true;
    a.start([](Character& one) -> Routine<> { co_await one.gotoPos({4, 0, 0.6f}); }(a));
    float closest = 99;
    for (int i = 0; i < 600 && !a.isGoal; i++) {
        Engine::frame();
        closest = std::min(closest, apart(a, b.object().position()));
    }
    CHECK(a.isGoal);
    CHECK(closest > 0.4f);
}

TEST_CASE_FIXTURE(Yard, "when two people turn a corner side by side, only one of them waits") {
    const vec3 door(2.6f, 0, 12.04f), before(0.5f, 0, 10.46f);
    Character &inner = add(5, {0, 0, 10}), &outer = add(6, {-0.04f, 0, 10.41f});
    // The index names the corner a person walks to next: the inner one already heads for the door,
    // the outer one still for the corner half a metre ahead.
    inner.path.corners = {{-5, 0, 9}, inner.object().position(), door};
    outer.path.corners = {{-5, 0, 10}, before, door};
    inner.index = 2, outer.index = 1;
    for (Character* who : {&inner, &outer}) {
        // No frame runs in this test, so the fields that depend on the index are filled by hand
        // before mindOthers reads them.
        who->NextPos = who->path.corners[size_t(who->index)];
        who->transformForward = normalized(who->NextPos - who->object().position());
        who->isGoal = who->isGoal2 = false;
    }
    for (Character* who : {&inner, &outer}) mindOthers(*who);
    // A crowding of 1 means walking on freely and less means holding back. If both held back, they
    // would block each other; if neither did, they would collide at the door.
    CHECK(inner.crowding > 0.9f);
    CHECK(outer.crowding < 0.9f);
}

TEST_CASE_FIXTURE(Yard, "two people who walk to the same spot stop beside each other") {
    Character &a = add(5, {-5, 0, 10}), &b = add(6, {5, 0, 10});
    for (Character* who : {&a, &b})
        who->start([](Character& one) -> Routine<> { co_await one.gotoPos({0, 0, 12}); }(*who));
    pass(6);
    CHECK(apart(a, b.object().position()) > 0.4f);
    CHECK(apart(a, {0, 0, 12}) < 0.5f);
    // Two people who want the same spot could push each other about forever. Two seconds later
    // this one may have moved by less than a centimetre.
    const vec3 there = a.object().position();
    pass(2);
    CHECK(apart(a, there) < 0.01f);  // stands still after arriving
}

TEST_CASE_FIXTURE(Yard, "a walker gets through a narrow lane in which another person stands") {
    for (const bool isHeld : {false, true}) {
        CAPTURE(isHeld);
        Character &a = add(5, {0, 0, -16}), &b = add(6, {-7, 0, -16});
        // A person at rest can step out of the way, but not while wait holds them.
        a.isGoal = true, a.wait = isHeld;
        b.start([](Character& one) -> Routine<> { co_await one.gotoPos({8, 0, -16}); }(b));
        int inEachOther = 0;
        for (int i = 0; i < 1200 && !b.isGoal; i++) {
            Engine::frame();
            inEachOther += apart(a, b.object().position()) < 0.3f;
        }
        CHECK(b.isGoal);
        // A free person must not be touched in a single frame. A held one fills the middle of a
        // lane 1 m wide, so squeezing past for less than half a second is accepted there.
        CHECK(inEachOther < (isHeld ? 30 : 1));
        for (Character* who : {&a, &b}) who->object().destroy();
        Engine::frame();
    }
}

TEST_CASE_FIXTURE(Yard, "two people who step aside in the same direction stay apart") {
    Character &a = add(5, {0, 0, 10}), &b = add(6, {5, 0, 10});
    a.isGoal = b.isGoal = true;
    pass(1);
    a.object().setPosition({0, 0, 10}), b.object().setPosition({0.05f, 0, 10.1f});
    // makesRoom is the remaining way, not a place: from x = 0 the first goes to 2, from 0.05 the
    // second goes to 2.75. They start only about 0.11 m apart and must separate while both are
    // moving.
    a.makesRoom = {2, 0, 0}, b.makesRoom = {2.7f, 0, -0.1f};
    pass(1);
    CHECK(apart(a, b.object().position()) > 0.35f);
    pass(2);
    CHECK(apart(a, {2, 0, 10}) < 0.1f);
    CHECK(apart(b, {2.75f, 0, 10}) < 0.1f);
}

TEST_CASE_FIXTURE(Yard, "a person who walks away from a bed is down on the ground within a second") {
    Character& c = add(5, {-12, 0.45f, 3});
    c.start([](Character& who) -> Routine<> { co_await who.gotoPos({18, 0, 3}); }(c));
    pass(1);
    // The height has to shrink during the walk: the person starts 0.45 m up and must have moved on
    // as well as come down.
    CHECK(apart(c, {-12, 0, 3}) > 0.5f);
    CHECK(c.object().position().y < 0.05f);
}

TEST_CASE_FIXTURE(Yard, "a person gives up walking to a place that can't be reached") {
    Character& c = add(5, {0, 0, 10});
    c.speed = 5;
    // A static variable can be used without a capture. It keeps its value between runs, so it is
    // set to -1, for no answer yet, before the walk starts.
    static int answer;
    answer = -1;
    c.start([](Character& who) -> Routine<> { answer = co_await who.gotoPos({-15, 0, 11}); }(c));
    pass(4);
    // After 4 s the person is still trying. Only later does gotoPos return 0, the answer for a
    // goal that wasn't reached.
    CHECK(answer == -1);
    pass(6);
    CHECK(answer == 0);
    // The goal lies in the middle of the closed room, 4 m from each of its walls, so nobody
    // outside can get nearer than that.
    CHECK(apart(c, {-15, 0, 11}) < 5);  // as near as the navigation mesh allows
}

TEST_CASE_FIXTURE(Yard, "a walker goes round an obstacle that appears on the way") {
    Character& c = add(5, {-8, 0, 14});
    c.start([](Character& who) -> Routine<> { co_await who.gotoPos({8, 0, 14}); }(c));
    pass(0.5f);
    // The path was found half a second earlier and leads straight through this spot, so the walker
    // has to look for a new one on the way. The block reaches from z = 12 to 16.
    nav::addObstacle({0, 1, 14}, {1, 2, 4}, 0);
    for (int i = 0; i < 150 && !c.isGoal; i++) {
        pass(0.1f);
        const vec3 at = c.object().position();
        // Outside the block means clear of it in at least one direction: half its width is 0.5 m
        // in x, half its length 2 m in z.
        CHECK((std::abs(at.x) > 0.5f || std::abs(at.z - 14) > 2));
    }
    CHECK(c.isGoal);
}

TEST_CASE_FIXTURE(Yard, "a follower catches up with a person who walks on, and stops beside them") {
    Character &a = add(5, {0, 0, 10}), &b = add(6, {10, 0, 10});
    // No routine is started for the follower; the number of the person to follow replaces a fixed
    // goal.
    a.goalNo = 6;
    a.speed = 3;
    a.calcPath();
    a.isGoal = false;
    b.start([](Character& who) -> Routine<> { co_await who.gotoPos({10, 0, 18}); }(b));
    pass(3);
    // The other person needs 4 s for 8 m, so after 3 s the follower can't have arrived yet, even
    // where the two come close.
    CHECK(!a.isGoal);
    pass(5);
    CHECK(a.isGoal);
    CHECK(apart(a, b.object().position()) < 1.4f);
    CHECK(apart(a, b.object().position()) > 0.1f);
}

TEST_CASE_FIXTURE(Yard, "people's needs grow with the game's time, and stop growing while it stands still") {
    Character &c = add(5, {0, 0, 10}), &clerk = add(6, {5, 0, 10}, CharaType::clerk);
    c.isGoal = clerk.isGoal = true;
    c.hungry = 20;
    c.urine = 10;
    c.power = 50;
    pass(100);
    // In 100 s hunger grows by 0.6, urine by 2 and power by 10. At speed 7 the same time adds 7 x
    // 0.6 = 4.2 to the hunger, from 20.6 to 24.8. The clerk stays at 0.
    CHECK(c.hungry == doctest::Approx(20.6).epsilon(0.01));
    CHECK(c.urine == doctest::Approx(12).epsilon(0.01));
    CHECK(c.power == doctest::Approx(60).epsilon(0.01));
    CHECK(clerk.hungry == 0);
    main->theWorld = true;
    pass(10);
    CHECK(c.hungry == doctest::Approx(20.6).epsilon(0.01));

    main->theWorld = false;
    Main::speed4 = 7;  // needs grow with the speed of the day
    pass(100);
    Main::speed4 = 1;
    CHECK(c.hungry == doctest::Approx(24.8).epsilon(0.01));
}

TEST_CASE_FIXTURE(Yard, "people go to the toilet or to eat when they need to, unless something else comes first") {
    struct {
        const char* what;
        int type, sex, state;
        float urine, hungry;
        int money;
        float now;
        // Lists the accepted states, because a hungry person may choose among several places to
        // eat.
        std::vector<int> then;
    } cases[] = {
        {"a girl", student, 0, st::freetime, 85, 0, 0, 40000, {st::actToilet}},
        {"a boy", student, 1, st::freetime, 85, 0, 0, 40000, {st::mensToilet}},
        {"it can wait at the buffet", student, 1, st::buffets, 85, 0, 0, 40000, {st::buffets}},
        {"until it can't", student, 1, st::buffets, 100, 0, 0, 40000, {st::mensToilet}},
        {"a talk comes first", student, 1, st::talking, 85, 0, 0, 40000, {st::talking}},
        {"not in flight", student, 1, st::escape, 100, 0, 0, 40000, {st::escape}},
        {"hungry and poor", student, 1, st::library, 0, 90, 119, 40000, {st::library}},
        {"hungry, no clerk", student, 1, st::library, 0, 90, 120, 43500, {st::buffets, st::cafe}},
        {"hungry, in a lesson", student, 1, st::toTennisClub, 0, 90, 120, 40000, {st::toTennisClub}},
        {"somebody of the town", crowd, 0, st::library, 0, 90, 120, 40000, {st::buffets, st::cafe}},
        {"an officer", sakura, 0, st::library, 0, 90, 500, 40000, {st::gotoShop2}},
        {"in the evening", student, 1, st::library, 0, 90, 500, 66000, {st::gotoShop2, st::buffets, st::cafe}},
    };
    for (auto& c : cases) {
        CAPTURE(c.what);
        main->datetime = c.now;
        Character& who = add(5, {0, 0, 10}, c.type);
        Engine::frame();
        who.sex = c.sex;
        who.state = c.state;
        who.urine = c.urine;
        who.hungry = c.hungry;
        who.money = c.money;
        who.isCommunicate = c.state == st::talking;
        who.talkTimer = 9;
        pass(1.2f);
        CHECK(std::count(c.then.begin(), c.then.end(), who.state) == 1);
        who.object().destroy();
        Engine::frame();
    }
}

TEST_CASE_FIXTURE(Yard, "a person finds the nearest visible person of each kind") {
    // `me` stands at (0, 10) and faces north.
    ObjectRef screen = createObject("Screen");
    // The screen stands at the middle of the line from (0, 10) to (8, 18) and so hides person 4.
    screen->setPosition({4, 1, 14});
    screen->add<Collider>()->setShape(Collider::Shape::box, {1, 3, 1});
    Character& me = add(0, {0, 0, 10});
    Character &behind = add(1, {0, 0, 6}), &dead = add(3, {0, 0, 12}), &hidden = add(4, {8, 0, 18});
    Character &teacher = add(5, {-6, 0, 16}, classTeacher), &zombie = add(6, {1, 0, 19}, CharaType::zombie);
    dead.isDead = true;
    // Nothing has been measured yet, and numbers outside the list get the same answer instead of a
    // wrong access.
    CHECK(me.getDistance(1) == Character::farAway);
    CHECK(me.getDistance(-1) == Character::farAway);
    CHECK(me.getDistance(9999) == Character::farAway);
    for (Character* c : {&me, &behind, &dead, &hidden, &teacher, &zombie}) c->isGoal = c->freeze = true;
    Engine::frame();
    me.getAllDist();
    // The living person behind is only 4 m away but out of sight, so the teacher at about 8.5 m
    // wins, ahead of the zombie at about 9 m. The dead person at 2 m counts only for the kinds
    // that include the dead, and -1 means nobody.
    for (auto [kind, expected] : {std::pair(Character::living, 5),
                                  {Character::dead, 3},
                                  {Character::staff, 5},
                                  {Character::human, 5},
                                  {Character::undead, 6},
                                  {Character::riding, -1},
                                  {Character::humanDead, 3},
                                  {Character::anybody, 3}}) {
        CAPTURE(kind);
        CHECK(me.GetNearest0(kind) == expected);
    }
    CHECK(me.lookable(5, 15));
    // The teacher is in view, but farther away than the 5 m asked for.
    CHECK(!me.lookable(5, 5));
    CHECK(!me.lookable(1, 15));
    CHECK(!me.lookable(4, 15));
    teacher.isDead = true;  // the cached answer is dropped when that person dies
    // The people left are behind or hidden by the screen, so there is nobody to fall back on.
    CHECK(me.GetNearest0(Character::human) == -1);
}

TEST_CASE_FIXTURE(Yard, "witnesses of a crime run away, report it or chase the culprit") {
    struct {
        const char* what;
        int type, club;
        bool murder, swing, danger;
        // The state before the crime matters too: somebody already on the run to tell isn't
        // distracted by a mere swing.
        int then, before = st::library;
    } cases[] = {
        {"a student sees a murder", student, 0, true, false, false, st::escape},
        {"a teacher", classTeacher, 0, true, false, false, st::gotoCapture},
        {"the president", student, 100, true, false, false, st::gotoCapture},
        {"a townsperson", naoko, 0, true, false, false, st::escape2},
        {"a swing frightens", student, 0, false, true, false, st::escape2},
        {"a swing angers", badBoy, 0, false, true, false, st::gotoCapture},
        {"a swing stops nobody who runs to tell", student, 0, false, true, false, st::escape, st::escape},
        {"nothing happened", student, 0, false, false, false, st::library},
        {"among zombies nobody cares", student, 0, true, false, true, st::library},
    };
    Character& player = add(2, {0, 0, 13});
    player.freeze = true;
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character& witness = add(5, {0, 0, 10}, c.type);
        witness.clubNo = c.club;
        Engine::frame();
        witness.state = c.before;
        main->isZombie = c.danger;
        player.nowMurder = c.murder;
        player.nowSwing = c.swing;
        player.timer4 = 1;
        pass(0.3f);
        CHECK(witness.state == c.then);
        // The next witness lives through a frame before its case is set up, and must not see the
        // crime of this one there.
        player.nowMurder = player.nowSwing = false;
        witness.object().destroy();
        Engine::frame();
    }
}

TEST_CASE_FIXTURE(Yard, "people go to their clubs and home at the right time of day") {
    struct {
        const char* what;
        int type, sex, club, cosNo, shoes;
        float hour;
        int then;
    } cases[] = {
        {"tennis in sportswear", student, 1, tennisClub, 2, 0, 15, st::toTennisClub},
        {"not in uniform", student, 1, tennisClub, 0, 0, 15, st::freetime},
        {"games in any clothes", student, 0, gameClub, 7, 0, 15, st::toGameClub},
        {"too early", student, 0, gameClub, 7, 0, 12.5f, st::freetime},
        {"still at school", student, 0, 0, 0, 1, 17.9f, st::freetime},
        {"home at six", student, 0, 0, 0, 1, 18, st::gotoGate2},
        {"teachers too", classTeacher, 0, 0, 0, 1, 5.9f, st::gotoGate2},
        {"already outside", student, 0, 0, 0, 0, 18, st::freetime},
    };
    for (auto& c : cases) {
        CAPTURE(c.what);
        main->datetime = c.hour * 3600;
        Character& who = add(5, {0, 0, 10}, c.type);
        Engine::frame();
        who.state = st::freetime;
        who.sex = c.sex;
        who.clubNo = c.club;
        who.cosNo = c.cosNo;
        who.shoes = c.shoes;
        // The decision has to fall in the single frame below, so timer5 is put below zero right
        // before it.
        who.timer5 = -1;
        Engine::frame();
        CHECK(who.state == c.then);
        who.object().destroy();
        Engine::frame();
    }
}

TEST_CASE_FIXTURE(Yard, "a dead zombie vanishes, even while the player drags it") {
    Character &player = add(2, {0, 0, 13}), &zombie = add(6, {0, 0, 10}, CharaType::zombie);
    Engine::frame();
    player.freeze = zombie.isDead = true;
    player.isDrag = 6;
    zombie.ztimer = 1;
    // With ztimer at 1 the zombie is still there after 0.9 s and gone after 1.1 s. Its reference
    // must not be used after that, and the player's isDrag has to let go of the number.
    pass(0.9f);
    CHECK(person(6));
    pass(0.2f);
    CHECK(!person(6));
    CHECK(player.isDrag == -1);
}

TEST_CASE_FIXTURE(Yard, "students beyond the limit disappear, and come back when it is raised") {
    Character& c = add(5, {0, 0, 10});
    // The limit is compared with the person's number: 5 is beyond 4, but not beyond 5.
    main->env1.studentMax = 4;
    pass(0.5f);
    CHECK(c.isGone);
    float hunger = c.hungry;
    pass(5);
    // Somebody who is gone doesn't live on unseen, so hunger stands still until they return.
    CHECK(c.hungry == hunger);
    main->env1.studentMax = 5;
    pass(0.5f);
    CHECK(!c.isGone);
    CHECK(c.hungry > hunger);
}

TEST_CASE_FIXTURE(Yard, "in a crowd on the stairs, at least one person can always walk on") {
    // The numbers go up to 14, more than the fixture's lists can hold.
    Main::ch.resize(15), Main::chcc.resize(15);
    std::vector<Character*> crowd;
    for (int no = 3; no < 15; no++) crowd.push_back(&add(no, {0, 0, 10}));
    for (int i = 0; i < 300; i++) {
        for (Character* who : crowd) {
            // Twelve people are thrown into a strip of 0.2 by 1.2 m, 300 times over, to meet many
            // different orders and distances.
            who->object().setPosition({randomFloat(-0.1f, 0.1f), 0, randomFloat(10, 11.2f)});
            who->isGoal = who->isGoal2 = who->wait = false;
            who->transformForward = {0, 0, 1};
            who->NextPos = {0, 0, 14};
            who->isSakamichi = true;
            who->speed = 3;
        }
        // A loop of its own, because mindOthers looks at the others, who must all have their new
        // places first.
        for (Character* who : crowd) mindOthers(*who);
        // Exactly 1 means not slowed at all. If everybody gave way to somebody else, the crowd
        // would stand still for good.
        CHECK(std::any_of(crowd.begin(), crowd.end(), [](Character* who) { return who->crowding == 1; }));
    }
}
