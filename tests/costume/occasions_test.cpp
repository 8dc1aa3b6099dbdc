// Where swimwear, bathrobes and pajamas can be worn, and where they are changed back.
#include "costume/occasions.h"

#include <doctest/doctest.h>

#include <functional>

#include "combat/bodies.h"
#include "core/first_day.h"
#include "costume/outfits.h"
#include "player/actions/actions.h"
#include "ui/buttons.h"
#include "ui/looks_buttons.h"

namespace {
// The street and the town must offer no such clothes, while the beach and the home must offer
// some. At the pool, the last test expects swimwear without any call that changes clothes.
constexpr vec3 street(-61, 0, 24), beach(-56, 0, -185), pool(-134, 0, -60), home(9, 0, 5), town(-36, 0, 50);

/// How many of the outfits that the settings offer at this place are for bathing or sleeping.
int offersForBathOrBed(FirstDay& day, Character& player, vec3 place) {
    player.object().setPosition(place);
    // The game takes note of a new place only as time passes, so this pause comes before the first
    // step.
    day.pass(0.3f);
    int offered = 0;
    // The result counts steps, from 0 to 40, so an outfit that comes round twice counts twice.
    // Callers may only ask whether it is zero.
    for (int step = 0; step < 40; step++) {
        stepOutfit(*day.main, player, 1);
        day.pass(0.05f);
        offered += wearsForBathOrBed(player);
        CHECK_FALSE(isForBathOrBed(player, player.cosNo));  // the day's outfit stays another one
    }
    return offered;
}
}  // namespace

TEST_CASE("clothes for bathing and sleeping are offered only where they fit, and come off elsewhere") {
    for (bool isBoy : {false, true}) {
        CAPTURE(isBoy);
        FirstDay day;
        Character& player = *person(Main::playerNo);
        while (player.sex != isBoy) day.main->onButtonClick(int(UiPanel::TopMenu), 18), day.pass(0.3f);
        // The button on the top menu is pressed until the sex fits, and only then does the day
        // start.
        day.play();
        for (vec3 place : {street, town}) CHECK(offersForBathOrBed(day, player, place) == 0);
        for (vec3 place : {beach, home}) CHECK(offersForBathOrBed(day, player, place) > 0);

        const int outfit = isBoy ? int(boys::robe) : int(girls::robe);
        Character& other = *person(5);
        // Each way is a label for the failure message and an action that runs later, inside the
        // loop. In the third one the place stays the same, so only being carried can explain the
        // change of clothes.
        const std::pair<const char*, std::function<void()>> ways[] = {
            {"on foot", [&] { player.object().setPosition(street); }},
            {"by Go", [&] { day.main->warp(&player, street); }},
            {"in somebody's arms, still at the beach", [&] { carry(other, player); }}};
        for (const auto& [name, leave] : ways) {
            CAPTURE(name);
            // Both return before each way, because the one before has moved the player off, and
            // the third needs the carrier close by.
            for (Character* who : {&player, &other}) who->object().setPosition(beach);
            day.pass(0.3f);
            changeInto(player, outfit);
            // Without this, the check after leaving would also pass if the player had never
            // changed at all.
            REQUIRE(wearsForBathOrBed(player));
            leave();
            day.pass(0.3f);
            CHECK(player.wornNo == player.cosNo);
        }
        // The last way leaves the player in the other's arms, which would spoil the part at home.
        letGo(other);

        player.object().setPosition(home);
        for (bool isDead : {false, true}) {
            CAPTURE(isDead);
            // The dead visitor is person 6, so that person 5, who is also `other`, is still alive
            // for the loop at the beach.
            Character& visitor = *person(isDead ? 6 : 5);
            day.pass(0.3f);
            changeInto(player, outfit);
            day.pass(0.3f);
            // Alone at home the clothes stay on even after a pause, so the change that follows is
            // due to the visitor.
            CHECK(wearsForBathOrBed(player));
            if (isDead) visitor.kill({0, 0, 1}, 0);
            putAt(visitor, home + vec3(1, 0, 0));
            day.pass(0.3f);
            CHECK_FALSE(wearsForBathOrBed(player));
            // The visitor has to be gone before the next round, or the player couldn't keep the
            // outfit on.
            putAt(visitor, street);
        }

        for (Character* who : {&other, &player}) {  // at the beach the dead change, too
            who->object().setPosition(beach);
            day.pass(0.3f);
            changeInto(*who, who->sex ? int(boys::swimmingTrunks) : int(girls::swimsuit));
            who->object().setPosition(beach + vec3(0, 150, 0));  // flies there
            day.pass(0.3f);
            // Height doesn't matter: 150 above the sand still counts as the beach. The clothes
            // that come off next therefore do so because of the death.
            REQUIRE(wearsForBathOrBed(*who));
            who->kill({0, 0, 1}, 0);
            day.pass(0.3f);
            CHECK_FALSE(wearsForBathOrBed(*who));
        }

        // The day's outfit is itself a robe here. Something else must be worn, but the stored
        // number has to stay as it is.
        player.cosNo = outfit;  // as an older saved game has it
        wearDayClothes(player);
        CHECK_FALSE(wearsForBathOrBed(player));
        CHECK(player.cosNo == outfit);
    }
}

TEST_CASE("outfits skipped on the way to swimwear don't replace the day's outfit") {
    for (bool stays : {false, true}) {
        CAPTURE(stays);
        FirstDay day;
        day.play();
        Character& player = *person(Main::playerNo);
        player.object().setPosition(beach);
        int worn = player.cosNo;
        // An outfit kept on for 3 seconds becomes the day's outfit, whereas the steps below last
        // only 0.2 seconds each and must leave the number alone.
        if (stays) {  // keeps another outfit on for long enough
            stepOutfit(*day.main, player, 1);
            day.pass(3);
            REQUIRE(player.cosNo != worn);
            worn = player.cosNo;
        }
        for (int step = 0; step < 40 && !wearsForBathOrBed(player); step++) {
            stepOutfit(*day.main, player, 1);
            day.pass(0.2f);
        }
        // The loop also ends after 40 steps without any swimwear, which would make the checks
        // below meaningless.
        REQUIRE(wearsForBathOrBed(player));
        CHECK(player.cosNo == worn);
        CHECK(day.main->env1.cosNo == worn);
    }
}

TEST_CASE("pajamas stay on in the doorways of the player's home") {
    FirstDay day;
    day.play();
    Character& player = *person(Main::playerNo);
    player.stow(create("bag"));
    player.takeInHand(create("foods/Onigiri"));
    player.object().setPosition(home);
    day.pass(0.3f);
    changeInto(player, girls::pajamas);
    // The two doorways lie about 2.9 and 1.9 from the middle of the home, and the last point is
    // that middle itself.
    for (const vec3 doorway : {vec3(10.6f, 0, 2.6f), vec3(7.4f, 0, 6), home}) {
        player.object().setPosition(doorway);
        day.pass(0.3f);
        CHECK(wearsForBathOrBed(player));
    }
    // The bag on the back is hidden while pajamas are worn, yet the food in the hand still has its
    // line in the menu.
    CHECK_FALSE(player.holdItem2->isOn());
    CHECK_FALSE(itemMenuLine(player).empty());
}

TEST_CASE("things in the hand and on the back are laid aside in swimwear") {
    FirstDay day;
    day.play();
    Character& player = *person(Main::playerNo);
    player.stow(create("Mk98"));
    player.takeInHand(create("Axe"));
    // The pool comes first and the street second, so the second round also proves that the same
    // two things appear again once the swimwear is off.
    for (bool swims : {true, false}) {
        player.object().setPosition(swims ? pool : street);
        day.pass(0.3f);
        CHECK(wearsForBathOrBed(player) == swims);
        CHECK(player.holdItem->isOn() != swims);
        CHECK(player.holdItem2->isOn() != swims);
    }
}
