// The wand's spells, and how far a fire spreads.
#include "combat/fire.h"
#include "combat/magic.h"
#include "combat/shots.h"
#include "combat/thrown.h"
#include "npc/room.h"

namespace {
// Test room with the player in place 2, facing an aim point 20 ahead. doctest builds a new fixture
// for each test case, so the 100 magic points and the target's state don't carry over from one
// case to the next.
struct Ground : Room {
    Ref<Character> player;
    Ground() {
        layFloor();
        player = add(2, boy);
        frames(2);
        player->main = main;
        player->gunTarget = createObject("aim");
        player->gunTarget->setPosition({0, 1, 20});
        player->mp = 100;
    }
    // Puts a student in place 5, turned to face the player. The 1000 health lets a test measure
    // one hit without killing, and timer3 is zeroed because a person who was just hit can't be
    // hurt while it runs.
    Character& target(vec3 at) {
        Ref<Character> who = add(5, {.type = student}, at, 180);
        frames(2);
        who->main = main;
        who->hp = who->hpMax = 1000, who->timer3 = 0;
        who->stopAll();
        return *who;
    }
    // True only when there are exactly ten blades, none is empty and each is within 3 of the
    // player. One missing or distant blade makes it false, so !areHere() doesn't prove that the
    // whole set has flown.
    bool areHere() const {
        return main->blades.size() == 10 &&
               std::all_of(main->blades.begin(), main->blades.end(), [&](const ObjectRef& one) {
                   return one && glm::distance(one->position(), player->object().position()) < 3;
               });
    }
};
}  // namespace

TEST_CASE_FIXTURE(Ground, "each spell has its own effect and uses up magic points") {
    Character& who = target({0, 0, 2});
    player->start(setMagic(magic::strike, *player));
    // Stops on the first frame that changes the health, so the difference is the harm of a single
    // hit. If nothing hits within 300 frames the difference stays 0 and the next check fails.
    for (int i = 0; i < 300 && who.hp == 1000; i++) frames(1);
    const float strong = 1000 - who.hp;
    CHECK(strong > 0);
    CHECK(player->mp < 92);
    // Health, timer, running actions and place all go back to the start, so that the second spell
    // is measured under the same conditions as the first.
    who.hp = 1000, who.timer3 = 0;
    who.stopAll();
    who.object().setPosition({0, 0, 2});
    player->start(setMagic(magic::pierce, *player));
    for (int i = 0; i < 300 && who.hp == 1000; i++) frames(1);
    // If strike took 90, pierce should take about 40. The tolerance is relative, so roughly 28 to
    // 57 would pass.
    CHECK(1000 - who.hp == doctest::Approx(strong * 40 / 90).epsilon(0.3));
    who.stopAll();
    who.object().setPosition({0, 0, 2});
    player->start(setMagic(magic::lift, *player));
    // The peak is kept over the whole flight, as the target has come down again by the time of the
    // checks.
    float highest = 0;
    for (int i = 0; i < 500; i++) {
        frames(1);
        highest = std::max(highest, who.object().position().y);
    }
    CHECK(highest > 6);
    CHECK(highest < 12);
    // Getting up takes a varying time, so this waits for it. The checks after it tell a real
    // recovery from a wait that ran out.
    for (int i = 0; i < 600 && (who.freeze || !who.isNoRagDoll); i++) frames(1);
    CHECK(who.isNoRagDoll);  // standing again
    CHECK(!who.freeze);
    player->mp = 0;
    who.hp = 1000, who.timer3 = 0;
    who.stopAll();
    who.object().setPosition({0, 0, 2});
    player->start(setMagic(magic::strike, *player));
    frames(240);
    CHECK(who.hp == 1000);
}

TEST_CASE_FIXTURE(Ground, "arrows, knives and spells start at the thing in the hand") {
    // A lambda without captures turns into a plain function pointer, so it fits in the same list
    // as shootArrow and throwKnife.
    const auto cast = [](Character& who) { who.start(setMagic(magic::strike, who)); };
    for (auto [thing, act] : {std::pair<const char*, void (*)(Character&)>("bow", shootArrow),
                              {"ThrowingKnife", throwKnife},
                              {"Wand", cast}}) {
        player->takeInHand(create(thing));
        frames(30);
        act(*player);
        Ref<Projectile> shot;
        vec3 tip(0);  // in the frame before, as the last knife is gone once it flies
        // Ends on the first frame with a projectile among the top objects. The tip is read before
        // that frame runs, so it is where the hand was when the shot left.
        for (int i = 0; i < 60 && !shot; i++) {
            tip = player->gunfire->position();
            for (const Object& drawn : player->gunfire->children()) CHECK(glm::distance(drawn.position(), tip) < 0.01f);
            frames(1);
            for (ObjectRef top : topLevel())
                if (Ref<Projectile> flying = top->get<Projectile>()) shot = flying;
        }
        REQUIRE(shot);
        CHECK(glm::distance(shot->start, tip) < 0.2f);
        frames(10);
        CHECK(shot->kind);  // the arrow on the bow didn't stop it
        // The old shot must go, or the next round's search would find it at once. The 60 frames
        // pass before the item is taken away.
        shot->object().destroy();
        frames(60);
        player->itemDelete();
    }
}

TEST_CASE_FIXTURE(Ground, "the ten magic blades return before they fly again, and lost ones are replaced") {
    player->takeInHand(create("Wand"));
    player->start(bladeWorks(*player));
    frames(110);
    CHECK(areHere());
    player->start(bladeWorks2(*player));
    frames(240);
    CHECK(!areHere());
    // Lost while the blades are away. Since areHere() wants ten filled entries, the later check
    // passes only if this one was replaced.
    main->blades[3]->destroy();
    player->start(bladeWorks2(*player));
    // Frame 100 falls after the blades have come back and before they leave again, which the check
    // 140 frames later confirms.
    frames(100);
    CHECK(areHere());
    frames(140);
    CHECK(!areHere());
}

TEST_CASE_FIXTURE(Ground, "a fire spreads only on the ground, and burns out after a few minutes") {
    CHECK(lightFire({5, 0.5f, 5}));
    CHECK(!lightFire({5, 9, 5}));  // too high above the ground
    int most = 0;
    float highest = 0;
    // 12000 frames, looked at once every 60, which gives 200 samples.
    for (int i = 0; i < 200 * 60; i += 60) {
        frames(60);
        most = std::max(most, main->FireCount);
        for (const Ref<fire>& flame : everyOf<fire>()) highest = std::max(highest, flame->object().position().y);
    }
    // Only one fire was lit, as the second call was refused, so a count above 3 means that it
    // spread. The height limit of 0.1 also covers the first flame, although it was lit at 0.5.
    CHECK(most > 3);
    CHECK(highest < 0.1f);
    CHECK(main->FireCount == 0);
}

TEST_CASE_FIXTURE(Ground, "putting out the fires at one place leaves other fires burning") {
    CHECK(lightFire({5, 0.5f, 5}));
    CHECK(lightFire({-5, 0.5f, 5}));
    // A flame still in flight, about 1.4 from the centre and so within the radius of 3. It must go
    // out too, while the fire at -5 is 10 away and stays.
    shoot(shot::flame, {.from = {6, 1, 5}, .way = {0, 1, 0}});
    putOutFires({5, 0, 5}, 3);
    frames(1);
    CHECK(main->FireCount == 1);
    CHECK(everyOf<Projectile>().empty());
}
