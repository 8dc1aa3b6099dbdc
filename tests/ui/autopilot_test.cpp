/*
 * Switches the autopilot on and off in the middle of other business, such as a ride, a meal, a
 * lesson or a change of clothes, and checks what the player keeps and what is let go. Life
 * supplies the running day: go moves the player, leapTo sets the clock, and pass, frames and
 * within let time go by. switchAutopilot is a toggle, so the count of calls decides who is in
 * control: the autopilot after an odd number, the player after an even one. Checks placed directly
 * after a switch, with no time between, concern the switch itself and not the steps that follow.
 */
#include "ui/autopilot.h"
#include "combat/afflictions.h"
#include "combat/dying.h"
#include "costume/outfits.h"
#include "days/players_life.h"
#include "items/kinds.h"
#include "npc/events.h"
#include "player/camera/tps_camera.h"

TEST_CASE("switching to autopilot makes the player let go of others and land") {
    Life life;
    Character& player = life.player();
    // The deeds are riding on somebody, dragging a sleeper and flying. All three go through the
    // same checks, though each can break only some of them.
    for (int deed = 0; deed < 3; deed++) {
        CAPTURE(deed);
        life.go("/WayPoint/SpawnP");
        Character& other = life.meet();
        if (deed == 0) rideOn(player, other);
        if (deed == 1) fallAsleep(other), drag(player, other);
        if (deed == 2) life.main->env1.flyMode = 0, input::sendPad("right shoulder", true);
        life.pass(2);
        // Released before the switch, or the held button could lift the player again while the
        // landing is checked.
        input::sendPad("right shoulder", false);
        switchAutopilot(player);
        life.pass(2);
        CHECK(!carriesSomebody(player));
        CHECK(!other.object().parent());
        CHECK(!bearerOf(other));
        CHECK(!player.isJump);
        vec3 ground;
        // Being off the jump isn't enough: there must be walkable ground within 0.5 of the player.
        CHECK(nav::nearest(player.object().position(), 0.5f, ground));
        switchAutopilot(player);
        wake(other);
    }
}

TEST_CASE("switching the autopilot doesn't free a player who is being carried") {
    Life life;
    Character& player = life.player();
    life.go("/WayPoint/SpawnP");
    Character& other = life.meet();
    carry(other, player);
    // Once on and once off: in neither direction may the switch touch the hold, which only letGo
    // ends.
    for (int switches = 0; switches < 2; switches++) {
        switchAutopilot(player);
        life.pass(3);
        CHECK(player.freeze);
        CHECK(player.isDakkoed == other.no);
        CHECK(apart(player, other) < 1);
    }
    letGo(other);
    life.pass(1);
    CHECK(!player.freeze);
}

TEST_CASE("the autopilot goes on after the player has been revived") {
    Life life;
    Character& player = life.player();
    switchAutopilot(player);
    life.pass(2);
    dieOf(player, DeathBy::fall);
    life.pass(4);
    life.press("b");
    REQUIRE(life.within(3, [&] { return !player.isDead; }));
    const vec3 here = player.object().position();
    // There is no new switch after the revival, so a walk of more than 3 shows that the autopilot
    // has resumed by itself.
    CHECK(life.within(40, [&] { return flatDistance(player.object().position(), here) > 3; }));
    switchAutopilot(player);
}

TEST_CASE("the autopilot returns the player to a school event that is still going on") {
    Life life;
    Character& player = life.player();
    life.pass(5);  // the first bell of the day
    int event = 0;
    SUBCASE("an assembly") { life.main->AllSchoolMeetings(), event = st::allSchoolMeetings; }
    SUBCASE("a health check") { life.main->physicalMeasure(), event = st::physicalMeasure; }
    life.pass(2);
    REQUIRE(goesOn(event));
    player.isToBeMeasured = true;  // otherwise drawn by lot: girls or boys first
    // On, off and on again with a second between, so the player has left the event's control once
    // and ends on autopilot.
    for (int switches = 0; switches < 3; switches++) switchAutopilot(player), life.pass(1);
    REQUIRE(Main::Auto);
    life.pass(2);
    CHECK(player.state == event);
    switchAutopilot(player);
}

TEST_CASE("a meal ordered on autopilot is still served after the player takes over") {
    Life life;
    Character& player = life.player();
    life.main->leapTo(clockAt(12, 5));
    life.go(life.main->CafeChair.front()->position());
    player.money = 1500;
    switchAutopilot(player);
    send(player, st::cafe);
    for (int waited = 0; waited < 60 && player.ordered.stage != Order::asked; waited++) life.pass(1);
    // Noted before the takeover, to show that the same order stays open and isn't replaced by a
    // new one.
    const std::string dish = player.ordered.dish;
    switchAutopilot(player);
    CHECK(player.ordered.stage == Order::asked);
    CHECK(player.ordered.dish == dish);
    for (int waited = 0; waited < 200 && player.ordered.stage != Order::served; waited++) life.pass(1);
    const ObjectRef meal = player.holdItem;
    switchAutopilot(player);
    CHECK(player.holdItem == meal);
    player.hungry = 50;  // so that the meal is eaten as soon as there is time
    // The reference turns empty when the meal is gone, which ends the wait early.
    for (int waited = 0; waited < 100 && meal; waited++) life.pass(1);
    CHECK(player.hungry < 10);
    switchAutopilot(player);
}

TEST_CASE("a player who takes over from the autopilot on a stool or lounger stands beside it") {
    Life life;
    Character& player = life.player();
    const auto takeOverOn = [&](const ObjectRef& seat) {
        life.go(seat->position());
        switchAutopilot(player);
        // Drops whatever the autopilot began on being switched on; otherwise it could walk the
        // player away from the seat before the takeover.
        player.stopAll();
        settle(player, *seat);
        life.pass(0.5f);
        switchAutopilot(player);
        life.pass(0.5f);
        // The distance on the ground tells standing beside the seat from still being on it, which
        // would give nearly 0.
        return flatDistance(player.object().position(), seat->position());
    };
    CHECK(takeOverOn(player.main2->BathChairs[3]) > 0.3f);
    CHECK(takeOverOn(player.main2->SeaChairs[0]) > 0.3f);
}

TEST_CASE("the autopilot keeps the player in class when switched on during a lesson") {
    Life life;
    Character& player = life.player();
    life.main->comingLesson = {Main::classMax, swimmingClub, 1};  // this lesson leaves every class in its own room
    life.main->leapTo(clockAt(10, 10));
    life.go(life.main->getMyDesk(player.no)->position());
    switchAutopilot(player);
    CHECK(player.state == st::gotoClassRoom);  // even before the first step
    switchAutopilot(player);
}

TEST_CASE("a player who takes over from the autopilot at the buffet keeps the tray") {
    Life life;
    Character& player = life.player();
    life.go(landmark(player.main2, mark::buffet)->position());
    player.money = 1500;
    switchAutopilot(player);
    send(player, st::buffets);
    const auto hasTray = [&] { return isCalled(player.holdItem, {"tray2"}); };
    for (int waited = 0; waited < 60 && !hasTray(); waited++) life.pass(1);
    switchAutopilot(player);
    life.pass(1);
    CHECK(hasTray());
    // The takeover must leave the meal in a state that the autopilot can finish, up to getting rid
    // of the tray.
    switchAutopilot(player);
    for (int waited = 0; waited < 400 && hasTray(); waited++) life.pass(1);
    CHECK(!hasTray());
    switchAutopilot(player);
}

TEST_CASE("pyjamas stay on at home when the player takes over from the autopilot") {
    Life life;
    Character& player = life.player();
    life.main->leapTo(clockAt(22, 30));
    life.go(life.main->pointAt(point::sofa2)->position());
    SUBCASE("on an ordinary body") {}
    SUBCASE("on one that is made with the uniform") {
        player.model = build::usualInDress;
        player.cosNo = dressesOf(player.model);
        life.main->costumeChangePlus(player.no);
        dressAnew(player);
    }
    // Both are read before the first switch: the chosen clothes must return later, and the pyjamas
    // depend on the body set up in the subcase.
    const int chosen = player.wornNo, pajamas = pajamasFor(player);
    switchAutopilot(player);
    for (int waited = 0; waited < 40 && player.wornNo != pajamas; waited++) life.pass(1);
    CHECK(player.state == st::home);
    switchAutopilot(player);
    life.pass(1);
    CHECK(player.wornNo == pajamas);
    // Leaving home is what ends the night clothes, so the day clothes have to be back at once.
    life.go("/WayPoint/SpawnP");
    CHECK(player.wornNo == chosen);
}

TEST_CASE("a player who takes over during a club wears its kit until they leave or it ends") {
    // Each way out needs a day of its own, since leaving the field and leaping to 18:30 both end
    // the club for good.
    for (bool goes : {true, false}) {
        Life life;
        Character& player = life.player();
        const int chosen = player.wornNo;
        life.go(landmark(player.main2, mark::soccerField)->position());
        switchAutopilot(player);
        player.cosNo = girls::karateSuit;  // as if changed at a locker
        wearDayClothes(player);
        switchAutopilot(player);
        life.main->envSave();  // as when the menu closes
        life.pass(2);
        CHECK(player.wornNo == girls::karateSuit);
        // The outfit saved with the game must be the player's own choice even while the kit is
        // worn, or loading would make the kit permanent.
        CHECK(life.main->env1.cosNo == chosen);
        switchAutopilot(player);
        CHECK(player.cosNo == girls::karateSuit);  // otherwise the next lesson would be in this outfit
        switchAutopilot(player);
        if (goes)
            life.go("/WayPoint/SpawnP");
        else
            life.main->leapTo(clockAt(18, 30)), life.pass(2);
        CHECK(player.wornNo == chosen);
        CHECK(player.cosNo == chosen);
    }
}

TEST_CASE("the autopilot switched on inside the school doesn't send the player to the gate") {
    Life life;
    Character& player = life.player();
    life.main->leapTo(clockAt(10, 40));
    life.go(life.main->getMyDesk(player.no)->position());
    // Gives the game a second to notice that the player is inside, which the switch relies on.
    life.pass(1);
    CHECK(player.isIndoors);
    switchAutopilot(player);
    life.pass(2);
    CHECK(player.state != st::gotoGate);
}

TEST_CASE("the camera turns behind the player when the autopilot walks") {
    Life life;
    Character& player = life.player();
    life.go("/WayPoint/SpawnP");
    const Ref<TPSCamera> eye = player.cameraTransform->get<TPSCamera>();
    switchAutopilot(player);
    send(player, st::Call, find("/WayPoint/TopMenu")->position());
    REQUIRE(life.within(10, [&] { return player.anim->value("speed") > 0.1f; }));
    // The worst case, half a turn away; within five seconds the gap has to shrink from 180 to less
    // than 45 degrees.
    eye->horizontalAngle = player.object().angles().y + 180;  // the camera faces the player
    CHECK(
        life.within(5, [&] { return std::abs(angleBetween(eye->horizontalAngle, player.object().angles().y)) < 45; }));
    switchAutopilot(player);
}

TEST_CASE("the camera keeps the player in view on autopilot at high game speed") {
    Life life;
    Character& player = life.player();
    life.go(vec3(-139, 4.4f, 17));  // several corners and a flight of stairs from the gate
    const Ref<Camera> camera = player.cameraTransform->get<Camera>();
    const vec3 gate = find("/WayPoint/SpawnP")->position();
    switchAutopilot(player);
    // A static value that outlives this test, so it is set back to 1 before the checks.
    Main::speed4 = 7;
    send(player, st::Call, gate);
    int frames = 0, unseen = 0;
    for (; frames < 600 && flatDistance(player.object().position(), gate) > 2; frames++) {
        life.frames(1);
        // Aims a little below the head, and counts each frame in which something hides that point.
        unseen += !camera->seesPoint(player.playerHead->position() - vec3(0, 0.35f, 0));
    }
    Main::speed4 = 1;
    switchAutopilot(player);
    CHECK(frames < 600);
    // Whole-number division: a walk of 300 frames may hide the player in at most 29 of them.
    CHECK(unseen < frames / 10);
}

TEST_CASE("clothes put on at home after a night on autopilot stay on outside") {
    Life life;
    Character& player = life.player();
    life.main->cc = person(player.no);
    life.main->setLockItems(57);
    // The outfit has to consist of pieces at first, or their absence at the end would prove
    // nothing.
    REQUIRE(bool(player.pieces));
    life.main->leapTo(clockAt(22, 30));
    life.go(life.main->pointAt(point::sofa2)->position());
    switchAutopilot(player);
    for (int waited = 0; waited < 40 && player.wornNo != girls::pajamas; waited++) life.pass(1);
    switchAutopilot(player);
    life.pass(1);
    // Chosen after the night's pyjamas, so on leaving home this suit must win over the clothes
    // that were worn before them.
    player.cosNo = girls::karateSuit;
    wearDayClothes(player);
    life.go("/WayPoint/SpawnP");
    CHECK(player.wornNo == girls::karateSuit);
    CHECK(!player.pieces);
}
