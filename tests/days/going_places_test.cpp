// The Move menu, opened in the middle of an activity: it moves the player, sets the clock or changes the weather, and
// the game goes on.
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "combat/bodies.h"
#include "core/first_day.h"
#include "engine/input/input.h"
#include "npc/activities.h"
#include "ui/windows.h"
#include "world/games/cards.h"
#include "world/landmarks.h"
#include "world/rides/parking.h"
#include "world/rides/rides.h"
#include "world/rides/ski_board.h"
#include "world/rides/vehicles.h"

namespace {
struct Trip : FirstDay {
    Character& player;
    Trip() : player((play(), *person(Character::playerNo))) { Main::isGameOver = false; }
    void choose(int button) {
        if (!isOpen("Move")) main->onButtonClick(0, 10);
        REQUIRE(isOpen("Move"));
        main->onButtonClick(12, button);
    }
    Character& classmate() {
        for (Character& one : everybody())
            if (one.type == student && one.no > 3 && isFree(one)) return one;
        FAIL("nobody is free");
        return player;
    }
    void go(const char* place) {
        main->warp(player, find(std::string("/WayPoint/") + place)->position());
        pass(0.5f);
    }
    void dealCards() {
        go("Gym1");
        int near = 0;
        for (Character& one : everybody())
            if (one.type == student && one.no != player.no && main->canChangeEventNPC(one.no) && near < 3) {
                // Leaves (A) free for the cards.
                const float aside = player.object().angles().y + 60 + 120 * float(near++);
                one.object().setPosition(player.object().position() + yaw(aside) * vec3(0, 0, 1.2f));
                one.stopAll(), one.state = st::idle, one.isGoal = true;  // stops their walk
            }
        player.takeInHand(create("Cards"));
        pass(1);  // until people who happened to stand nearer have gone
        press("a");
        press("left shoulder");
        REQUIRE(main->trumpGame->has(player.no));
    }
};
}  // namespace

TEST_CASE("students moved by the menu don't walk on along their old path") {
    Trip trip;
    auto pass = [](int frames) {
        while (frames-- > 0) Engine::frame();
    };
    pass(200);  // everybody is on the way
    constexpr int afterSchool = 30;
    trip.choose(afterSchool);
    std::vector<std::pair<Ref<Character>, vec3>> pupils;
    for (Character& one : everybody())
        if (one.type == student && one.no != Character::playerNo &&
            one.state == st::gotoGate2)  // the others have left already
            pupils.emplace_back(&one, one.object().position());
    CHECK(pupils.size() > 15);
    pass(90);
    for (const auto& [one, place] : pupils) {
        CAPTURE(one->no);
        CHECK(flatDistance(one->object().position(), place) < 0.8f);
    }
}

TEST_CASE("the dead and the bitten are well the next day even if the menu skips the morning") {
    Trip trip;
    Character &teacher = *person(Main::TeacherStartNo), &bitten = trip.classmate();
    teacher.kill(vec3(0, 0, 1), 0);
    bitten.makeZombie(bitten.no);
    trip.main->leapTo(clockAt(20, 10));
    trip.pass(1);
    constexpr int later = 16, close = 18;
    while (trip.main->day == 0 || trip.main->datetime < clockAt(9)) trip.choose(later);
    trip.choose(close);
    trip.pass(1);
    CHECK(!teacher.isDead);
    CHECK(!bitten.zomFlag);
}

TEST_CASE("the end of a shower doesn't change the weather that the player chose") {
    Trip trip;
    trip.main->Rainny();
    trip.main->weatherTimer = 1;
    constexpr int sun = 52;
    trip.choose(sun);
    trip.pass(3);
    CHECK(trip.main->whether == 0);
}

TEST_CASE("a driver who is moved into a room arrives on foot, and the vehicle stays outside") {
    Trip trip;
    Character& player = trip.player;
    const vec3 desk = player.myChair->position(), yard(-60, 0, 12);
    for (int code : {vehicle::car, vehicle::helicopter, vehicle::bicycle}) {
        CAPTURE(code);
        mountVehicle(player, code);
        trip.main->warp(player, yard);
        trip.pass(1);
        CHECK(player.isMobile);
        trip.main->warp(player, desk);
        trip.pass(1);
        CHECK(!player.isMobile);
        CHECK(glm::distance(player.object().position(), desk) < 2);
        CHECK(isBelowSky(vehicleAt(code)->position()));
        CHECK(vehicleAt(code)->position().y < 1);
    }
    const ObjectRef board = create("Ski", yard);
    rideBoard(player, board);
    trip.pass(0.5f);
    trip.main->warp(player, desk);
    CHECK(!player.isSki);
    CHECK(flatDistance(board->position(), yard) < 3);
}

TEST_CASE("the move menu works while the player sits, rides, swims, carries somebody or plays cards" *
          doctest::skip(slow)) {
    Trip trip;
    Character& player = trip.player;
    const struct {
        const char* what;
        std::function<void()> begin;
        std::function<bool()> lasts;  ///< true while the activity goes on at the same place
    } doings[] = {
        {"seated",
         [&] {
             const vec3 chair = player.myChair->position();
             trip.main->warp(player, chair + vec3(0.4f, 0, 0));
             trip.pass(0.5f);
             trip.press("a");
         },
         [&] { return player.isSitdown; }},
        {"riding",
         [&] {
             trip.main->warp(player, vehicleAt(0)->position() + vec3(0, 0, 0.8f));
             mountVehicle(player, 0);
             trip.pass(0.5f);
         },
         [&] { return player.isMobile; }},
        {"swimming",
         [&] {
             trip.main->warp(player, find("/WayPoint/pool")->position() + vec3(0, 0, -8));
             trip.pass(1.5f);
         },
         [&] { return player.inWater; }},
        {"carrying somebody",
         [&] {
             trip.go("way2");
             carry(player, trip.classmate());
             trip.pass(0.5f);
         },
         [&] { return player.isDakko >= 0; }},
        {"at the card table", [&] { trip.dealCards(); }, [&] { return trip.main->trumpGame->has(player.no); }}};
    for (const auto& doing : doings) {
        CAPTURE(doing.what);
        doing.begin();
        REQUIRE(doing.lasts());

        const float clock = trip.main->datetime;
        trip.choose(16);
        CHECK(isOpen("Move"));
        CHECK(trip.main->datetime >= clock + 1800);
        trip.choose(54);
        CHECK(trip.main->whether == 1);
        CHECK(!isOpen("Move"));

        trip.choose(24);  // the gate
        CHECK(!isOpen("Move"));
        CHECK(!trip.main->pause);
        trip.pass(1);
        const vec3 gate = find("/WayPoint/SpawnP")->position(), here = player.object().position();
        CHECK(flatDistance(here, gate) < 2);
        CHECK(std::abs(here.y - gate.y) < 1.2f);
        CHECK(!player.isSitdown);
        CHECK(!player.inWater);
        CHECK(!trip.main->trumpGame->has(player.no));
        input::sendAxis("left y", 1);
        trip.pass(1.5f);
        input::sendAxis("left y", 0);
        CHECK(flatDistance(player.object().position(), here) > 0.5f);
        if (player.isMobile) getOff(player);
        setFree(player);
        player.ItemDrop();
    }
}
