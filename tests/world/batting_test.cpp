// The batting game on the school's field, with a gamepad.
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "core/first_day.h"
#include "engine/input/input.h"
#include "engine/ui/widget.h"
#include "items/kinds.h"
#include "world/games/balls.h"
#include "world/landmarks.h"

namespace {
// Sets up noon on the field, with the player in the batter's box holding a bat and a free student
// as pitcher. The pitcher is frozen, so a ball flies only when toss() sets its place, speed and
// state.
struct AtBat : FirstDay {
    Ref<Character> player, pitcher;
    Ref<baseBall> ball;
    vec3 plate{0};
    AtBat() : FirstDay() {
        play();
        main->leapTo(12 * 3600);
        frames(60);
        player = person(Character::playerNo);
        player->takeInHand(create("Bat"));
        for (Character& who : everybody())
            if (!pitcher && who.type == student && who.no != player->no && isFree(who)) pitcher = who;
        pitcher->object().setPosition({-66, 0, -104});
        main->warp(player, {-61.2f, 0, -105.9f});
        // The game gets a few frames to notice the batter and take on the pitcher; the tests
        // require both.
        frames(5);
        ball = main->baseBall->get<baseBall>();
        plate = landmark(player->main2, mark::homePlate)->position();
        pitcher->freeze = true;  // the test throws in the pitcher's place
    }
    /// Throws a ball at 6 m/s that passes the plate so many metres to the side.
    void toss(float aside = 0) {
        const vec3 mound = landmark(player->main2, mark::pitchersMound)->position() + vec3(0, 1.4f, 0);
        ball->object().setPosition(mound);
        // `aside` moves the aim along x and z at once, so 0.6 shifts it by about 0.85 in a
        // straight line.
        ball->speed = normalized(plate + aside * vec3(1, 0, -1) - mound) * 6.f;
        // This is the speed that the calls name, as in "Strike 60km/h"; the flight itself uses the
        // 6 m/s above.
        main->pitcherBallSpeed = 60;
        main->stateBaseBall = pitch::thrown;
    }
    // Runs until the pitch is over, for at most 2400 frames, and returns the message then on the
    // screen. An old message has to be cleared before the toss, or it could pass for the new call.
    std::string call() {
        for (int i = 0; i < 40 * 60 && main->stateBaseBall != pitch::over; i++) Engine::frame();
        return player->gameMessage->text();
    }
    /// Swings so many seconds before the ball reaches the plate. Returns the direction of the hit, if there was one.
    std::optional<float> swing(float before) {
        // The loop below lets the ball come until 6 * `before` metres are left: 0.49 seconds means
        // 2.94 m.
        toss();
        while (flatDistance(ball->object().position(), plate) > 6 * before) Engine::frame();
        input::sendPad("x", true);
        frames(3);
        input::sendPad("x", false);
        for (int i = 0; i < 120 && main->stateBaseBall != pitch::over && main->stateBaseBall != pitch::inAir; i++)
            Engine::frame();
        // A miss still gets its 90 frames, so that the next toss doesn't start in the middle of
        // this one's end.
        if (main->stateBaseBall != pitch::inAir) {
            frames(90);
            return {};
        }
        // The direction is read before the flight is cut short, while the speed is still that of
        // the hit.
        const float way = yawOf(ball->speed);
        main->stateBaseBall = pitch::over;
        frames(90);
        return way;
    }
};
}  // namespace

TEST_CASE_FIXTURE(AtBat, "the timing of a swing decides the direction of the hit") {
    REQUIRE(main->inBatterBox);
    // The yaw of a hit straight up the middle. Angles are measured from here, with late swings
    // positive and early ones negative.
    constexpr float middle = 250;
    struct {
        const char* what;
        float before, from, to;
    } cases[] = {{"late", 0.3f, 12, 60}, {"on time", 0.49f, -15, 15}, {"early", 0.7f, -60, -12}};
    for (const auto& c : cases) {
        CAPTURE(c.what);
        float sum = 0, hits = 0;
        // Misses are left out and the rest averaged, since single hits may scatter. At least five
        // of the twenty must hit for the average to count.
        for (int i = 0; i < 20; i++)
            if (const auto way = swing(c.before)) sum += angleBetween(middle, *way), hits++;
        REQUIRE(hits >= 5);
        CHECK(sum / hits > c.from);
        CHECK(sum / hits < c.to);
    }
}

TEST_CASE_FIXTURE(AtBat, "the umpire calls strikes, balls, fouls, outs and home runs") {
    REQUIRE(main->pitcherNo == pitcher->no);
    // With the table of translations empty, the calls come in the English wording that the cases
    // list.
    Main::MultiLang.clear();
    // The numbers are the counts after each call, and they carry over, so the order of the cases
    // matters: a strike, a ball and a foul lead to 1 and 2, and the strike after the fouls clears
    // both and adds an out.
    struct {
        const char* call;
        int balls, strikes, outs, homeRuns;
        float aside;                  ///< metres beside the plate
        float heading = 0, lift = 0;  ///< direction of the hit ball
    } cases[] = {{"Strike 60km/h", 0, 1, 0, 0, 0},
                 {"Ball 60km/h", 1, 1, 0, 0, 0.6f},
                 {"Foul Ball", 1, 2, 0, 0, 0, 310, 0.1f},
                 {"Foul Ball", 1, 2, 0, 0, 0, 190, 0.1f},  // a foul is never the third strike
                 {"Foul Ball", 1, 2, 0, 0, 0, 312, 0.8f},  // over the net as well
                 {"Strike Out 60km/h", 0, 0, 1, 0, 0},
                 {"Ball 60km/h", 1, 0, 1, 0, 0.6f},
                 {"Ball 60km/h", 2, 0, 1, 0, 0.6f},
                 {"Ball 60km/h", 3, 0, 1, 0, 0.6f},
                 {"Four Ball 60km/h", 0, 0, 1, 0, 0.6f},
                 {"Home Run", 0, 0, 1, 1, 0, 250, 0.5f}};  // over the outfield's net
    for (const auto& c : cases) {
        CAPTURE(c.call);
        // Several cases in a row expect the same words, so a message left from the last one would
        // hide a missing call.
        player->showMessage("");
        toss(c.aside);
        // A heading of 0 leaves the pitch alone. Otherwise the ball starts from the plate as if
        // just hit; a lift of 0.8 sends it up at about 39 degrees.
        if (c.heading > 0) {
            ball->object().setPosition(plate);
            ball->speed = normalized(yaw(c.heading) * vec3(0, c.lift, 1)) * 11.f;
            main->stateBaseBall = pitch::inAir;
        }
        CHECK(call() == c.call);
        const std::array<int, 4> count{main->unfairBall, main->strikeBall, main->outCount, main->homeRun};
        CHECK(count == std::array<int, 4>{c.balls, c.strikes, c.outs, c.homeRuns});
    }
    // The pitcher leaves before the toss, so the pitch has to be called off within five frames.
    pitcher->isExit = true;
    pitcher->giveBackClaims();
    toss();
    frames(5);
    CHECK(main->stateBaseBall == pitch::over);  // the game doesn't wait for a ball that was never thrown
}

TEST_CASE_FIXTURE(AtBat, "the bat touches the ball when the batter swings on time") {
    toss();
    while (flatDistance(ball->object().position(), plate) > 6 * 0.49f) Engine::frame();
    input::sendPad("x", true);
    float nearest = 10;
    // The swing starts 0.49 seconds before the plate, and 45 frames cover 0.75, so the ball's
    // passage lies inside the loop.
    for (int i = 0; i < 45; i++) {
        Engine::frame();
        if (i == 3) input::sendPad("x", false);
        // A point 0.6 along the bat's own z axis; it moves with the swing, so it is worked out
        // anew each frame.
        const vec3 thickEnd = player->holdItem->toWorld({0, 0, 0.6f});
        nearest = std::min(nearest, glm::distance(thickEnd, ball->object().position()));
    }
    CHECK(nearest < 0.25f);
}

TEST_CASE_FIXTURE(AtBat, "the pitcher stops pitching when the batter has gone") {
    // Here the pitcher has to act by themselves, so the freeze from the setup is lifted.
    pitcher->freeze = false;
    frames(15 * 60);
    REQUIRE(main->pitcherNo == pitcher->no);
    // About 46 away from the box. The pitcher must then give up both the place, shown by -1, and
    // the state of going there.
    main->warp(player, {-61.2f, 0, -60});
    frames(15 * 60);
    CHECK(main->pitcherNo == -1);
    CHECK(pitcher->state != st::toBaseBallClub);
}
