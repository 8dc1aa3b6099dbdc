// What each medicine does to others and to the player. It works even if the player falls after the injection.

#include "items/medicines.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "npc/room.h"
#include "social/closeness.h"

namespace {
// A room with the player in slot 2 and a patient in slot 5. The player stays for the whole test,
// while `begin` replaces the patient, so whatever a medicine did to the player has to be undone by
// hand.
struct Surgery : Room {
    Ref<Character> player, other;
    Surgery() {
        layFloor();
        player = add(2, boy);
    }
    void begin() {
        for (int slot : {2, 5}) {
            // The old patient is destroyed and a frame passes before slot 5 is filled again. On
            // the first call there is nobody to remove.
            if (slot == 5 && other) other->object().destroy(), frames(1);
            if (slot == 5) other = add(5, {.type = student}, {0, 0, 0.8f}, 180);
            frames(2);
            // Known values to compare with: medicines are noticed by a height of 0.9 or 1.1, by
            // health back at its maximum, or by a state other than the library.
            Character& who = *person(slot);
            who.main = main;
            who.hp = who.hpMax = 100;
            who.height = 1;
            who.state = st::library;
        }
        // A new syringe for each start, so that its count doesn't depend on earlier injections.
        player->itemDelete();
        player->takeInHand(create("syringe"));
        frames(1);
    }
    /// Fills the syringe and injects this person.
    void give(int no, Character& who) {
        // The bottle only carries the number to the syringe. It has to exist until `fill` has read
        // it.
        const ObjectRef bottle = create("medicine");
        bottle->get<Medicine>()->no = no;
        bottle->get<Medicine>()->updateName();
        player->syr->fill(*bottle->get<Medicine>());
        bottle->destroy();
        player->start(inject(*player, &who));
    }
    static void fall(Character& who) { who.kill({0, 0, 1}, 0); }
    static void bite(Character& who) { who.makeZombie(who.no); }
};
// One medicine and how to tell that it worked. `works` is asked again after each frame, so it must
// only look and change nothing. `before` brings the person into the state that the medicine is to
// end, such as dead or bitten. Both are plain function pointers, so the lambdas can't capture.
struct Case {
    const char* what;
    int no;
    bool (*works)(const Character& who);
    void (*before)(Character& who) = nullptr;
    bool forOthers = false;  ///< can't be taken by oneself
};
constexpr Case cases[] = {
    {"poison", 0, [](const Character& who) { return who.isDead; }},
    {"back to life", 1, [](const Character& who) { return !who.isDead && who.isNoRagDoll; }, Surgery::fall, true},
    {"sleep", 2, [](const Character& who) { return who.sleep && !who.isNoRagDoll; }},
    {"a zombie", 3, [](const Character& who) { return who.zomFlag; }},
    {"lemonade", 4, [](const Character& who) { return who.urine >= 100 || who.state != st::library; }},
    {"human again", 5, [](const Character& who) { return !who.zomFlag; }, Surgery::bite},
    {"hunger", 6, [](const Character& who) { return who.hungry >= 100; }},
    {"health", 7, [](const Character& who) { return who.hp == who.hpMax; }, [](Character& who) { who.hp = 5; }},
    {"ice", 8, [](const Character& who) { return who.isIced && who.freeze; }},
    {"stone", 9, [](const Character& who) { return who.isRocked && who.freeze; }},
    {"smaller", 10, [](const Character& who) { return who.height == doctest::Approx(0.9f); }},
    {"taller", 11, [](const Character& who) { return who.height == doctest::Approx(1.1f); }},
    {"a giant", 12, [](const Character& who) { return who.titan == 2; }},
    {"tiny", 13, [](const Character& who) { return who.titan == 0.3f; }}};
// 100 frames are enough for the needle; the effect then has up to 780 more, 13 seconds at 60
// frames a second.
constexpr int needle = 100, longest = 13 * 60;  // frames
}  // namespace

TEST_CASE_FIXTURE(Surgery, "each of the fourteen medicines works, even if the player falls after the injection") {
    // A new kind of medicine without a row here doesn't compile.
    static_assert(std::size(cases) == medicineKinds);
    for (const Case& c : cases)
        for (const char* how : {"into somebody", "into oneself", "and the player falls"}) {
            CAPTURE(c.what);
            CAPTURE(how);
            const bool isOwn = how == std::string_view("into oneself");
            // A dead player can't inject anything, so "back to life" is tried on others only.
            if (isOwn && c.forOthers) continue;
            begin();
            Character& who = isOwn ? *player : *other;
            // After `begin`, which would otherwise overwrite what this prepares.
            if (c.before) c.before(who);
            give(c.no, who);
            frames(needle);
            // Shows that the injection itself is done. Only then does the player fall, and the
            // effect has to come without them.
            CHECK(player->holdItem->get<Syringe>()->zansu == 4);
            if (how == std::string_view("and the player falls")) fall(*player);
            for (int i = 0; i < longest && !c.works(who); i++) frames(1);
            CHECK(c.works(who));
            // The player is kept for the next round, so death, ragdoll, sleep, zombie, size and
            // cover are reset here. `isGameOver` is static and would outlast the round as well.
            if (player->isDead) player->Heal(2);
            player->restoreRagDoll(true);
            player->sleep = player->zomFlag = Main::isGameOver = false;
            main->setTitan(2, 1);
            uncover(*player);
        }
}

TEST_CASE_FIXTURE(Surgery, "the player and the patient can move again after an injection is broken off") {
    begin();
    give(0, *other);
    frames(30);
    CHECK(player->freeze);
    CHECK(other->freeze);
    // Broken off after 30 frames, in the middle of the injection. The player's routine holds both
    // people, so stopping it has to free the patient, too.
    player->stopAll();
    CHECK(!player->freeze);
    CHECK(!other->freeze);
    other->hp = other->hpMax = 5000;
    give(0, *other);
    for (int i = 0; i < 800 && other->hp == 5000; i++) frames(1);
    CHECK(other->hp < 5000);
    CHECK(!other->freeze);
    frames(120);
    // The patient must not be left in the pose of being held.
    CHECK(!other->isAnime("APPREHENDED"));
}

TEST_CASE_FIXTURE(Surgery, "a zombie stands still while the cure takes effect") {
    begin();
    bite(*other);
    give(5, *other);
    // Twice the time of the needle: the injection is over but the cure isn't, and the patient must
    // neither be cured nor walk yet.
    frames(needle * 2);
    CHECK(other->zomFlag);
    CHECK(other->freeze);
    // Waits for both, as being human again is not enough if the person still can't move.
    for (int i = 0; i < longest && (other->zomFlag || other->freeze); i++) frames(1);
    CHECK(!other->zomFlag);
    CHECK(!other->freeze);
}

TEST_CASE_FIXTURE(Surgery, "a person who is thawed and frozen again stays frozen for the full time") {
    begin();
    // Ice for 15 seconds, then new ice for 10. If the first countdown were still running, it would
    // end 5 seconds into the second round and thaw the player too early.
    for (int second : {15, 10}) {  // seconds, of the 20 that the ice lasts
        uncover(*player);
        cover(*player, Cover::ice);
        frames(second * 60);
        CHECK(isPetrified(*player));
    }
    // 10 + 11 = 21 seconds since the second freezing, just past the 20.
    frames(11 * 60);
    CHECK(!isPetrified(*player));
}

TEST_CASE_FIXTURE(Surgery, "fire thaws a frozen person, and burns a person who isn't frozen") {
    begin();
    cover(*other, Cover::ice);
    // The first touch is used up by the ice. The same call again finds no ice and kills.
    touchWithFire(*other, 2, {0, 0, 1});
    CHECK(!isPetrified(*other));
    CHECK(!other->freeze);
    CHECK(!other->isDead);
    touchWithFire(*other, 2, {0, 0, 1});
    CHECK(other->isDead);
    // The burnt look comes some time after death, so it is waited for.
    for (int i = 0; i < 800 && !other->isBurnt; i++) frames(1);
    CHECK(other->isBurnt);
    // The 5 is the patient's slot; `Heal` is called on the player but restores the other person.
    player->Heal(5);
    CHECK(!other->isBurnt);
}

TEST_CASE_FIXTURE(Surgery, "nobody courts a person who has got sleeping medicine and is still awake") {
    begin();
    // Courting is allowed at first, so a refusal later must come from the medicine.
    REQUIRE(may(Closeness::court, *player, *other));
    give(2, *other);
    for (int i = 0; i < longest && !other->sleep; i++) {
        frames(1);
        // Checked from the end of the injection until sleep comes, frame by frame, as one allowed
        // frame would be enough to start courting.
        if (i > needle) REQUIRE(!may(Closeness::court, *player, *other));
    }
    CHECK(other->sleep);
}
