// Places where nobody is watched: baths, changing rooms, restrooms.
#include "character/privacy.h"
#include "combat/afflictions.h"
#include "days/players_life.h"
#include "player/camera/turn_view.h"
#include "world/doors.h"
#include "world/rides/vehicles.h"

// Takes a player to baths, restrooms, huts and other secluded places and checks who gets in, who
// can be carried off and what can be done or picked up there. The cases place people and things
// directly, act through buttons, the stick or calls into the game, and let time pass before they
// read the outcome from privacyOf(), bearerOf() or the characters' fields. Each case starts its
// own game, but the rounds of a loop share it, so one round has to clear away what would disturb
// the next.
TEST_CASE("the player can't cycle into a bath or restroom, and only girls can walk into the girls' ones") {
    // A spot outside an entrance, and the direction in degrees that leads in from there.
    struct Door {
        vec3 before;
        float turn;
    };
    constexpr Door womensBath{{-145, 0, 135.6f}, 0}, girlsRestroom{{-136.2f, 0, 19.8f}, 270};
    Life life;
    Character& player = life.player();
    const ObjectRef bicycle = vehicleAt(vehicle::bicycle);
    for (int sex : {0, 1})
        for (const Door& door : {womensBath, girlsRestroom}) {
            CAPTURE(sex);
            CAPTURE(door.turn);
            player.sex = sex;
            life.go(door.before);
            // The bicycle goes to the player's spot and faces the door before the player mounts,
            // so the ride begins right at the entrance.
            bicycle->setPosition(door.before);
            bicycle->setRotation(yaw(door.turn));
            mountVehicle(player, vehicle::bicycle);
            // Without this, a failed mount would let the check for a dismounted player pass for
            // the wrong reason.
            REQUIRE(player.isMobile);
            turnView(player, door.turn);
            life.pass(1);
            life.push({0, 1}, 2);
            CHECK(!player.isMobile);
            // Privacy levels are ordered, and anything below home means that the player is still
            // outside. This holds for both sexes, as it is about the bicycle.
            CHECK(privacyOf(player) < Privacy::home);
            // Takes the bicycle out of the doorway, so that the second attempt is on foot.
            bicycle->setPosition(vec3(0));
            life.go(door.before, door.turn);
            turnView(player, door.turn);
            life.pass(1);
            life.push({0, 1}, 2);
            // Compares two truth values: sex 0 must end up in the bathroom, and sex 1 must not.
            CHECK((privacyOf(player) == Privacy::bathroom) == !sex);
        }
}

TEST_CASE("killers and delinquents wait outside the bath for the player, but officers go in") {
    Life life;
    Character& player = life.player();
    const ObjectRef pool = landmark(player.main2, mark::girlsPools);
    life.main->start(life.main->spawnJason());
    life.pass(1);
    // The newcomer is taken from the end of the list, so the spawning needs the time passed above,
    // and nobody else may be added before this line.
    Character& masked = *Main::chcc.back();
    const auto anyOf = [&](int type) -> Character& {
        for (Character& one : everybody())
            if (one.type == type && isFree(one) && one.no > 3) return one;
        // The player stands for "nobody found"; the REQUIRE in the loop catches that before the
        // round begins.
        return player;
    };
    struct {
        const char* what;
        Character& who;
        int state;
        bool comesIn;
    } cases[] = {{"a masked killer", masked, st::jason, false},
                 {"an angry delinquent", anyOf(badBoy), st::gotoCapture, false},
                 {"an officer", anyOf(sakura), st::gotoCapture, true}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        REQUIRE(&c.who != &player);
        // Enough health to outlast the attacks. As both values are equal, the first hit shows as
        // hp < hpMax.
        player.hp = player.hpMax = 100000;
        life.main->warp(player, pool->position());
        life.pass(0.5f);
        REQUIRE(privacyOf(player) == Privacy::bathroom);
        c.who.stopAll();
        c.who.object().setPosition({-145, 0, 135});
        // Both numbers are set before send(), so the pursuit already has its target when the state
        // begins.
        c.who.targetNo = c.who.murderNo = player.no;
        send(c.who, c.state);
        // within() tells whether the condition came true in time. For those who must stay outside,
        // the whole 25 has to run out, which makes these rounds the long ones.
        CHECK(life.within(25, [&] { return privacyOf(c.who) == Privacy::bathroom; }) == c.comesIn);
        if (!c.comesIn) {
            // Brings the player out to the one who waits. A hit or being carried proves that the
            // pursuer was still after the player and hadn't just given up.
            life.main->warp(player, {-135, 0, 134});
            CHECK(life.within(15, [&] { return player.hp < player.hpMax || player.isDakkoed >= 0; }));
        }
        setFree(player);
        c.who.stopAll();
        c.who.object().setPosition({0, 0, 60});
        c.who.forgetDeed();
        // Switched off so that this pursuer can't interfere with the next round.
        c.who.setEnabled(false);
    }
}

TEST_CASE("the player can't pick up a living person in a bath or in a box") {
    Life life;
    const vec3 corridor(-137, 0, 0), bath(-142.5f, 0, 148);
    enum Way { stands, hides, lies };
    struct {
        const char* what;
        vec3 where;
        Way way;
        bool isTaken;
    } cases[] = {{"in a corridor", corridor, stands, true},
                 {"in the bath", bath, stands, false},
                 {"in a box", corridor, hides, false},
                 {"dead in the bath", bath, lies, true}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        // The rounds kill, hide and carry people, so each begins with a reset.
        tidy(life);
        life.go(c.where);
        Character& other = life.meet();
        if (c.way == hides) send(other, st::inBox);
        if (c.way == lies) other.kill({0, 0, 1}, 0);
        // Somebody standing gets little time, so as not to walk off; hiding in the box and falling
        // down dead get longer to finish.
        life.pass(c.way == stands ? 0.2f : 3);
        // The person may have moved in the meantime, so the player is placed beside them anew, 0.7
        // along x, and made to look at them.
        life.player().object().setPosition(other.object().position() + vec3(0.7f, 0, 0));
        life.player().LookAtNow(other.no);
        life.pass(0.3f);
        // The dead are picked up with A, the living with the right shoulder button.
        life.press(c.way == lies ? "a" : "right shoulder");
        CHECK((bearerOf(other) == &life.player()) == c.isTaken);
    }
}

TEST_CASE("people can be drugged, frozen, dragged or held captive only in public places") {
    Life life;
    Character& player = life.player();
    const vec3 street(40, 0, 40), beside(1.5f, 0, 0);
    // A point one unit down the zone's own y axis from its origin, turned into world coordinates.
    const auto zone = [](const char* name) { return findAny(name)->toWorld({0, -1, 0}); };
    constexpr vec3 openHut(60, 0, 40), shutHut(70, 0, 40);
    for (vec3 place : {openHut, shutHut}) {
        const ObjectRef hut = life.make("kagu/kagu9", place + vec3(0.7f, 0.47f, 0));
        // Both huts are built alike; only the door of the first is turned, so the door alone makes
        // the difference between the two rows.
        if (place == openHut) hut->getBelow<HutDoor>()->turn();
    }
    struct {
        std::string what;
        vec3 where;
        bool mayBe;
        // Rows that leave this out get a standing player.
        Pose pose = Pose::stand;  ///< of the player, beside
    } places[] = {{"street", street, true},
                  {"corridor", {-137, 0, 0}, true},
                  {"neighbour's room", {10, 0, 6.5f}, false},
                  {"cellar", landmark(player.main2, mark::basement)->position(), false},
                  {"girls' restroom", zone("WomensToiletArea"), false},
                  {"boys' restroom", zone("MensToiletArea"), false},
                  {"changing room", zone("DressingArea"), false},
                  {"bath", {-142.5f, 0, 148}, false},
                  {"infirmary", {-113, 0, 24}, false},
                  {"street along a bedroom's wall", {12, 0, -18.1f}, true},
                  {"hut with an open door", openHut, true},
                  {"hut with a shut door", shutHut, false},
                  {"the player crouches", street, true, Pose::crouch},
                  {"the player sits on a seat", street, false, Pose::sit},
                  {"the player kneels", street, false, Pose::kneel},
                  {"the player sits on the ground", street, false, Pose::ground},
                  {"the player lies", street, false, Pose::lie}};
    struct {
        std::string what;
        // Plain function pointers, so the lambdas can't capture anything. That is why they reach
        // the game through `who.main` and the player through person().
        void (*befalls)(Character& who);
        bool (*lasts)(const Character& who);
    } ways[] = {{"drugged", fallAsleep, [](const Character& who) { return who.sleep; }},
                {"in ice", [](Character& who) { cover(who, Cover::ice); }, isPetrified},
                {"in stone", [](Character& who) { cover(who, Cover::stone); }, isPetrified},
                {"a captive", [](Character& who) { who.mayuFlag = who.freeze = true; },
                 [](const Character& who) { return who.freeze; }},
                {"dragged",
                 [](Character& who) {
                     who.main->setTitan(who.no, 0.3f);
                     drag(*person(Character::playerNo), who);
                 },
                 [](const Character& who) { return bool(bearerOf(who)); }}};
    Character& other = life.meet();
    // 17 places, 5 ways and 2 orders of events make 170 rounds with the same person, so each round
    // has to undo its effects.
    for (const auto& place : places)
        for (const auto& way : ways)
            for (bool isBrought : {false, true}) {
                CAPTURE(place.what);
                CAPTURE(way.what);
                CAPTURE(isBrought);
                setFree(other);
                takePose(player, Pose::stand);
                // Either it happens on the spot, or it happens in the street and the victim is
                // then brought to the place. Both must end the same way.
                const vec3 from = isBrought ? street : place.where;
                life.main->warp(player, from + beside);
                life.main->warp(other, from);
                life.pass(0.3f);
                // Somebody who is brought has to be helpless in the street first, so in that case
                // the player's pose waits until after the move; sitting down now would already
                // prevent it.
                if (!isBrought) takePose(player, place.pose);
                way.befalls(other);
                life.pass(0.3f);
                if (isBrought) {
                    // Proves that it worked in the street. Otherwise a later "no longer lasts"
                    // would say nothing about the place.
                    CHECK(way.lasts(other));
                    player.object().setPosition(place.where + beside);
                    putAt(other, place.where);
                    takePose(player, place.pose);
                    life.pass(0.5f);
                }
                CHECK(way.lasts(other) == place.mayBe);
                // Undoes every way at once, whichever was used, so the next round meets the person
                // awake, uncovered and at size 1.
                wake(other), uncover(other);
                other.mayuFlag = other.freeze = false;
                life.main->setTitan(other.no, 1);
            }
    for (const char* car : {"liftFloor", "bus"}) {
        CAPTURE(car);
        life.main->warp(player, street + beside);
        life.main->warp(other, street);
        board(player, createObject(car));
        player.busName = car;
        // An empty answer means that nothing speaks against it, which is expected aboard the bus
        // but not on the lift.
        CHECK(whyNotHelpless(other).empty() == (player.busName == "bus"));
        getOff(player);
    }
    // At the neighbour's, a bitten or masked person stays free, too, but a born zombie can be frozen.
    const auto freezes = [&] { return cover(other, Cover::ice); };
    // Index 2 is the neighbour's room, so rows inserted above it in the table would change the
    // meaning of this line.
    life.main->warp(other, places[2].where);
    other.killerFlag = true;
    CHECK(!freezes());
    other.makeZombie(other.no);
    CHECK(!freezes());
    // The earlier changes aren't taken back, so this shows that the type outweighs them.
    other.type = zombie;
    CHECK(freezes());
    life.pass(0.3f);
    CHECK(isPetrified(other));
}

TEST_CASE("the player can lend shampoo to a bather only once and stays standing") {
    Life life;
    Character &player = life.player(), &other = life.meet();
    const ObjectRef stool = player.main2->BathChairs[3];
    // meet() may return a boy or a girl; with the same sex the offer doesn't depend on whom it
    // picked.
    player.sex = other.sex;
    life.main->warp(other, stool->position());
    other.object().setRotation(stool->rotation());
    takePose(other, Pose::soak);
    other.wait = true;
    // 0.8 behind the stool and turned the same way, so the player faces the bather's back.
    life.go(stool->toWorld({0, 0, -0.8f}), stool->angles().y);
    life.pass(0.5f);
    // The offer must be there first, or its absence at the end would prove nothing.
    REQUIRE(player.preAction1.find("シャンプーを貸す") != std::string::npos);
    life.press("a");
    life.pass(0.3f);
    CHECK(other.backWashNo == player.no);
    CHECK(!isOffFeet(player));
    CHECK(player.preAction1.find("シャンプーを貸す") == std::string::npos);
}

TEST_CASE("the player can pick up a syringe in the street, but not in the bath") {
    Life life;
    const ObjectRef door = findAny("onsen2");
    // 9.6 from the door along negative z and 1 lower. The last check of the case confirms that
    // this spot counts as a bathroom.
    const vec3 inside = door->position() - vec3(0, 1, 9.6f);
    for (const vec3 place : {vec3(40, 0, 40), inside}) {
        tidy(life);
        life.go(place, 180);
        // The player is turned by 180 and so looks along negative z, which puts the syringe 0.6 in
        // front.
        life.make("syringe", place + vec3(0, 0.1f, -0.6f));
        life.pass(0.5f);
        life.press("a");
        life.pass(1);
        // The same press must succeed in the street and fail inside; `inside` is compared exactly,
        // which works because `place` is a copy of it.
        CHECK(bool(life.player().holdItem) == (place != inside));
        if (place == inside) CHECK(privacyOf(life.player()) == Privacy::bathroom);
    }
}
