// Kicking, throwing and catching balls in the real school.
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "core/first_day.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "world/games/balls.h"

TEST_CASE_FIXTURE(FirstDay, "balls are kicked, caught by free people, and scored in the basket") {
    play();
    // The time is in seconds since midnight, so this is noon.
    main->leapTo(12 * 3600);
    frames(60);
    const Ref<Character> player = person(Character::playerNo);
    const ObjectRef football = player->ball;
    // From 20 away the kick must miss. The check allows 0.1 for small movements of the ball
    // itself.
    main->warp(player, football->position() + vec3(0, 0, 20));
    frames(30);
    const vec3 before = football->position();
    player->kick();
    frames(30);
    CHECK(glm::distance(football->position(), before) < 0.1f);
    // Stepping back along the player's own forward direction puts the ball 0.6 in front of them.
    main->warp(player, before - player->object().forward() * 0.6f);
    player->kick();
    frames(30);
    CHECK(glm::distance(football->position(), before) > 1);

    Ref<Character> other;
    for (Character& who : everybody())
        if (!other && who.type == student && who.no != player->no && isFree(who)) other = who;
    REQUIRE(other);
    struct Case {
        int does;
        bool asleep, catches;
    };
    // Only a student who is both awake and in free time catches the ball and starts a game of
    // catch; each of the other two cases breaks one of these conditions.
    for (const auto& [does, asleep, catches] :
         {Case{st::freetime, false, true}, {st::freetime, true, false}, {st::gotoPrison, false, false}}) {
        CAPTURE(does);
        CAPTURE(asleep);
        // The same student serves in all three cases, so whatever the last throw started is
        // stopped and the state is set anew.
        other->stopAll();
        other->isGoal = true;
        other->state = does;
        other->sleep = asleep;
        other->sleepTimer = 100;
        other->object().setPosition({-70, 0, -60});
        main->warp(player, {-74, 0, -60});
        frames(2);
        // The ball starts 0.6 in front of the player, 3.4 short of the student. At 8 a second that
        // takes about 26 frames, well within the 50 that follow.
        const ObjectRef thing = create("vball", player->object().position() + vec3(0.6f, 1.2f, 0));
        frames(1);
        throwBall(*player, thing, {8, 0, 0}, 3);
        frames(50);
        // Compares with the ball of this case, so one still held from an earlier throw doesn't
        // count as a catch.
        CHECK((other->holdItem == thing) == catches);
        CHECK((other->state == st::catchball) == catches);
    }

    player->emotion = 50;
    const Object& hoop = everyOf<Goal>().at(0)->object();
    // The ball is created right in the middle of the hoop's collider, so the score is tested
    // without depending on a throw.
    create("bball", hoop.toWorld(hoop.get<Collider>()->centre));
    frames(10);
    CHECK(player->emotion > 59);

    // This ball has to come back to rest at its old height after a push. That height is read
    // before the push, while the body is asleep.
    const ObjectRef swims = find("/ball2");
    const Ref<Body> body = swims->get<Body>();
    const float height = swims->position().y;
    CHECK(body->asleep());
    body->push({0, 5, 0});
    frames(20);
    CHECK(swims->position().y > height + 0.1f);
    frames(1800);
    CHECK(body->asleep());
    // Approx scales its tolerance: 0.05 * (1 + the larger height), so a height of 1 allows about
    // 0.1.
    CHECK(swims->position().y == doctest::Approx(height).epsilon(0.05));
}

TEST_CASE_FIXTURE(FirstDay, "the action button kicks or hits a nearby ball, and no ball rolls through the player") {
    play();
    main->leapTo(12 * 3600);
    frames(60);
    const Ref<Character> player = person(Character::playerNo);
    struct {
        ObjectRef thing;
        // How far the player stands from the ball, on its negative z side. With yaw 0 they face
        // it, and a hit sends it towards positive z.
        float from;
        const char* prompt;
    } cases[] = {{player->ball, 0.5f, "(A)ボールを蹴る"},
                 {player->ball2, 0.8f, "(A)ボールを打つ"},
                 {player->ball3, 0.7f, "(A)ボールを蹴る"}};
    for (const auto& c : cases) {
        CAPTURE(c.thing->name().text());
        const vec3 before = c.thing->position();
        // A ball above zero puts the player at height 0; one that lies lower puts them at its own
        // height.
        main->warp(player, vec3(before.x, std::min(before.y, 0.f), before.z - c.from));
        player->object().setRotation(yaw(0));
        frames(20);
        // The prompt may stand in either line. Joining them also requires the other line to be
        // empty.
        CHECK(player->preAction1 + player->preAction2 == c.prompt);
        CHECK(glm::distance(c.thing->position(), before) < 0.1f);
        input::sendPad("a", true);
        frames(3);
        input::sendPad("a", false);
        frames(60);
        CHECK(c.thing->position().z > before.z + 0.5f);
    }
    // No button is pressed here: standing 0.25 from the ball must be enough to push it away.
    const vec3 before = player->ball->position();
    main->warp(player, before - vec3(0, before.y, 0.25f));
    frames(60);
    CHECK(glm::distance(player->ball->position(), before) > 0.5f);

    // A ball that comes from behind doesn't roll on through the player's legs.
    for (float turn : {120.f, 180.f, 240.f}) {
        // The ball comes from positive z. At 180 the player's back is straight to it; 120 and 240
        // turn them 60 degrees to either side of that.
        CAPTURE(turn);
        main->warp(player, {before.x, 0, before.z});
        player->object().setRotation(yaw(turn));
        player->ball->setPosition({before.x, 0.15f, before.z + 3});
        player->ball->get<Body>()->setVelocity({0, 1, -6});
        frames(100);
        CHECK(flatDistance(player->ball->position(), player->object().position()) > 2.2f);
    }
}

TEST_CASE_FIXTURE(FirstDay, "a basketball thrown at the hoop goes in, and a tennis serve clears the net") {
    play();
    main->leapTo(12 * 3600);
    frames(60);
    Character& player = *person(Character::playerNo);
    // Puts the player in place, turns body and view alike, and presses x once the thing is in
    // hand. Something of that name already held is kept, so a second serve can go on with the same
    // racket.
    const auto stands = [&](vec3 at, float turn, const char* thing) {
        main->warp(&player, at);
        player.object().setRotation(yaw(turn));
        turnView(player, turn);
        pass(1);
        if (!isCalled(player.holdItem, {thing})) player.takeInHand(create(thing));
        pass(0.5f);
        press("x");
    };
    const Object& gym = everyOf<Goal>().at(0)->object();
    for (float away : {0.8f, 2.f, 4.f}) {
        CAPTURE(away);
        player.emotion = 0;
        // The spot is given in the hoop's own space, `away` along its z axis, and the turn of 180
        // makes the player face back towards it. A basket is noticed by the rise in emotion, which
        // starts from 0.
        stands(gym.toWorld({0, 0.05f, away}), gym.angles().y + 180, "bball");
        CHECK(within(4, [&] { return player.emotion > 5; }));
        pass(4);
    }
    for (float side : {-20.f, 20.f}) {
        CAPTURE(side);
        stands({-103.5f, 0, -78}, side, "Racket");
        const ObjectRef bounced = find("/tball2");
        REQUIRE(bounced);
        CHECK(within(2, [&] { return bounced->position().y < 0.1f; }));
        pass(3);
        press("x");
        // The second x comes after the ball has been let drop but before the serve; it must not
        // start a kick.
        CHECK_MESSAGE(player.timer4 <= 0, "an impatient press kicks");
        ObjectRef ball;
        // The served ball is a new object, so it is looked for by name among the top-level
        // objects, close to the player.
        REQUIRE(within(7, [&] {
            for (const ObjectRef& one : topLevel())
                if (one->name() == "tball" && flatDistance(one->position(), player.object().position()) < 1) ball = one;
            return bool(ball);
        }));
        // The height is judged in the first frame after the ball passes the net's z, so the bounds
        // of 1.1 and 2 apply right at the net.
        REQUIRE(within(3, [&] { return ball->position().z > court::net; }));
        CHECK(ball->position().y > 1.1f);
        CHECK(ball->position().y < 2);
        // Positive when the ball has drifted to the side the player faced: an offset of -1.5 with
        // side -20 gives 30.
        CHECK((ball->position().x + 103.5f) * side > 0);
    }
}
