// Who zombies and masked killers attack, and what happens to their victims.
#include <doctest/doctest.h>

#include "character/elbow_room.h"
#include "character/poses.h"
#include "combat/bite.h"
#include "combat/bodies.h"
#include "combat/dying.h"
#include "combat/undead.h"
#include "core/steps.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "npc/requests.h"
#include "npc/room.h"

namespace {
// Sets only the type; the other members of the kind keep their defaults.
constexpr People::Kind of(int type) { return {.type = type}; }
// These are slots in Main::chcc. The same numbers stand in goalNo, targetNo and isDakkoed, so the
// tests compare those fields with them directly.
constexpr int hunter = 7, victim = 5;

// Each test case gets a fresh floor with the player in slot 2 and brings in everybody else through
// arrives(). The passes of a loop inside one test share this fixture, so they have to replace or
// destroy people and undo changes to the player themselves.
struct Night : Room {
    Ref<Character> player;
    Night() {
        layFloor();
        player = &arrives(2, boy, {15, 0, 15});
    }
    // Replaces whoever is in the slot, so a loop can call it again with the same number. The
    // earlier occupant is destroyed, and references to them must not be used afterwards. A slot
    // beyond the end of the list counts as empty.
    Character& arrives(int slot, const Kind& kind, vec3 at, float turn = 0) {
        if (size_t(slot) < Main::chcc.size() && Main::chcc[size_t(slot)]) Main::chcc[size_t(slot)]->object().destroy();
        frames(1);
        Ref<Character> who = add(slot, kind, at, turn);
        // The fields below are set after these frames, so they overwrite whatever the newcomer's
        // first frames did to them.
        frames(2);
        who->main = main;
        who->main2 = landmarks;
        who->hp = who->hpMax = 100;
        who->timer3 = 0;
        return *who;
    }
    /// True if the masked killer ignores the player, who stands in front of them for 20 seconds.
    bool leavesAlone(Character& masked) {
        // The starting value for the test below: any blow brings hp under 50. It also replaces
        // what earlier parts of a test left, such as an hp of 2.
        player->hp = 50;
        return !within(20, [&] {
            // Runs at each check, so the player stays 1.5 in front of the killer even if the
            // killer walks or turns away.
            player->object().setPosition(masked.object().position() + masked.object().forward() * 1.5f);
            return masked.goalNo == player->no || player->hp < 50;
        });
    }
};
}  // namespace

// The cases enclose both limits of the danger zone: between 19 and 20.5 along the floor, and
// between 2.9 and 3 in height.
TEST_CASE_FIXTURE(Night, "the player is in danger while a zombie or a killer is near on the same floor") {
    struct {
        const char* what;
        vec3 at;
        bool isZombie, isKiller, isDead, danger;
    } cases[] = {{"a zombie near", {0, 0, 19}, true, false, false, true},
                 {"farther away", {0, 0, 20.5f}, true, false, false, false},
                 {"just below the next floor", {0, 2.9f, 5}, true, false, false, true},
                 {"on the next floor", {0, 3, 5}, true, false, false, false},
                 {"a killer", {0, 0, 19}, false, true, false, true},
                 {"a dead one", {0, 0, 5}, false, true, true, false},
                 {"a classmate", {0, 0, 5}, false, false, false, false}};
    // One person plays all the cases, so each pass has to set all three flags again.
    Character& who = arrives(victim, of(student), vec3(0));
    for (auto& c : cases) {
        CAPTURE(c.what);
        // The offset is subtracted, so a height of 2.9 puts the person below the player. No frame
        // runs before the check, so nobody moves from where they are put.
        who.object().setPosition(player->object().position() - c.at);
        who.zomFlag = c.isZombie;
        who.killerFlag = c.isKiller;
        who.isDead = c.isDead;
        player->ZombieModeCheck();
        CHECK(main->isZombie == c.danger);
    }
}

TEST_CASE_FIXTURE(Night, "which people a zombie hunts") {
    struct {
        const char* what;
        int type;
        // Applied once both people are there but before the hunter turns, so the condition already
        // holds when the zombie first looks for somebody.
        void (*make)(Character& who, Character& zombie);
        bool hunted;
    } cases[] = {{"a pupil", student, [](Character&, Character&) {}, true},
                 {"an officer", sakura, [](Character&, Character&) {}, false},
                 {"whoever can cure it", naoko, [](Character&, Character&) {}, false},
                 {"somebody in ice", student, [](Character& who, Character&) { who.isIced = true; }, false},
                 {"its master", student, [](Character& who, Character& zombie) { zombie.zomMaster = who.no; }, false},
                 {"one of its own", student, [](Character& who, Character&) { who.zomFlag = true; }, false}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character &who = arrives(victim, of(c.type), {0, 0, 6}), &undead = arrives(hunter, of(student), vec3(0));
        c.make(who, undead);
        who.freeze = true;
        // The argument picks who turns, not the object: other tests turn people with
        // player->makeZombie(no).
        undead.makeZombie(hunter);
        // A goal alone isn't enough; the zombie must also be walking. The speed in the check below
        // is the one at the moment this wait ends.
        const bool hunts = within(8, [&] { return undead.goalNo == victim && undead.speed > 0; });
        // Followers also walk to that place, but faster than a zombie hunts.
        CHECK((hunts && undead.speed < 1) == c.hunted);
    }
}

// The same distance of 0.8 is enough for a person who stands and too far for one who runs at 3.5,
// who is caught only at 0.45.
TEST_CASE_FIXTURE(Night, "a zombie must be closer to catch a running person than a standing one") {
    Character &undead = arrives(hunter, of(zombie), vec3(0)), &who = arrives(victim, of(student), {0, 0, 3});
    for (auto [away, pace, caught] : {std::tuple(0.8f, 0.f, true), {0.8f, 3.5f, false}, {0.45f, 3.5f, true}}) {
        CAPTURE(away);
        CAPTURE(pace);
        who.object().setPosition(undead.object().position() + vec3(0, 0, away));
        // The pace is given through the animator, not through who.speed. No frame runs before the
        // check, so nothing overwrites it.
        who.anim->set("speed", pace);
        CHECK(isWithinReach(undead, who) == caught);
    }
}

// No frames run between the setup and the checks, so everything about the movement of the two is
// written by hand: both go the same way, the slow zombie 0.7 ahead of the faster person. Only the
// person's state differs between the passes.
TEST_CASE_FIXTURE(Night, "a person who runs from a zombie on the stairs doesn't wait behind it") {
    Character &who = arrives(victim, of(student), vec3(0)), &undead = arrives(hunter, of(zombie), {0, 0, 0.7f});
    undead.isGoal = undead.isGoal2 = false;
    undead.speed = 0.5f;
    undead.transformForward = who.transformForward = {0, 0, 1};
    undead.NextPos = who.NextPos = {0, 0, 5};
    who.isSakamichi = true;
    who.speed = 3.5f;
    // The order matters: the first pass leaves crowding at 1, so the second one also shows that
    // mindOthers() doesn't keep an old value.
    for (const int state : {st::freetime, st::escape2}) {
        who.state = state;
        mindOthers(who);
        CHECK((who.crowding == 1) == (state == st::escape2));
    }
}

TEST_CASE_FIXTURE(Night, "a follower who dances with their leader stays in place until the leader stops dancing") {
    Character& who = arrives(hunter, of(student), player->object().position() - vec3(5, 0, 0));
    who.zomFlag = player->zomFlag = true;
    // This makes the person a follower of the player, who is their leader.
    who.zomMaster = player->no;
    send(who, st::zombie);
    frames(60);
    const vec3 place = who.object().position();
    who.isPoseDanceAnime = player->isPoseDanceAnime = true;
    // As long as the wait after the dance, in which the follower comes from about 5 away to less
    // than 3. So staying in place here isn't just a matter of too little time.
    frames(10 * 60);
    CHECK(flatDistance(who.object().position(), place) < 0.5f);
    player->isPoseDanceAnime = false;
    frames(10 * 60);
    CHECK(apart(who, *player) < 3);

    crouch(who);  // a wounded zombie crawls until it dies
    // Neither a dance nor the order to stand may get it up, so the flag and the animation are both
    // checked after the two calls.
    Main::dance(who.no);
    takePose(who, Pose::stand);
    CHECK((who.isCrouch && who.anim->value("ZomCrawl") > 0));
}

// The time of the biter's death decides: after 1 second the victim stays human, after 6 they turn
// all the same. The 60 seconds of the first case are only a limit, as the wait ends once the
// victim has turned.
TEST_CASE_FIXTURE(Night, "a bite that has taken effect turns the victim even if the biter dies") {
    struct {
        const char* what;
        float diesAfter;
        bool turns;
    } cases[] = {{"it lives on", 60, true}, {"it dies before", 1, false}, {"it dies while it eats", 6, true}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character &who = arrives(victim, of(student), {0, 0, 0.4f}), &undead = arrives(hunter, of(zombie), vec3(0));
        // start() runs the attack up to its first pause, so the victim is already held before the
        // next frame.
        undead.start(undead.ZombieAttack(victim));
        CHECK(who.freeze);
        within(c.diesAfter, [&] { return who.zomFlag; });
        // Skipped if the victim has turned, which leaves the biter alive in the first case.
        if (!who.zomFlag) undead.kill({0, 0, 1}, 0);
        who.stopAll();  // as anything else may stop a person's activity
        // If the biter died too early, the whole 12 seconds pass, which shows that the victim
        // doesn't turn later either.
        within(12, [&] { return who.zomFlag; });
        CHECK(who.zomFlag == c.turns);
        // Holds in all three cases: whether they turned or not, the victim is alive, released and
        // on their feet.
        CHECK(!who.isDead);
        CHECK(!who.freeze);
        CHECK(who.isNoRagDoll);
        CHECK((who.state == st::zombie) == c.turns);

        // So much hunger must not kill the person once they are human again; the last check of the
        // pass looks for that.
        who.hungry = 250;
        // Also called in the case where the victim never turned, so it has to do no harm to a
        // human.
        player->RestoreZombie(victim);
        CHECK(!who.zomFlag);
        CHECK(within(8, [&] { return !who.freeze; }));
        CHECK(!who.isDead);
    }
}

TEST_CASE_FIXTURE(Night, "zombies are human again the next morning, except the player and their followers") {
    Character &alone = arrives(victim, of(student), vec3(0)), &led = arrives(hunter, of(student), {3, 0, 0});
    for (const int no : {player->no, alone.no, led.no}) player->makeZombie(no);
    // Set after the loop, so it doesn't matter what makeZombie() does with this field.
    led.zomMaster = player->no;
    beginDay(*main);
    CHECK(!alone.zomFlag);
    CHECK(alone.state == st::freetime);
    CHECK(led.zomFlag);
    CHECK(player->zomFlag);
    player->RestoreZombie(player->no);
    beginDay(*main);
    CHECK(!led.zomFlag);  // the player no longer leads this person
}

TEST_CASE_FIXTURE(Night, "a teacher who died as a zombie is alive and human the next morning, a student isn't") {
    Character &teacher = arrives(victim, of(classTeacher), vec3(0)), &pupil = arrives(hunter, of(student), {3, 0, 0});
    for (Character* who : {&teacher, &pupil}) {
        player->makeZombie(who->no);
        // The order is part of the test: they turn first and then die, so both flags are set when
        // the morning comes.
        who->kill({0, 0, 1}, 0);
    }
    beginDay(*main);
    // Done for the teacher alone; the checks on the pupil show what beginDay() leaves.
    refreshForMorning(*main, teacher);
    CHECK(!teacher.isDead);
    CHECK(!teacher.zomFlag);
    CHECK(pupil.isDead);
    CHECK(pupil.zomFlag);
}

TEST_CASE_FIXTURE(Night, "a masked killer who became a zombie is a masked killer again the next morning") {
    Character& masked = arrives(hunter, of(killer), vec3(0));
    player->makeZombie(masked.no);
    // Turning clears the flag, so the morning can't read from it what this person was before.
    CHECK(!masked.killerFlag);
    beginDay(*main);
    CHECK(masked.killerFlag);
}

// Each attacker first comes within reach, then has to wait while the game is paused, and then has
// to succeed. The last step shows that it was the pause that protected the player.
TEST_CASE_FIXTURE(Night, "zombies and masked killers can't catch the player while a menu is open") {
    // Makes the lair the last entry of the list, so that the index below is valid.
    landmarks->wayPoints.resize(mark::killersLair + 1);
    landmarks->wayPoints[mark::killersLair] = createObject("lair");
    for (const int state : {st::jason, st::zombie, st::zombie2}) {
        CAPTURE(state);
        const bool isMasked = state == st::jason;
        Character& comes = arrives(hunter, of(isMasked ? killer : zombie), {15, 0, 12}, 0);
        comes.killerFlag = isMasked;
        comes.zomFlag = !isMasked;
        // Plenty, so that blows can't kill the player, while even a small one shows as hp below
        // hpMax.
        player->hp = player->hpMax = 10000;
        // Covers the different ways to be caught: a blow, being carried, and a fall. isDakkoed
        // holds the slot of the carrier and is negative if there is none.
        const auto isCaught = [&] {
            return player->hp < player->hpMax || player->isDakkoed >= 0 || !player->isNoRagDoll;
        };
        send(comes, state);
        // Without this wait the 30 seconds of pause could pass only because the attacker was still
        // too far away.
        REQUIRE(within(60, [&] { return isWithinReach(comes, *player); }));
        main->pause = true;
        CHECK(!within(30, isCaught));
        main->pause = false;
        CHECK(within(60, isCaught));
        comes.object().destroy();
        // The attack left the player hurt, carried or on the ground, so the next attacker gets a
        // new one. The member has to be assigned, as the old player in slot 2 is destroyed.
        player = &arrives(2, boy, {15, 0, 15});
    }
}

// The killer lets go either by dying on the way or on their own, and the player has to end up
// equally free.
TEST_CASE_FIXTURE(Night, "the player is free again once a masked killer lets go of them") {
    landmarks->wayPoints.resize(mark::killersLair + 1);
    landmarks->wayPoints[mark::killersLair] = createObject("lair");
    for (const bool falls : {true, false}) {
        CAPTURE(falls);
        Character& masked = arrives(hunter, of(killer), {15, 0, 14.6f}, 0);
        masked.killerFlag = true;
        player->hp = player->hpMax = 10000;
        // Captives can become masked killers, who ignore each other. These lines make the player
        // an ordinary victim again for the second pass.
        player->ItemDrop2();
        player->killerFlag = false;
        player->object().setPosition({15, 0, 15});
        send(masked, st::jason);
        REQUIRE(within(120, [&] { return player->isDakkoed == hunter; }));
        CHECK(isCaptive(*player));
        if (falls) masked.kill({0, 0, 1}, 0);
        CHECK(within(60, [&] { return player->isDakkoed < 0; }));
        CHECK(!isCaptive(*player));
        CHECK(!player->freeze);
        masked.object().destroy();
    }
}

TEST_CASE_FIXTURE(Night, "a masked killer passes other people by to carry off their chosen victim") {
    landmarks->wayPoints.resize(mark::killersLair + 1);
    landmarks->wayPoints[mark::killersLair] = createObject("lair");
    player->hp = player->hpMax = 50;  // one blow would kill
    // Turned by 45 degrees, the killer faces the player at 15, 15. The other person is also ahead
    // and much nearer, about 5 away against 21, so choosing by distance would pick the wrong one.
    Character &masked = arrives(hunter, of(killer), vec3(0), 45), &passedBy = arrives(victim, of(student), {3, 0, 4});
    masked.killerFlag = passedBy.freeze = true;
    // This names the chosen victim; without it nothing would single out the player.
    masked.targetNo = player->no;
    player->pose("Aim", true);
    send(masked, st::jason);
    // Death ends the wait too, so that a fatal blow fails at the next check instead of after a
    // minute.
    REQUIRE(within(60, [&] { return player->isDakkoed == hunter || player->isDead; }));
    CHECK(!player->isDead);
    CHECK(passedBy.hp == passedBy.hpMax);
    frames(30);
    CHECK(!player->anim->playing("Aim"));  // the player now hangs over the killer's shoulder
    REQUIRE(within(60, [&] { return player->killerFlag; }));
    passedBy.object().destroy();
    player->ItemDrop2();
    // Otherwise the killer would ignore the player as one of their own, and leavesAlone() would
    // prove nothing.
    player->killerFlag = false;
    CHECK(leavesAlone(masked));
}

TEST_CASE_FIXTURE(Night, "a masked killer leaves the player alone after striking them down once") {
    player->hp = player->titan = 2;  // too big to be carried over the killer's shoulder
    Character &masked = arrives(hunter, of(killer), {15, 0, 14.6f}, 0),
              &next = arrives(victim, of(student), {15, 0, 18});
    masked.killerFlag = next.freeze = true;
    send(masked, st::jason);
    REQUIRE(within(30, [&] { return player->isDead; }));
    // The killer has turned to somebody else, so they are done with the player before the player
    // comes back to life.
    REQUIRE(within(10, [&] { return masked.goalNo == next.no; }));
    // Leaves the player as the only person the killer could still attack.
    next.object().destroy();
    bringToLife(*player);
    player->titan = 1;
    CHECK(leavesAlone(masked));
}

// The ranges overlap between 3 and 4, so the test checks the limits of each, not that a single
// officer is chased more slowly than a single pupil.
TEST_CASE_FIXTURE(Night, "a masked killer chases the player and officers more slowly than students") {
    struct {
        const char* what;
        int type;
        float least, most;
    } cases[] = {{"the player", -1, 2, 4}, {"an officer", sakura, 2, 4}, {"a pupil", student, 3, 5}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        const bool isPlayer = c.type < 0;
        // In their own case the player is the victim, 12 ahead of the killer; in the others they
        // stand 9 to the side.
        player->object().setPosition({12, 0, isPlayer ? 0.f : 9.f});
        player->killerFlag = !isPlayer;  // masked killers ignore each other
        Character& who = isPlayer ? *player : arrives(victim, of(c.type), {12, 0, 0});
        Character& masked = arrives(hunter, of(killer), vec3(0), 90);
        masked.killerFlag = who.freeze = true;
        send(masked, st::jason);
        REQUIRE(within(30, [&] {
            // Keeps the killer in their place until they attack.
            if (masked.goalNo < 0) masked.object().setPose(vec3(0), yaw(90));
            return masked.goalNo == who.no && masked.speed > 0;
        }));
        const float drawn = masked.speed;
        CHECK(drawn >= c.least);
        CHECK(drawn <= c.most);
        // The speed is chosen once for a chase and must not change on the way. The last 2 are left
        // out, where the attack itself begins.
        while (apart(masked, who) > 2) {
            CHECK(masked.speed == drawn);
            frames(10);
        }
        masked.object().destroy();
        // The player is kept, as the later cases still move them and set their flag.
        if (!isPlayer) who.object().destroy();
        frames(1);
    }
}

TEST_CASE_FIXTURE(Night, "a masked killer attacks the player without walking into them") {
    constexpr float twoBodies = 0.6f;
    player->object().setPosition(vec3(0));
    player->hp = player->hpMax = 10000;
    Character& masked = arrives(hunter, of(killer), {0, 0, 4}, 180);
    masked.killerFlag = true;
    send(masked, st::jason);
    float nearest = 4;
    CHECK(within(30, [&] {
        // Counted only until the killer picks the player up, as the two are bound to be close
        // while one carries the other.
        if (player->isDakkoed < 0) nearest = std::min(nearest, apart(masked, *player));
        return player->hp < player->hpMax || player->isDakkoed == hunter;
    }));
    CHECK(nearest > twoBodies);
}

// The killer stands still at 4 and faces the students. Two look towards the killer from 4 and 3
// away, one has their back turned about 4.1 away, and the last is about 14.6 away, too far to
// notice.
TEST_CASE_FIXTURE(Night, "students near a masked killer run away, even if the killer stands behind them") {
    Character& masked = arrives(hunter, of(killer), {0, 0, 4}, 180);
    masked.killerFlag = masked.freeze = true;
    Character &before = arrives(5, of(student), vec3(0)), &beside = arrives(6, of(student), {0, 0, 1}),
              &turned = arrives(8, of(student), {1, 0, 0}, 180), &faraway = arrives(9, of(student), {14, 0, 0}, 180);
    // The target is compared too, as the state alone doesn't tell from whom somebody runs.
    const auto runs = [](const Character& who) { return who.state == st::escape2 && who.targetNo == hunter; };
    CHECK(within(4, [&] { return runs(before) && runs(beside); }));
    CHECK(within(4, [&] { return runs(turned); }));
    CHECK(!runs(faraway));
}

TEST_CASE_FIXTURE(Night, "a witness of a masked killer's crime runs away from the killer") {
    Character &masked = arrives(hunter, of(killer), {0, 0, 4}, 180), &witness = arrives(victim, of(student), vec3(0));
    masked.killerFlag = masked.freeze = true;
    // Names the culprit. The killer doesn't move, so the distance can grow from 4 to more than 7
    // only if the witness leaves.
    witness.murderNo = hunter;
    CHECK(within(10, [&] { return apart(masked, witness) > 7; }));
}

// Once the captive lies in the lair, the change needs the killer alive but not near: it goes on
// while they hunt or flee, and stops if they die or if the captive's freeze is cleared.
TEST_CASE_FIXTURE(Night, "a captive becomes a masked killer, unless the killer dies or the captive is freed") {
    landmarks->wayPoints.resize(mark::killersLair + 1);
    landmarks->wayPoints[mark::killersLair] = createObject("lair");
    struct {
        const char* what;
        void (*meanwhile)(Character& killer, Character& captive);
        bool turns;
    } cases[] = {{"it goes hunting", [](Character&, Character&) {}, true},
                 {"it withdraws", [](Character& a, Character&) { send(a, st::escape2); }, true},
                 {"it dies", [](Character& a, Character&) { a.kill({0, 0, 1}, 0); }, false},
                 {"somebody frees the captive", [](Character&, Character& b) { b.freeze = false; }, false}};
    for (auto& c : cases) {
        CAPTURE(c.what);
        Character &who = arrives(victim, of(student), {5, 0, 5}), &masked = arrives(hunter, of(killer), {4, 0, 5});
        masked.killerFlag = true;
        // Starts with the victim already on the killer's shoulder, which saves the chase.
        carry(masked, who);
        send(masked, st::jason);
        // Both conditions together mean that the captive has been put down and the change has
        // begun.
        REQUIRE(within(20, [&] { return who.mayuFlag && who.isDakkoed < 0; }));
        CHECK(who.freeze);
        c.meanwhile(masked, who);
        CHECK(within(22, [&] { return !who.mayuFlag; }));
        frames(2);
        CHECK(who.killerFlag == c.turns);
        CHECK(!who.freeze);
    }
}

TEST_CASE_FIXTURE(Night, "only one zombie at a time bites a victim, and the others keep their distance") {
    Character& who = arrives(victim, of(student), vec3(0));
    std::vector<Ref<Character>> pack;
    // Slots 7, 8 and 9 give 840, 960 and 1080 degrees, which are 120, 240 and 0. So the three
    // start evenly round the victim, 2 away.
    for (int slot : {7, 8, 9}) pack.push_back(&arrives(slot, of(zombie), yaw(slot * 120.f) * vec3(0, 0, 2)));
    who.freeze = true;
    REQUIRE(within(30, [&] { return Bite::isHeld(who); }));
    // Gives the other two time to come closer, so that their distance below is one they keep. The
    // bite has to be still going on, hence the second check.
    pass(1.5f);
    REQUIRE(Bite::isHeld(who));
    int near = 0;
    for (const Ref<Character>& one : pack) near += apart(*one, who) < 0.9f;
    CHECK(near == 1);
    // Only the biter is this close, so this kills one zombie. No frame runs before the next check:
    // the victim has to be free at once.
    for (const Ref<Character>& one : pack)
        if (apart(*one, who) < 0.9f) one->kill({0, 0, 1}, 0);
    CHECK(!Bite::isHeld(who));  // free for the next zombie
}
