// Weapons used by the game's own buttons, in the real school.
#include <doctest/doctest.h>

#include "character/everybody.h"
#include "character/poses.h"
#include "combat/guns.h"
#include "combat/magic.h"
#include "core/first_day.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "social/presents.h"
#include "world/desk.h"

namespace {
/// The player on the roof with a student who stays in place.
struct Armed : FirstDay {
    Character &player, &other;
    // The day has to begin before people are looked up, hence play() inside the first initializer.
    // Members are initialized in the order of their declaration, so `other` is looked up after
    // that, too.
    Armed() : player((play(), *person(Character::playerNo))), other(pupil()) {
        // Disabled and with their running actions stopped, the student can't walk off or react
        // while the test arranges things.
        other.setEnabled(false);
        other.stopAll();
        const vec3 roof = find("/WayPoint/way2")->position();
        stand(player, roof, roof + vec3(0, 0, 1));
        other.object().setPose(roof + vec3(0, 0, 0.8f), yaw(180));
        pass(0.5f);
    }
};
}  // namespace

TEST_CASE("the player shoots, reloads, kicks and plants a bomb with the buttons" * doctest::skip(slow)) {
    Armed game;
    Character &player = game.player, &other = game.other;

    // A crouching player stands up and shoots.
    player.takeInHand(create("Pistol"));
    other.object().setPosition(other.object().position() + vec3(0, 0, 6));
    game.pass(0.5f);
    const int full = player.reload;
    game.press("b");
    REQUIRE(player.isCrouch);
    game.press("x");
    CHECK(!player.isCrouch);
    // One press does both: the player gets up and fires exactly one bullet.
    CHECK(player.reload == full - 1);

    // Nobody gets out of a bath to fire the gun that was laid aside for it.
    takePose(player, Pose::soak);
    game.press("x");
    CHECK(player.reload == full - 1);
    takePose(player, Pose::stand);
    game.pass(0.5f);

    // While there are zombies, the player can reload the gun of a person who defends the school.
    givePresent(player, other);
    // The gun keeps its count when it changes hands, so the bullet fired above is still missing.
    REQUIRE(other.reload == full - 1);
    // Takes out all the bullets that are loaded and leaves the spare magazines alone, so the
    // reload below has to use up one of them.
    addBullets(other, -other.reload, 0);
    const int spare = other.magazine;
    other.object().setPosition(player.object().position() + player.object().forward() * 0.8f);
    Character& undead = Armed::pupil(1);
    undead.setEnabled(false);
    undead.stopAll();
    // The zombie is 9 behind the player and disabled: it counts as a danger to the school but
    // never attacks.
    undead.object().setPosition(player.object().position() - player.object().forward() * 9.f);
    undead.zomFlag = true;
    game.pass(0.5f);
    game.press("a");
    CHECK(other.reload == full);
    CHECK(other.magazine == spare - 1);
    // The rest of the test needs a school without zombies and a student with empty hands.
    undead.zomFlag = false;
    other.itemDelete();

    // Ten blades follow the holder of the wand until it is put down.
    other.object().setPosition({0, 0, 900});
    const ObjectRef wand = create("Wand", player.object().position() + player.object().forward() * 0.5f);
    wand->get<magic>()->type = magic::blades;
    game.pass(0.5f);
    game.press("a");
    game.pass(3);
    REQUIRE(player.holdItem == wand);
    const std::vector<ObjectRef>& blades = game.main->blades;
    // The list may hold references to blades that are gone. These convert to false, so only living
    // blades are counted.
    REQUIRE(std::count_if(blades.begin(), blades.end(), [](const ObjectRef& one) { return bool(one); }) == 10);
    game.press("a");
    game.pass(0.6f);
    game.press("a");
    game.pass(1);
    CHECK(!player.holdItem);
    CHECK(std::none_of(blades.begin(), blades.end(), [](const ObjectRef& one) { return bool(one); }));
    wand->destroy();

    // The third kick in a row is a flying kick.
    undead.object().setPosition({0, 0, 900});
    // The pause is the time between the second and the third kick. The loop has already waited 1.4
    // of it, so 0.1 or 2.6 seconds are added. After 1.5 seconds the kicks still form a row, after
    // 4 they don't.
    for (float pause : {1.5f, 4.f}) {
        // Breaks any row left over from the round before.
        game.pass(4);
        for (int i = 0; i < 2; i++) game.press("x"), game.pass(1.4f);
        game.pass(pause - 1.4f);
        game.press("x");
        CHECK(player.anim->playing("Kick2") == (pause < 3));
    }

    // A bomb in a desk goes off when the desk's owner finds it.
    const vec3 table = other.myDesk->position();
    // The owner has to be away while the bomb is planted and lies waiting.
    other.object().setPosition(table + vec3(0, 0, 30));
    player.takeInHand(create("TimeBomb"));
    const ObjectRef bomb = player.holdItem;
    game.stand(player, table + vec3(0.75f, 0, 0), table);
    game.pass(0.5f);
    game.press("a");
    REQUIRE(!player.holdItem);
    const Ref<desk> place = other.myDesk->getBelow<desk>();
    REQUIRE(place);
    REQUIRE(place->item == bomb);
    game.pass(7);
    // After 7 seconds in the desk the bomb is still there. The same time is enough for it to go
    // off once the owner has it in hand.
    CHECK(bomb);
    // At a distance of 12 the player is to survive the blast, which the last check confirms.
    game.stand(player, table + vec3(0, 0, 12), table);
    other.object().setPosition(table);
    // The owner was disabled at the start and has to be enabled again to act on the command that
    // follows.
    other.setEnabled(true);
    other.start(other.stateGetItemFromDesk());
    game.pass(4);
    CHECK(other.holdItem == bomb);
    game.pass(7);
    // A reference to a destroyed object converts to false, which is how the explosion shows.
    CHECK(!bomb);
    CHECK(other.isDead);
    CHECK(!player.isDead);
}

TEST_CASE("every swung weapon hits a person, a zombie and a window each time" * doctest::skip(slow)) {
    Armed game;
    Character &player = game.player, &other = game.other;
    const vec3 place = player.object().position();
    for (Character& witness : everybody())
        if (&witness != &player) witness.setEnabled(false);
    other.isJailed = true;  // a prisoner doesn't strike back
    constexpr int blows = 5;
    const float clock = game.main->datetime;
    ObjectRef pane;
    // Strikes five times and returns how many blows hit. The target is the pane if there is one,
    // otherwise the person, so the same code serves all three targets. The first blow is struck
    // while walking up from 1.6 away.
    const auto count = [&] {
        game.stand(player, place - vec3(0, 0, 1.6f), place);
        input::sendAxis("left y", 1);  // the thumb keeps pushing the stick
        // Walks until the target is within 0.9, but for 60 frames at most, so that an obstacle
        // can't hang the test.
        for (int i = 0; i < 60 && flatDistance(player.object().position(), place) > 0.9f; i++) Engine::frame();
        int hits = 0;
        for (int i = 0; i < blows; i++) {
            // Full health before each blow means that a value below 1000 comes from this blow
            // alone.
            other.hp = other.hpMax = 1000;
            other.timer3 = 0;
            if (pane) pane->setOn(true);
            // Blows 1 and 3 come from 1.3 away, blows 2 and 4 from 0.7, so both the far and the
            // near end of the reach are tried. At the window the player stays put.
            if (!pane && i > 0) game.stand(player, place - vec3(0, 0, i % 2 ? 1.3f : 0.7f), place);
            game.press("x");
            // The stick is let go only after the button, so the first blow begins while the player
            // is still pushing forward.
            input::sendAxis("left y", 0);
            game.pass(1.6f);
            // A pane that is hit is switched off, which is why it is switched on again before each
            // blow.
            hits += pane ? !pane->isOn() : other.hp < 1000;
        }
        return hits;
    };
    for (std::string thing : {"Claw", "Flail", "Halberd", "Bat", "Bat2", "TeddyBear", "Shovel", "Sword", "chair", "Axe",
                              "katana", "kodachi", "Claymore", "trashcan", "notepc"}) {
        CAPTURE(thing);
        game.main->datetime = clock;  // so that no bell rings
        player.takeInHand(create(thing));
        other.object().setPose(place, yaw(180));
        const int person = count();
        other.zomFlag = true;
        const int zombie = count();
        other.zomFlag = other.isCrouch = false;  // wounded zombies crawl
        other.object().setPosition(place + vec3(0, 0, 9));
        pane = createObject("win");
        pane->setPosition(place + vec3(0, 1.2f, 0));
        pane->add<Collider>()->setShape(Collider::Shape::box, {2, 2.4f, 0.05f});
        const int window = count();
        // Makes the reference false again, so that the next weapon's first count looks at the
        // person and not at the pane.
        pane->destroy();
        CHECK(person == blows);
        CHECK(zombie == blows);
        CHECK(window == blows);
        player.itemDelete();
    }
}

TEST_CASE("a kick aims at a person who stands in reach, not at a nearer body on the ground" * doctest::skip(slow)) {
    Armed game;
    Character &player = game.player, &other = game.other, &body = *person(20);
    const vec3 place = player.object().position();
    for (Character& witness : everybody())
        if (&witness != &player) witness.setEnabled(false);
    body.object().setPosition(place + vec3(-2, 0, 0));
    body.kill({0, 0, 1}, 0);
    game.pass(3);
    // Measured only now, because the body may have moved while it fell.
    const vec3 feet = body.object().position() + vec3(0.7f, 0, 0);
    game.stand(player, feet, feet + vec3(-0.5f, 0, 1));
    const vec3 way(0.6f, 0, 0.7f);
    // About 8.3 away and thus out of reach, so the first kick has only the body to aim at.
    other.object().setPosition(feet + 9.f * way);
    game.press("x");
    game.pass(2);
    // The body lies towards negative x, so the player has turned to it from the slanted direction
    // they faced before.
    CHECK(player.object().forward().x < -0.8f);
    game.stand(player, feet, feet + vec3(-0.5f, 0, 1));
    other.object().setPosition(feet + way);
    // The body is nearer, about 0.7 against 0.92, so choosing merely the nearest target would fail
    // the last check.
    REQUIRE(apart(player, body) < apart(player, other));
    game.press("x");
    game.pass(0.3f);
    // A product above 0.9 means that the player faces the standing person to within about 26
    // degrees.
    CHECK(glm::dot(player.object().forward(), normalized(way)) > 0.9f);
}
