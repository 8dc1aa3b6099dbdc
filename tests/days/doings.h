// What the player does, and what interrupts it, for tests and studies of how the two go together.
#pragma once
#include <cstdlib>

#include "combat/afflictions.h"
#include "combat/dying.h"
#include "combat/harm.h"
#include "core/steps.h"
#include "engine/base/random.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "players_life.h"
#include "social/affection.h"
#include "social/games.h"
#include "town/errands.h"
#include "town/furniture.h"
#include "ui/blackboard.h"
#include "ui/phone.h"
#include "world/animals/animals.h"
#include "world/games/crane.h"
#include "world/rides/bus.h"
#include "world/rides/ski_board.h"
#include "world/rides/vehicles.h"
#include "world/rides/water_slide.h"
#include "world/scenery/building.h"
#include "world/seats.h"
#include "world/swings.h"

// Supplies two tables for trying interruptions against activities: one brings the player into some
// activity and can tell whether it still goes on, the other holds events to let loose on it.
// Entries share a single Life, through which they reach the player, the world and the companion's
// number in life.other. A doing's begin has to run before its lasts means anything, since lasts
// reads state that begin brought about. Interruptions find their second person through somebody(),
// which prefers the companion that the doing left in life.other. The helper for environment
// variables turns an unset one into an empty string, because a std::string can't be built from
// null.
inline std::string asked(const char* variable) {
    const char* value = std::getenv(variable);
    return value ? value : "";
}

// Both members are plain function pointers, so the lambdas in the table can't capture anything.
// What begin and lasts need to share has to live in Life or in the game's own state.
struct Doing {
    const char* name;
    void (*begin)(Life& life);
    // Only reads state, so it can be asked before and after an interruption. Where it returns a
    // constant true, as for assembly, the entry has no end that could be noticed.
    bool (*lasts)(Life& life);
};
// The offset is added along the world's z axis and doesn't turn with the vehicle: with beside =
// 1.5 the player goes to z + 1.5 whichever way the car faces. Mounting comes second, when the
// player is already there.
inline void mount(Life& life, int kind, float beside = 0) {
    life.go(vehicleAt(kind)->position() + vec3(0, 0, beside));
    mountVehicle(life.player(), kind);
}
// Looks at isMobile alone, so it holds for whichever vehicle the player is on. A plain function
// converts to the pointer type of Doing::lasts, which lets the vehicle entries share it.
inline bool drives(Life& life) { return life.player().isMobile; }
// The routine is a template argument instead of a parameter, so embrace<hug> and embrace<kiss> are
// each a plain void(Life&) and fit Doing::begin. The player is the first of the two characters
// here; the kiss among the interruptions passes it second.
template <Routine<> (*how)(Ref<Character>, Ref<Character>)>
void embrace(Life& life) {
    life.go("/WayPoint/way2");
    life.main->start(how(&life.player(), &life.meet()));
    // Short on purpose: hug and kiss are judged by the player's freeze, so the routine should be
    // under way but not over when begin returns.
    life.pass(1.5f);
}
inline const Doing doings[] = {
    {"own desk",
     [](Life& life) {
         life.main->leapTo(clockAt(8, 10));
         life.go(life.player().myChair->position() + vec3(0.4f, 0, 0));
         life.press("a");
     },
     [](Life& life) { return life.player().isSitdown; }},
    {"bed",
     [](Life& life) {
         for (Character& one : everybody())  // people who are still there would keep the player awake
             if (&one != &life.player() && isHomeAt(one.object().position()))
                 life.main->warp(one, landmark(one.main2, mark::soccerField)->position());
         life.go(life.main->points[point::bed]->position() + vec3(0.3f, 0, 0));
         life.press("a");
     },
     [](Life& life) { return life.player().isSleep; }},
    {"bath",
     [](Life& life) {
         life.go(life.main->points[point::bath]->position());
         life.press("a");
     },
     [](Life& life) { return life.player().isBath; }},
    {"bus",
     [](Life& life) {
         life.go(mark::busStopTown);
         life.press("a");
     },
     [](Life& life) { return life.player().isBus; }},
    {"car",
     [](Life& life) {
         mount(life, vehicle::car, 1.5f);
         // Pushed after mounting, so the interruption meets a ride in motion and not a parked car.
         life.push({0, 1}, 1);
     },
     drives},
    {"motorbike",
     [](Life& life) {
         mount(life, vehicle::motorbike, 0.8f);
         life.push({0, 1}, 1);
     },
     drives},
    {"helicopter",
     [](Life& life) {
         mount(life, vehicle::helicopter, 1.5f);
         life.press("right shoulder", 5);
     },
     drives},
    {"Ferris wheel",
     [](Life& life) {
         // Boards directly, without going there first. The flag read afterwards, isBus, is shared
         // with the bus, the orca and the tram, so it says that the player is being carried but
         // not by which of them.
         boardFerrisWheel(life.player());
         life.pass(4);
     },
     [](Life& life) { return life.player().isBus; }},
    {"orca",
     [](Life& life) {
         const ObjectRef orca = life.make("foods/Orca", {-60, -1.1f, -290});
         life.pass(0.2f);
         // The orca's position is read after the short pass, so the player lands above where it is
         // by then, not above where it was made. The wait that follows ends as soon as the player
         // is aboard, or after 4.
         life.main->warp(life.player(), orca->position() + vec3(0, 3, 0));
         life.within(4, [&] { return life.player().isBus; });
     },
     [](Life& life) { return life.player().isBus; }},
    {"slide",
     [](Life& life) {
         const vec3 top = landmark(life.player().main2, mark::slideTop1)->position();
         life.go(top);
         // The same point serves as the player's place and as the start of the slide, so the two
         // can't disagree. As with the swing, having a carrier is what counts as still riding.
         slideDown(life.player(), top);
         life.pass(0.3f);
     },
     [](Life& life) { return carrierOf(life.player()) != nullptr; }},
    {"swing",
     [](Life& life) {
         const ObjectRef seat = find("swing");
         life.go(seat->position());
         getOnSwing(life.player(), seat);
         life.pass(1);
     },
     [](Life& life) { return carrierOf(life.player()) != nullptr; }},
    {"roundabout",
     [](Life& life) {
         // No call boards the player: standing 0.8 to the side of the centre and 0.3 above it is
         // enough for the game to set inKrutil while time passes. That flag belongs to Main, not
         // to the player.
         life.go(life.main->krutil->position() + vec3(0.8f, 0.3f, 0));
         life.pass(1);
     },
     [](Life& life) { return life.main->inKrutil; }},
    {"ski board",
     [](Life& life) {
         life.go(mark::slopeTop);
         // Made only after the player has reached the slope, because its place is taken from the
         // player's. It starts 0.3 higher and gets a moment before it is ridden.
         const ObjectRef board = life.make("Ski", life.player().object().position() + vec3(0, 0.3f, 0));
         life.pass(0.3f);
         rideBoard(life.player(), board);
         life.pass(1);
     },
     [](Life& life) { return life.player().isSki; }},
    {"haircut",
     [](Life& life) {
         life.go(mark::salonChair);
         // Sitting alone would also be true of a desk or a bench, so the check asks as well that
         // main->barber holds the player's number.
         life.player().start(sitForHairCut(life.player(), landmark(life.main->main2, mark::salonChair)));
         life.pass(1);
     },
     [](Life& life) { return life.player().isSitdown && life.main->barber == Character::playerNo; }},
    {"cards",
     [](Life& life) {
         life.go("/WayPoint/Gym1");
         // The loop below sets the three around the player at yaw 60 + 120 * i, that is 60, 180
         // and 300 degrees, each 1.2 away. Nobody stands straight along +z.
         Character* const others[] = {&life.meet(1.2f), &life.meet(1.2f), &life.meet(1.2f)};
         // Placed at once: while waiting, people would step aside and down the steps before the gym.
         for (int i = 0; i < 3; i++)
             others[i]->object().setPosition(life.player().object().position() +
                                             yaw(60 + 120 * float(i)) * vec3(0, 0, 1.2f));
         // Called before any time passes, so the game starts with everybody still where the loop
         // put them.
         life.main->trumpGame->initGame();
         life.pass(2);
     },
     [](Life& life) { return life.main->trumpGame->has(Character::playerNo); }},
    {"crane",
     [](Life& life) {
         const Ref<CrawTrigger> claw = life.main->craw[0];
         // A claw already in motion would make the entry's check true without the player's own
         // game, so the start waits for idle, up to 60.
         life.within(60, [&] { return claw->crawState == CrawTrigger::idle; });
         const ObjectRef machine = claw->craw->parent();
         // One unit out along the machine's own z axis, turned to look back at it: a machine at 90
         // degrees gives a player at 270.
         life.go(machine->toWorld({0, 0, 1.0f}), machine->angles().y + 180);
         claw->start(claw->ToyCrawMoving());
         life.pass(0.5f);
     },
     [](Life& life) { return life.main->craw[0]->crawState != CrawTrigger::idle; }},
    {"talk",
     [](Life& life) {
         life.go("/WayPoint/way2");
         // The player is the first argument here. In the next three entries the other person is,
         // so both directions of a talk are covered.
         startTalk(life.player(), life.meet());
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isCommunicate; }},
    {"talk on a chair",
     [](Life& life) {
         life.go(life.player().myChair->position() + vec3(0.4f, 0, 0));
         life.press("a");
         // Lets the player sit down before the talk begins. The check wants both flags, so getting
         // up counts as an end even if the talk goes on.
         life.pass(0.5f);
         startTalk(life.meet(), life.player());
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isCommunicate && life.player().isSitdown; }},
    {"a wish",
     [](Life& life) {
         life.go("/WayPoint/way2");
         // Kept in a reference, because the talk and the wish must belong to the same person.
         Character& who = life.meet();
         startTalk(who, life.player());
         who.isWantAny = true, who.wantAny = 0;
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isCommunicate; }},
    {"a confession",
     [](Life& life) {
         life.go("/WayPoint/way2");
         startTalk(life.meet(), life.player());
         // Set before time passes, so the talk's next step already finds it.
         life.player().isConfess = true;
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isConfess; }},
    {"a hug", embrace<hug>, [](Life& life) { return life.player().freeze; }},
    {"a kiss", embrace<kiss>, [](Life& life) { return life.player().freeze; }},
    {"somebody in the arms",
     [](Life& life) {
         life.go("/WayPoint/way2");
         // isDakko is a number, not a yes or no: zero or more means that a person is carried. The
         // entry with the pet compares it with petInArms instead.
         carry(life.player(), life.meet());
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isDakko >= 0; }},
    {"a body by the hand",
     [](Life& life) {
         life.go("/WayPoint/way2");
         fallAsleep(life.meet());
         life.pass(1);
         // company() is the person whom meet() brought above, by now asleep. The pass in between
         // gives the sleep time to take hold before the dragging.
         drag(life.player(), life.company());
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isDrag2 >= 0; }},
    {"piggyback",
     [](Life& life) {
         life.go("/WayPoint/way2");
         rideOn(life.player(), life.meet());
         life.push({0, 1}, 1);
     },
     [](Life& life) { return life.player().isStraddle >= 0; }},
    {"a cart",
     [](Life& life) {
         life.go("/WayPoint/way2");
         // The check asks only whether the hand holds something, not what. The furniture and the
         // meal are judged the same way, so swapping the item would go unnoticed.
         life.player().takeInHand(life.make("cart"));
         life.pass(0.5f);
     },
     [](Life& life) { return bool(life.player().holdItem); }},
    {"furniture",
     [](Life& life) {
         life.go("/WayPoint/way2");
         carryFurniture(life.player(), life.make("kagu/kaguChair1"));
         life.pass(0.5f);
     },
     [](Life& life) { return bool(life.player().holdItem); }},
    {"a rifle",
     [](Life& life) {
         life.go("/WayPoint/way2");
         // Judged by the static Main::isGunUse and not by the hand, so a rifle that is held but no
         // longer in use counts as ended.
         life.player().takeInHand(life.make("M4a1"));
         life.pass(0.5f);
     },
     [](Life&) { return Main::isGunUse; }},
    {"swimming",
     [](Life& life) {
         life.go(find("/WayPoint/pool")->position() + vec3(0, 0, -8));
         life.push({0, 1}, 1);
     },
     [](Life& life) { return life.player().inWater; }},
    {"flight",
     [](Life& life) {
         life.go("/WayPoint/SpawnP");
         // Fixed here so that the flight doesn't depend on a mode set earlier. It has to come
         // before the button is held.
         life.main->env1.flyMode = 0;
         life.press("right shoulder", 2);
         life.push({0, 1}, 0.5f);
     },
     [](Life& life) { return life.player().isJump; }},
    {"a vault",
     [](Life& life) {
         const ObjectRef box = find("vaulting horse");
         // One unit behind the horse and facing the same way as it does, so the run leads over it.
         life.go(box->position() - box->forward(), box->angles().y);
         // tobibako() takes no argument, so the horse reaches it through this field, which must be
         // set before the routine starts.
         life.player().pickupItemObj = box;
         life.player().start(life.player().tobibako());
         life.pass(0.2f);
     },
     [](Life& life) { return life.player().freeze; }},
    {"phone camera",
     [](Life& life) {
         life.go("/WayPoint/way2");
         life.meet(1.5f);
         raiseCamera(*life.main, life.player());
         life.pass(0.5f);
     },
     [](Life& life) { return life.main->SmartPhoneFrame->enabled(); }},
    {"blackboard",
     [](Life& life) {
         life.go(life.main->blackBoard->position() + vec3(-1.2f, -1.2f, 0));
         // Comes before the bicycle is moved, so that the player isn't sitting on it when it is
         // set down at the same spot.
         getOff(life.player());
         vehicleAt(vehicle::bicycle)
             ->setPosition(life.player().object().position());  // another thing that (A) could be for
         startDrawing(*life.main, life.main->blackBoard);
         life.pass(0.5f);
     },
     [](Life&) { return Main::isBlackBoard > 0; }},
    {"photo booth",
     [](Life& life) {
         const vec3 lens = landmark(life.player().main2, mark::photoBoothLens)->position();
         // Only x and z come from the lens; the height is replaced by 0.1 because the lens hangs
         // above the floor. The player stands 0.35 towards +z, and 180 degrees turns it back to
         // face -z.
         life.go({lens.x, 0.1f, lens.z + 0.35f}, 180);  // right in front of the machine
         life.press("a");
         life.press("b");
     },
     [](Life& life) { return life.main->inPrecra; }},
    {"tennis",
     [](Life& life) {
         life.go(mark::tennisPlayer1);
         // The button has to put the racket into the hand: the check looks for a held item of that
         // name, and another item won't do.
         life.press("x");
         life.pass(1);
     },
     [](Life& life) { return isCalled(life.player().holdItem, {"Racket"}); }},
    {"batting",
     [](Life& life) {
         life.player().takeInHand(life.make("Bat"));
         life.meet();
         // The companion's spot is about 5.2 from where the player goes next: 4.8 apart in x and
         // 1.9 in z.
         life.main->warp(life.company(), {-66, 0, -104});
         life.go({-61.2f, 0, -105.9f});
         life.pass(1);
         life.press("x");
     },
     [](Life& life) { return life.main->inBatterBox; }},
    {"cabin",
     [](Life& life) {
         const ObjectRef cabin = life.main->points[point::toilet];
         life.go(cabin->position());
         // The seat is stored before the routine starts, and it is also what the check reads. If
         // it were dropped, the entry would count as over even with the routine still running.
         life.player().seat = takeSeat(life.player(), cabin);
         life.player().start(useCabin(life.player(), cabin));
         life.pass(0.5f);
     },
     [](Life& life) { return bool(life.player().seat); }},
    {"locker",
     [](Life& life) {
         // The offset is in the locker's own axes, so the player stands in front of it whichever
         // way it faces.
         life.go(life.player().myLocker->toWorld({0, 0, 0.7f}));
         life.press("a");
     },
     [](Life& life) { return life.player().lockerWindow; }},
    {"a word to all",
     [](Life& life) {
         life.go("/WayPoint/way2");
         life.press("y");
     },
     [](Life& life) { return life.player().messageWindow; }},
    {"the bag",
     [](Life& life) {
         life.go("/WayPoint/way2");
         life.player().takeInHand(life.make("foods/apple"));
         life.pass(0.3f);
         life.press("a");
     },
     [](Life& life) { return life.player().itemWindow; }},
    {"a dance",
     [](Life& life) {
         life.go("/WayPoint/way2");
         Main::dance(life.player().no);
         life.pass(1);
     },
     [](Life& life) { return life.player().isPoseDanceAnime; }},
    {"crouching",
     [](Life& life) {
         life.go("/WayPoint/way2");
         life.press("b");
     },
     [](Life& life) { return life.player().isCrouch; }},
    {"a pet in the arms",
     [](Life& life) {
         const Ref<animal> pet = find("animal")->get<animal>();
         life.go(pet->object().position());
         // Called on the animal with the player's number, the reverse of carry() for people, where
         // the carrier comes first.
         pet->carry(Character::playerNo);
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isDakko == petInArms; }},
    {"a bench for two",
     [](Life& life) {
         const ObjectRef bench = find("bench01_red");
         life.go(bench->position() + bench->forward() * 0.8f, bench->angles().y + 180);
         life.meet(1.5f).lover = Character::playerNo;
         // The bond is set on both sides. meet() has to come first, since it is what puts the
         // companion's number into life.other.
         life.player().lover = life.other;
         const Object& me = life.player().object();
         life.company().object().setPosition(me.position() + me.right() * 1.5f);
         life.player().LookAtNow2(bench->position());
         // Up to three tries, each a wait and then the button, ending as soon as the player sits.
         // The wait comes first so that the button finds the bench in reach.
         for (int tries = 0; tries < 3 && !life.player().isSitdown; tries++) life.pass(0.5f), life.press("a");
         // Without this return a player already on the bench would go through taking a seat a
         // second time.
         if (life.player().isSitdown) return;
         life.player().stopTaklingEachOther();  // somebody else came to the bench and talked
         // Seats the player directly, without the button, so the entry can begin even if the tries
         // failed. The piano below uses the same two steps: first the seat, then settle().
         life.player().seat = takeSeat(life.player(), bench);
         settle(life.player(), *bench);
     },
     [](Life& life) { return life.player().isSitdown; }},
    {"the piano",
     [](Life& life) {
         const ObjectRef stool = find("pianoChair");
         life.go(stool->position() - stool->forward() * 0.5f, stool->angles().y);
         life.player().seat = takeSeat(life.player(), stool);
         settle(life.player(), *stool);
         // Playing isn't part of the check, which asks only for sitting: music that stops leaves
         // the entry running.
         life.main->playMusic = 1;
         life.pass(1);
     },
     [](Life& life) { return life.player().isSitdown; }},
    {"a jump",
     [](Life& life) {
         life.go("/WayPoint/SpawnP");
         // Set by hand because Jump() is started directly here. The pass after it is short, so
         // that the check falls within the jump.
         life.player().isJump2 = true;
         life.player().start(life.player().Jump(Character::playerNo));
         life.pass(0.4f);
     },
     [](Life& life) { return life.player().isJump2; }},
    {"a boat",
     [](Life& life) {
         // With no offset given, the player goes to the boat's own position.
         mount(life, vehicle::boat);
         life.push({0, 1}, 1);
     },
     drives},
    {"the tram",
     [](Life& life) {
         life.main->warp(life.player(), find("/Tram")->toWorld({0, 1, 0}));
         life.within(3, [&] { return life.player().isBus; });
     },
     [](Life& life) { return life.player().isBus; }},
    {"the ski lift",
     [](Life& life) {
         life.go(life.main->liftStart->position());
         // Judged by freeze, like the hug, the kiss and the vault, so it tells that the player is
         // held by a routine but not by which.
         life.player().start(rideSkiLift(life.player()));
         life.pass(1);
     },
     [](Life& life) { return life.player().freeze; }},
    {"rock, paper, scissors",
     [](Life& life) {
         life.go("/WayPoint/way2");
         playJanken(life.player(), life.meet(), Hand::rock);
         life.pass(0.5f);
     },
     [](Life& life) { return life.player().isPoseDanceAnime; }},
    {"a meal",
     [](Life& life) {
         life.go("/WayPoint/way2");
         life.player().takeInHand(life.make("foods/apple"));
         // eatFood() takes no argument, so the apple must be in the hand before it starts.
         life.player().start(life.player().eatFood());
         life.pass(0.5f);
     },
     [](Life& life) { return bool(life.player().holdItem); }},
    {"a scope",
     [](Life& life) {
         life.go("/WayPoint/way2");
         life.player().takeInHand(life.make("Mk98"));
         life.pass(0.5f);
         life.press("a");
         // The rifle has to be in use first, hence the order of the buttons. The check reads
         // isSniper, which is narrower than the isGunUse of the plain rifle.
         life.press("left shoulder");
     },
     [](Life& life) { return life.main->isSniper; }},
    {"the hot spring",
     [](Life& life) {
         life.go(life.player().sex ? mark::boysPools : mark::girlsPools);
         // Pressed twice, where the entry for crouching presses it once.
         life.press("b"), life.press("b");
     },
     [](Life& life) { return life.player().inOnsen; }},
    {"assembly",
     [](Life& life) {
         life.main->leapTo(clockAt(10, 10));
         life.go(mark::gym);
         life.main->AllSchoolMeetings();
         life.pass(5);
     },
     [](Life&) { return true; }},
    {"graduation",
     [](Life& life) {
         life.go(mark::gym);
         life.main->Graduation();
         life.pass(5);
     },
     [](Life&) { return true; }},
    {"health check",
     [](Life& life) {
         life.go("/WayPoint/nurse3");
         life.main->physicalMeasure();
         life.press("a");
         life.pass(2);
     },
     [](Life&) { return true; }},
};

/// The nearest person, if nobody takes part.
inline Character& somebody(Life& life) {
    // The companion of the doing comes first, even if somebody else stands closer. Only one who is
    // absent, dead or gone is replaced by a search.
    Ref<Character> company = person(life.other);
    if (!company || company->isDead || company->isExit) {
        // The comparison is strict, so of two equally near people the first in everybody() stays:
        // distances 5, 3, 3 give the second. The player and types beyond lecturer are left out.
        float best = 1e9f;
        for (Character& one : everybody())
            if (const float away = glm::distance(one.object().position(), life.player().object().position());
                one.no != Character::playerNo && one.type <= lecturer && away < best)
                best = away, company = one;
    }
    // Needs a person to have been found, so the world must hold at least one who passes the search
    // when the companion is missing.
    return *company;
}

// Has no counterpart to lasts: what it did to the doing is learned by asking Doing::lasts
// afterwards. Many entries let time pass and undo their own effect before they return.
struct Interruption {
    const char* name;
    void (*comes)(Life& life);
};
// The first click asks to leave and the second confirms, with time between them for the question
// to appear. Both callers follow it with life.begin().
inline void backToTitle(Life& life) {
    life.main->onButtonClick(int(UiPanel::Game), 2);
    life.pass(0.3f);
    life.main->onButtonClick(int(UiPanel::Kakunin), 1);
    life.pass(0.1f);
    // The number belonged to somebody in the game just left. Cleared, it makes somebody() search
    // afresh instead of taking a person who merely has the same number.
    life.other = -1;
}

inline const Interruption interruptions[] = {
    {"the bell",
     [](Life& life) {
         chime(*life.main);
         for (int i = 0; i < 3; i++) life.main->onButtonClick(int(UiPanel::Move), 16), life.pass(0.5f);
     }},
    {"a blow",
     [](Life& life) {
         takeHarm(life.player(), harm::blow,
                  {.by = somebody(life).no, .at = life.player().object().position(), .damage = 5});
     }},
    {"sleep",
     [](Life& life) {
         fallAsleep(life.player());
         // Returns as soon as the player wakes, after 25 at the latest, so the doing is normally
         // judged with the player awake again.
         life.within(25, [&] { return !life.player().sleep; });
     }},
    {"ice",
     [](Life& life) {
         cover(life.player(), Cover::ice);
         life.pass(1);
         uncover(life.player());
     }},
    {"death and a new life",
     [](Life& life) {
         life.player().timer3 = 0;
         // Death by way of ordinary harm, with a damage of a million against the 5 of the blow
         // above. The next entry calls kill() directly instead.
         takeHarm(life.player(), harm::blow,
                  {.by = somebody(life).no,
                   .at = life.player().object().position(),
                   .along = {0, 0, 1},
                   .push = 8,
                   .damage = 1e6f});
         life.pass(2);
         life.press("b");
     }},
    {"death and healing",
     [](Life& life) {
         life.player().kill({0, 0, 1}, 3);
         life.pass(1);
         life.player().Heal(Character::playerNo);
     }},
    {"an arrest",
     [](Life& life) {
         // Set first, because endGame() is given only the player and has no other way here to
         // learn the reason.
         life.player().captureReason = reason::theft;
         endGame(life.player());
         life.pass(2);
         life.press("b");
     }},
    {"a bite",
     [](Life& life) {
         Character& biter = somebody(life);
         // The biter may be the very person taking part in the doing, so it is released from that
         // before it turns and is moved.
         setFree(biter);
         biter.makeZombie(biter.no);
         life.main->warp(biter, life.player().object().position() + vec3(0.4f, 0, 0));
         biter.start(biter.ZombieAttack(Character::playerNo));
         life.within(15, [&] { return life.player().zomFlag; });
         life.pass(1);
         // Both are turned back, the player and the biter, so that no zombie from this entry is
         // left to disturb what follows.
         life.player().RestoreZombie(Character::playerNo);
         life.player().RestoreZombie(biter.no);
         life.pass(4);
     }},
    {"a taste of zombie",
     [](Life& life) {
         life.player().makeZombie(Character::playerNo);
         life.pass(1);
         // A failed CHECK is recorded and the run goes on, so the player is turned back either
         // way.
         CHECK_MESSAGE(walk(life) > 1, "the zombie stays where it is");
         life.player().RestoreZombie(Character::playerNo);
         life.pass(4);
     }},
    {"the settings",
     [](Life& life) {
         life.main->onButtonClick(int(UiPanel::Game), 1);
         life.pass(0.5f);
         life.main->onButtonClick(int(UiPanel::SetupMenu), 18);
     }},
    {"the phone",
     [](Life& life) {
         life.main->onButtonClick(int(UiPanel::Game), 7);
         life.pass(0.5f);
         // The same button closes what it opened, so the doing is judged with the phone put away.
         life.main->onButtonClick(int(UiPanel::Game), 7);
     }},
    {"another place",
     [](Life& life) {
         life.main->onButtonClick(int(UiPanel::Game), 10);
         life.pass(0.5f);
         life.main->onButtonClick(int(UiPanel::Move), 24);
         const bool stays =
             life.player().isMobile && life.player().mobileNo == vehicle::boat;  // the boat can't leave the water
         // Keeps life.place in step with the move, so that it names the spot where the player now
         // is. In the boat the player isn't moved, and the old place stays valid.
         if (!stays) life.place = find("/WayPoint/SpawnP")->position();
     }},
    {"the autopilot",
     [](Life& life) {
         life.main->onButtonClick(int(UiPanel::SetupMenu), 12);
         life.pass(4);
         // The second click switches off what the first switched on, giving the player back after
         // 4.
         life.main->onButtonClick(int(UiPanel::SetupMenu), 12);
     }},
    {"the other's death", [](Life& life) { somebody(life).kill({0, 0, 1}, 3); }},
    {"a call for the other",
     [](Life& life) { send(somebody(life), st::Call, life.player().object().position() + vec3(6, 0, 0)); }},
    {"somebody's arms",
     [](Life& life) {
         Character& carrier = somebody(life);  // chosen now, since others come nearer during the ride
         carry(carrier, life.player());
         life.pass(2);
         // Must be the same person who picked the player up, which is why the reference is kept
         // and somebody() isn't asked again.
         letGo(carrier);
     }},
    {"smallness",
     [](Life& life) {
         life.main->setTitan(Character::playerNo, 0.3f);
         life.pass(2);
         // Back to 1 as a fixed size, not to whatever it was before, so the entry assumes a player
         // of ordinary size. Greatness does the same.
         life.main->setTitan(Character::playerNo, 1);
     }},
    {"greatness",
     [](Life& life) {
         life.main->setTitan(Character::playerNo, 4);
         life.pass(2);
         life.main->setTitan(Character::playerNo, 1);
     }},
    {"other clothes", [](Life& life) { life.main->onButtonClick(int(UiPanel::SetupMenu), 6); }},
    {"an urgent need", [](Life& life) { life.player().urine = 100; }},
    {"a kiss", [](Life& life) { life.main->start(kiss(&somebody(life), &life.player())), life.pass(7); }},
    {"the next day", [](Life& life) { life.main->onButtonClick(int(UiPanel::Move), 19); }},
    {"a saved game",
     [](Life& life) {
         life.main->onButtonClick(int(UiPanel::SetupMenu), 1);
         life.pass(0.5f);
         backToTitle(life);
         // Looked up by name and not taken from life.main, so the mode lands on the Main that
         // exists after the return to the title. It has to be set before life.begin(), which
         // starts the game.
         find("/Main")->get<Main>()->loadGameMode = 2;
         life.begin();
     }},
    {"the title",
     [](Life& life) {
         backToTitle(life);
         life.begin();
     }},
};
