// Clubs, and the lockers on the way to them.
#include "npc/clubs.h"

#include "costume/outfits.h"
#include "engine/physics/physics.h"
#include "npc/doing.h"
#include "npc/every_activity.h"
#include "npc/room.h"
#include "social/conversations.h"

TEST_CASE_FIXTURE(Room, "at the locker students change for their club, or for a lesson that comes first") {
    // The columns up to outfit, and model, describe the student beforehand; then and wears are the
    // state and outfit expected afterwards. The same club gives different numbers by sex: karate
    // is 2 for boys and 11 for girls. With both a club and a lesson, the lesson decides, as in the
    // row with gameClub and tennisClub.
    struct {
        const char* what;
        int type, sex, club, lesson, outfit, then, wears, model = build::usual;
    } cases[] = {{"karate for boys", student, 1, karateClub, 0, 0, st::toKarateClub, 2},
                 {"and for girls", student, 0, karateClub, 0, 1, st::toKarateClub, 11},
                 {"in a dress numbered like it", student, 0, tennisClub, 0, 5, st::toTennisClub, 5, build::slimInDress},
                 {"dressed already", student, 1, karateClub, 0, 2, st::toKarateClub, 2},
                 {"a lesson counts more", student, 1, gameClub, tennisClub, 0, st::toTennisClub, 2},
                 {"tea only as a lesson", student, 0, sadohClub, 0, 1, st::freetime, 1},
                 {"a lesson of tea", student, 0, noClub, sadohClub, 1, st::sadouClub, 1},
                 {"teachers don't change", classTeacher, 0, karateClub, 0, 2, st::freetime, 2}};
    EveryActivity every;
    activity(st::gotoLocker)->begin = &Character::stateLocker;
    for (const auto& c : cases) {
        CAPTURE(c.what);
        Ref<Character> who = add(5, {.type = c.type, .sex = c.sex});
        frames(1);
        who->clubNo = c.club;
        who->taikuNo = c.lesson;
        who->cosNo = c.outfit;
        who->model = c.model;
        who->timer5 = 1e6f;
        who->state = st::gotoLocker;
        who->newGoal();
        // Ends as soon as the state changes, so the checks see the first state after the locker.
        // The 600 frames are a limit for someone who never gets done.
        for (int i = 0; i < 600 && who->state == st::gotoLocker; i++) frames(1);
        CHECK(who->state == c.then);
        CHECK(who->cosNo == c.wears);
        // Needed for the dress that has the same number as the tennis outfit: cosNo is 5 before
        // and after, and just the model shows that she has changed.
        CHECK(!dressesOf(who->model));
        who->object().destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Room, "boys who share a locker change one after the other") {
    EveryActivity every;
    activity(st::gotoLocker)->begin = &Character::stateLocker;
    // A single locker for men, with a door, so that both boys have to want the same one.
    const ObjectRef lockers = createObject("Menslockers", createObject("SCHOOL_ALL"));
    createObject("door", createObject("locker7", lockers));
    Ref<Character> boys[] = {add(5, boy, {3, 0, 5}), add(6, boy, {-3, 0, 5})};
    frames(1);
    for (const Ref<Character>& who : boys) {
        who->clubNo = karateClub;
        who->timer5 = 1e6f;
        who->state = st::gotoLocker;
        who->newGoal();
    }
    int together = 0;  // frames
    for (int i = 0; i < 3000 && (boys[0]->cosNo != 2 || boys[1]->cosNo != 2); i++) {
        frames(1);
        // Adds 1 for each frame in which the boys are closer than 0.35. Passing each other is
        // allowed, but 60 such frames in all would mean that they changed side by side.
        together += flatDistance(boys[0]->object().position(), boys[1]->object().position()) < 0.35f;
    }
    for (const Ref<Character>& who : boys) CHECK(who->cosNo == 2);
    CHECK(together < 60);
}

TEST_CASE_FIXTURE(Room, "a student in a swimsuit changes into uniform for whatever they do next") {
    createObject("43 gym", landmarks->object().childNamed("wayPoints"))->setPosition({5, 0, 5});
    createObject("44 stage", landmarks->object().childNamed("wayPoints"))->setPosition({5, 0, 8});
    // Called once both waypoints are there, so that the landmarks can take them in.
    landmarks->onStart();
    const Ref<Character> player = add(Character::playerNo, {.type = student});
    for (const int next : {st::cleanSchool, st::allSchoolMeetings, st::live, st::buffets, st::FollowMe}) {
        CAPTURE(st::name(next));
        Ref<Character> who = add(5, {.type = student, .sex = 0});
        frames(1);
        who->cosNo = who->wornNo = girls::swimsuit;
        who->timer5 = 1e6f;
        who->state = next;
        // The player is there for FollowMe, which needs someone to follow.
        who->goalNo = player->no;
        who->newGoal();
        for (int i = 0; i < 600 && who->cosNo == girls::swimsuit; i++) frames(1);
        // The loop ends at any change of clothes, so this makes sure that it was into uniform.
        CHECK(who->isUniform(who->no));
        who->object().destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Room, "a student who is spoken to while changing goes on after the talk") {
    createObject("locker6", createObject("lockers", createObject("SCHOOL_ALL")))->setPosition({4, 0, 4});
    EveryActivity every;
    // Static, because the lambda below is turned into a plain function pointer by the + and
    // therefore can't capture a local variable. It is reset on each run, as a static keeps its
    // value.
    static bool hasBegun;
    hasBegun = false;
    activity(st::buffets)->begin = +[](Character&) -> Routine<> {
        hasBegun = true;
        co_return;
    };
    Ref<Character> who = add(5, {.type = student, .sex = 0}), other = add(6, {.type = student});
    frames(1);
    who->cosNo = who->wornNo = girls::swimsuit;
    who->timer5 = other->timer5 = 1e6f;
    who->state = st::buffets;
    who->newGoal();
    // Waits until she stands half a unit in front of the locker, so that the talk interrupts the
    // changing and not the walk.
    for (int i = 0; i < 600 && flatDistance(who->object().position(), {4, 0, 4.5f}) > 0.1f; i++) frames(1);
    frames(60);  // she has opened the locker
    REQUIRE(startTalk(*who, *other));
    for (int i = 0; i < 60 * 60 && who->isCommunicate; i++) frames(1);
    frames(2);
    // Set by the replaced routine of st::buffets alone, so it shows that she took up her errand
    // again and didn't stop after the talk.
    CHECK(hasBegun);
}

// The first two rows go straight to an errand without a lesson. The other two pass the locker on
// the way to a cooking lesson, which is held in uniform, and differ just in the body model.
TEST_CASE_FIXTURE(Room, "students in sports clothes change into uniform to go to town or to cook") {
    const struct {
        int model, outfit, next, lesson;
    } rows[] = {{0, girls::gymSuit, st::busStop1, 0},
                {0, girls::gymSuit, st::buffets, 0},
                {0, girls::karateSuit, st::gotoLocker, cookingClub},
                {1, girls::karateSuit, st::gotoLocker, cookingClub}};
    for (const auto& row : rows) {
        CAPTURE(row.model);
        CAPTURE(st::name(row.next));
        Ref<Character> who = add(5, {.type = student, .sex = 0, .model = row.model});
        frames(1);
        who->model = row.model;
        who->cosNo = who->wornNo = row.outfit;
        who->timer5 = 1e6f;
        who->taikuNo = row.lesson;
        who->state = row.next;
        who->newGoal();
        for (int i = 0; i < 600 && who->cosNo == row.outfit; i++) frames(1);
        CHECK(who->isUniform(who->no));
        who->object().destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Room, "a student who changes clothes before lunch still goes to the counter") {
    createObject("locker6", createObject("lockers", createObject("SCHOOL_ALL")))->setPosition({4, 0, 4});
    const ObjectRef counter = createObject("counter");
    Ref<Character> who = add(5, {.type = student, .sex = 0});
    frames(1);
    who->cosNo = who->wornNo = girls::gymSuit;
    who->timer5 = 1e6f;
    // Changing leads to the locker first, which needs a goal of its own. The counter is set here
    // so that the end of the test can see whether it was given back.
    who->goal = counter;
    main->state = st::gotoShop;
    who->start(dressForMeal(*who));
    for (int i = 0; i < 60 * 60 && !who->isUniform(who->no); i++) frames(1);
    // A few frames more, since the goal may be restored just after the clothes have changed.
    frames(5);
    CHECK(who->isUniform(who->no));
    CHECK(who->goal == counter);
}

TEST_CASE_FIXTURE(Room, "only the nearest soccer player runs after the ball") {
    createObject("10 field", landmarks->object().childNamed("wayPoints"));
    landmarks->onStart();
    ObjectRef ball = createObject("ball");
    ball->setPosition({6, 0.1f, 6});
    ball->add<Collider>()->setShape(Collider::Shape::sphere, vec3(0.11f));
    // Without gravity the ball keeps its height although no floor is laid here, and moves when
    // somebody kicks it.
    ball->add<Body>()->gravity = false;
    // The distances to the ball are about 4.2 and 15.6, so there is no doubt who is nearest.
    Ref<Character> near = add(5, {}, {3, 0, 3}), far = add(6, {}, {-5, 0, -5});
    frames(1);
    for (Ref<Character> who : {near, far}) {
        who->clubNo = soccerClub;
        who->ball = ball;
        who->timer5 = 1e6f;
        who->state = st::toSoccerClub;
        who->newGoal();
    }
    bool farRan = false;
    // Runs until the first kick, which shows as a speed of 1 or more. Afterwards the other player
    // may well become the nearest, so farRan is judged up to here.
    for (int i = 0; i < 2400 && glm::length(ball->get<Body>()->velocity()) < 1; i++) {
        frames(1);
        farRan = farRan || far->goal == ball;
    }
    CHECK(glm::length(ball->get<Body>()->velocity()) > 1);
    CHECK(!farRan);

    // Stopped first, so that the ball can't roll back by itself and has to be fetched.
    ball->get<Body>()->setVelocity(vec3(0));
    ball->setPosition({25, 0.1f, 0});  // beyond the edge of the floor
    for (int i = 0; i < 1200 && ball->position().x > 20; i++) frames(1);
    CHECK_MESSAGE(ball->position().x < 20, "a lost ball is thrown back in");
}

TEST_CASE_FIXTURE(Room, "soccer players who stand round the ball don't block each other's way to it") {
    createObject("10 field", landmarks->object().childNamed("wayPoints"));
    landmarks->onStart();
    ObjectRef ball = createObject("ball");
    ball->setPosition({0, 0.1f, 0});
    ball->add<Collider>()->setShape(Collider::Shape::sphere, vec3(0.11f));
    ball->add<Body>()->gravity = false;
    std::vector<Ref<Character>> ring;
    for (int i = 0; i < 8; i++) {
        const float angle = glm::two_pi<float>() * float(i) / 8;
        // Eight players stand 45 degrees apart on a circle of radius 1.5, so nobody is clearly the
        // nearest: i = 2 gives 90 degrees and the place (0, 0, 1.5).
        ring.push_back(add(5 + i, {}, {1.5f * std::cos(angle), 0, 1.5f * std::sin(angle)}));
    }
    frames(1);
    for (const Ref<Character>& who : ring) {
        who->clubNo = soccerClub;
        who->ball = ball;
        who->timer5 = 1e6f;
        who->state = st::toSoccerClub;
        who->newGoal();
    }
    int most = 0;
    for (int i = 0; i < 1200; i++) {
        frames(1);
        // The largest number of players who have the ball as their goal in one frame. At least one
        // has to go for it, but with more than three they would be in each other's way.
        most = std::max(most,
                        int(std::ranges::count_if(ring, [&](const Ref<Character>& who) { return who->goal == ball; })));
    }
    CHECK(most > 0);
    CHECK(most <= 3);
    // The ball began 0.1 from the origin, so it must have been kicked out of the middle.
    CHECK(glm::length(ball->position()) > 1);
}
