// A whole card game, played by touching one card after the other: once with a finger, once with a gamepad. The bell
// rings during the game, and afterwards everybody goes where the timetable sends them.
#include <doctest/doctest.h>

#include <algorithm>

#include "character/everybody.h"
#include "core/first_day.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "engine/ui/widget.h"
#include "world/games/cards.h"
#include "world/landmarks.h"

namespace {
struct CardGame : FirstDay {
    trump* game = nullptr;
    CardGame() {
        play();
        game = main->trumpGame.get();
        Main::isGameOver = false;
        main->leapTo(clockAt(8, 32));
    }
    ~CardGame() { Main::speed4 = 1; }
    Character& player() { return *person(Character::playerNo); }
    static const Figure& figureOf(int no) { return *person(no)->modelObject->get<Figure>(); }
    /// Three people with time to play stand round the player in the gym, and the player deals.
    void deal() {
        main->warp(&player(), landmark(player().main2, mark::gym)->position());
        frames(30);
        const vec3 beside = player().object().position();
        int near = 0;
        for (Character& one : everybody())
            if (one.type == student && one.no != player().no && one.clubNo < president && near < 3 &&
                main->canChangeEventNPC(one.no)) {
                one.object().setPosition(beside + yaw(120 * float(near++)) * vec3(0, 0, 1.2f));
                one.stopAll(), one.isGoal = true, one.state = st::idle;
            }
        REQUIRE(near == 3);
        player().takeInHand(create("Cards"));
        frames(30);
        press("a");
        press("left shoulder");
        REQUIRE(game->member[3] >= 0);
    }
    /// Screen positions of the player's cards, from left to right.
    std::vector<vec2> hand() {
        std::vector<vec2> places;
        const Ref<Camera> eye = Camera::main();
        for (Object& card : eye->object().children())
            if (card.name().startsWith("card ")) places.push_back(vec2(eye->toScreen(card.position())));
        std::sort(places.begin(), places.end(), [](vec2 a, vec2 b) { return a.x < b.x; });
        return places;
    }
    template <class Choose>
    void playToTheEnd(Choose choose) {
        int turns = 0;
        for (int frame = 0; frame < 60 * 1200 && game->member[0] >= 0; frame++) {
            frames(1);
            if (!game->isMyTurn()) continue;
            turns++;
            frames(20);  // until the cards have been dealt
            if (turns == 1) {
                for (int seat : {1, 2, 3}) CHECK(figureOf(game->member[size_t(seat)]).solid == 1);  // nobody fades out
                const std::string before = game->line();
                press("a");  // no card is chosen
                CHECK(game->isMyTurn());
                CHECK(game->line() != before);
            }
            const size_t before = hand().size();
            for (size_t card = 0; card < before && game->isMyTurn() && hand().size() == before; card++) {
                choose(int(card));
                press("a");
            }
            if (game->isMyTurn() && hand().size() == before) press("b");
        }
        CHECK(turns > 4);
        CHECK(player().gameMessage->text().find("4人中") != std::string::npos);  // the message says how the game ended
        CHECK(game->member[0] < 0);
        CHECK(main->MiniGameMode == 0);
        CHECK(!player().wait);
    }
};
}  // namespace

TEST_CASE("a card game can be finished by touch or gamepad, and its players then follow the timetable" *
          doctest::skip(slow)) {
    for (const bool byFinger : {true, false}) {
        CAPTURE(byFinger);
        CardGame day;
        day.deal();
        const std::array<int, 4> members = day.game->member;
        day.playToTheEnd([&](int card) {
            if (byFinger) {
                const vec2 place = day.hand()[size_t(card)];
                input::sendFinger(0, input::Finger::Phase::began, place);
                input::sendFinger(0, input::Finger::Phase::ended, place);
                return day.frames(3);
            }
            while (day.game->cursor() != card) {
                input::sendAxis("left x", day.game->cursor() < card ? 1 : -1);
                day.frames(2);
                input::sendAxis("left x", 0);
                day.frames(2);
            }
            day.press("x");
        });
        Main::speed4 = 4;
        // Some are in the restroom, at the health check or on the way to a meal when a lesson begins. During the lesson
        // the others are at their desks.
        while (day.main->datetime < clockAt(11, 12)) day.frames(1);
        std::array<bool, 4> sat{true};
        while (day.main->datetime < clockAt(11, 50)) {
            day.frames(10);
            for (size_t i = 1; i < members.size(); i++) {
                const Character& who = *person(members[i]);
                sat[i] = sat[i] || who.taikuNo || who.state == st::buffets || who.state == st::physicalMeasure ||
                         flatDistance(day.main->getMyDesk(who.no)->position(), who.object().position()) < 2;
            }
        }
        for (size_t i = 1; i < members.size(); i++) {
            CAPTURE(members[i]);
            CHECK(sat[i]);
            CHECK(!person(members[i])->wait);
        }
    }
}
