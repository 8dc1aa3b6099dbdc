/*
 * Checks what ends together with the game, and what can go on afterwards. The cases that need just
 * two people run in a small room, where they set the player's state by hand, call GameOver0 or
 * endGame, and let some frames pass for the rest of the reaction. The cases about the game over
 * screen and its messages play the first day instead. Main::isGameOver is static, so it is set on
 * the class and not on one game, and the frames that follow react to it.
 */
#include "combat/bodies.h"
#include "combat/dying.h"
#include "combat/harm.h"
#include "core/first_day.h"
#include "engine/animation/animator.h"
#include "engine/input/queue.h"
#include "engine/physics/physics.h"
#include "engine/ui/widget.h"
#include "items/tray.h"
#include "npc/room.h"
#include "npc/states.h"
#include "services/videos.h"
#include "social/conversations.h"
#include "ui/buttons.h"
#include "ui/windows.h"
#include "world/seats.h"

namespace {
// The witness stands 4 m in front of the player and faces them. The two text lines are made before
// the player is added; the tests read the status line through the player's StatusText2.
struct Fight : Room {
    Ref<Character> player, witness;
    Fight() {
        Main::loadMultiLang();
        ObjectRef screen = createObject("Game", createObject("Canvas"));
        for (const char* line : {"StatusText2", "ActionText (1)"}) createObject(line, screen)->add<Text>();
        player = add(Character::playerNo, {});
        witness = add(5, {}, {0, 0, 4}, 180);
        player->hp = player->hpMax = player->o2 = witness->hp = witness->o2 = 100;
        frames(150);  // until people know the distances to each other
    }
};
}  // namespace

// The body runs once for each subcase: first everything is opened, then the game ends in one of
// three ways, and the checks at the end hold for all three.
TEST_CASE_FIXTURE(Fight, "game over closes the menus and ends what the player was doing") {
    player->takeInHand(create("bag"));
    player->itemWindow = main->isSniper = main->inPrecra = true;
    Main::isBlackBoard = 1;
    player->hunter = witness->no;
    Main::isGameOver = true;
    SUBCASE("an arrest") {
        player->captureReason = reason::theft;
        player->UIoff = 1;  // while running away
        main->ONOFFUI = createObject("ONOFF");
        main->ONOFFUI->setOn(false);
        player->GameOver0();
        CHECK(main->ONOFFUI->isOn());
        CHECK(witness->state == st::Call);
        frames(1);
        CHECK(player->preAction1.find("theft") != std::string::npos);
        CHECK(!player->holdItem);
    }
    SUBCASE("an arrest, beside somebody who leads a prisoner to the cell") {
        // GameOver0 gives the witness the state Call in the subcase above, but it must not take a
        // person away from a prisoner.
        witness->state = st::gotoPrison;
        player->GameOver0();
        CHECK(witness->state == st::gotoPrison);
    }
    // GameOver0 isn't called here, so the next frame alone has to close the menus.
    SUBCASE("an explosion, of which nobody is told") { player->isDead = true; }
    frames(1);
    CHECK(player->preAction1.find("(A)") != std::string::npos);
    CHECK(!player->itemWindow);
    CHECK(!main->isSniper);
    CHECK(!main->inPrecra);
    CHECK(Main::isBlackBoard == 0);
    CHECK(player->hunter < 0);
}

TEST_CASE_FIXTURE(Fight, "a caught player bows towards the captor, but not into them or a wall") {
    witness->object().setPosition({0, 0, -1.2f});
    player->endedBy = witness->no;
    SUBCASE("who stands behind") {
        player->GameOver0();
        CHECK(player->object().forward().z < -0.99f);
        return;
    }
    SUBCASE("who stands close") {
        witness->object().setPosition({0, 0, -0.8f});
        player->GameOver0();
        const float towards = -player->object().forward().z;
        // Between 0.8 and 0.9 means a turn of about 26 to 37 degrees away from the captor, so that
        // the bow passes beside them. At 1.2 m, as above, there is room to bow straight at them.
        CHECK(towards > 0.8f);
        CHECK(towards < 0.9f);
        return;
    }
    SUBCASE("nor into a wall between them, as when an officer waits in a car") {
        witness->object().setPosition({0, 0, 1.7f});
    }
    SUBCASE("nor into a wall, when nobody is there") { player->endedBy = -1; }
    const ObjectRef wall = createObject("Wall");
    // The near side of the wall is 0.4 m in front of the player. A z below 0.1 means that they
    // have turned at least 84 degrees away from it.
    wall->setPosition({0, 1, 0.5f});
    wall->add<Collider>()->setShape(Collider::Shape::box, {4, 2, 0.2f});
    frames(1);
    player->GameOver0();
    const vec3 bows = player->object().forward();
    CHECK(bows.z < 0.1f);
}

TEST_CASE_FIXTURE(Fight, "an open menu closes when the player is hit, seized, spoken to or idle") {
    player->itemWindow = player->lockerWindow = player->messageWindow = true;
    SUBCASE("a blow") {
        player->timer3 = 0;
        takeHarm(*player, harm::blow, {.by = witness->no, .damage = 5});
    }
    SUBCASE("somebody's arms") { carry(*witness, *player); }
    SUBCASE("a word") { startTalk(*witness, *player); }
    // 31 seconds, just over the time after which an unused menu closes.
    SUBCASE("half a minute") { frames(31 * 60); }
    frames(2);
    CHECK(!player->itemWindow);
    CHECK(!player->lockerWindow);
    CHECK(!player->messageWindow);
}

TEST_CASE_FIXTURE(Fight, "a menu stays open while the player uses it") {
    player->takeInHand(create("flowers/flower"));
    player->itemWindow = true;
    // Three rounds of 12 seconds make 36, longer than the half minute of the test above. The menu
    // stays open because no single pause is that long.
    for (int flower = 0; flower < 3; flower++) {
        frames(12 * 60);
        for (bool down : {true, false}) input::sendPad("a", down), frames(2);
    }
    CHECK(player->itemWindow);
}

TEST_CASE_FIXTURE(Fight, "when the game ends, the player drops their plate with the food still on it") {
    layFloor();
    const ObjectRef plate = create("fastFood/tray2"), dish = create("fastFood/Pie_Cherry");
    player->takeInHand(plate);
    // The food has to be on the tray before the game ends, or the last check would say nothing
    // about the fall.
    REQUIRE(serve(*player->myTray, dish));
    frames(30);
    Main::isGameOver = true;
    player->GameOver0();
    frames(120);
    CHECK(!player->holdItem);
    CHECK(!player->myTray);
    CHECK(plate->position().y < 0.3f);
    CHECK(dish->parent() == plate);
}

TEST_CASE("leaving the game over screen takes a new press and a confirmation") {
    FirstDay day;
    day.play();
    // Sends one half of a press, down or up, so that a test can let the game end in between.
    auto press = [](bool down, const char* button = "a") {
        input::sendPad(button, down);
        for (int i = 0; i < 3; i++) Engine::frame();
    };
    // The button is already down when the game ends. Sending it down again is no new press, and
    // letting go must not open the confirmation either.
    press(true);
    Main::isGameOver = person(Character::playerNo)->isDead = true;
    press(true);
    press(false);
    CHECK(!isOpen("Kakunin"));
    auto push = [&](const char* button) {
        press(true, button), press(false, button);
        for (int i = 0; i < 30; i++) Engine::frame();  // a new window ignores buttons for a moment
    };
    push("a");
    CHECK(isOpen("Kakunin"));
    push("b");
    CHECK(!isOpen("Kakunin"));
    CHECK(Main::isGameOver);
    push("a");
    push("right");  // "No" is selected first
    push("a");
    CHECK(Main::isTopMenu);
    CHECK(!Main::isGameOver);
}

TEST_CASE("after game over, only help and saving still show messages") {
    FirstDay day;
    day.play();
    Character& player = *person(Character::playerNo);
    auto frames = [](int count) {
        while (count-- > 0) Engine::frame();
    };
    dieOf(player, DeathBy::fall);
    frames(3);
    player.showMessage("The class sings");
    frames(3);
    CHECK(player.gameMessage->text().empty());
    constexpr std::pair<UiPanel, int> questionMark{UiPanel::Game, 6}, save{UiPanel::SetupMenu, 1};
    for (const auto& [panel, button] : {questionMark, save}) {
        // Each of the two buttons must bring up its message within a second although the game is
        // over, and the message must be gone 12 seconds later.
        player.main->onButtonClick(int(panel), button);
        frames(60);
        CHECK_FALSE(player.gameMessage->text().empty());
        frames(12 * 60);  // long enough to read it
        CHECK(player.gameMessage->text().empty());
    }
}

TEST_CASE_FIXTURE(Fight, "the status line shows what matters for the thing in the player's hand") {
    player->money = 12345;
    player->hp = 40;
    player->titan = 2;
    auto line = [&] {
        player->playerStatusUpdate();
        return player->StatusText2->text();
    };
    // The hp of 40 is shown multiplied by the titan of 2, and the money of 12345 as 123.45. The
    // no-break spaces keep a label and its value on one line.
    CHECK(line() == "HP 80 Hunger 0.0 $123.45 Reputation\u00A00.0");
    player->takeInHand(create("Pistol"));
    player->reload = 6, player->magazine = 2;
    // With a pistol in the hand, the bullets take the place of the hunger.
    CHECK(line() == "Bullets 6/2 HP 80 $123.45 Reputation\u00A00.0");
    player->isBus = true, player->busName = "FerrisWheel";
    CHECK(line().ends_with("Height\u00A00.0\u00A0m"));
    main->UImode = 1;
    CHECK(line().empty());
}

TEST_CASE_FIXTURE(Fight, "a player caught on a chair stays seated, and stands when the game goes on") {
    layFloor();
    const ObjectRef chair = landmarks->libChairs[0];
    player->seat = takeSeat(*player, chair);
    settle(*player, *chair);
    endGame(*player);
    frames(30);
    CHECK(glm::distance(player->object().position(), chair->position()) < 0.01f);
    CHECK(!player->isCrouch);
    // No frame passes before the checks, so ShowRewardedAd has to call revive before it returns.
    createObject("Ads")->add<AdsScript>()->ShowRewardedAd(revive);
    CHECK(!Main::isGameOver);
    CHECK(!player->isSitdown);
    CHECK(player->anim->value("SitDown") == 0);
}
