/*
 * Checks that death after a single blow comes with a delay, and that calling the squad sets each
 * officer on the player.
 */
#include "days/players_life.h"

TEST_CASE("a person killed by a single blow reels before they die") {
    Life life;
    life.go("/WayPoint/SpawnP");
    Character& victim = life.meet();
    victim.start(victim.damageMotion("Spine"));
    CHECK(victim.freeze);
    life.pass(0.2f);
    CHECK(!victim.isDead);
    CHECK(life.within(6, [&] { return victim.isDead; }));
}

TEST_CASE("all officers chase the player when the squad is called") {
    Life life;
    life.main->setSakuraAttack();
    int officers = 0;
    for (const Character& one : everybody())
        if (one.type == sakura) {
            officers++;
            CHECK(one.state == st::gotoCapture);
            CHECK(one.murderNo == Character::playerNo);
        }
    // Without any officers the loop would check nothing and the test would pass.
    CHECK(officers > 0);
}
