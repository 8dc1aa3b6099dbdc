// Masked killers. A killer strolls, stops, looks round and comes closer. It claws its victims or carries them to its
// lair, where the mask is.
#include "character/bystanders.h"
#include "character/claims.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "character/walking.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "combat/harm.h"
#include "combat/pursuit.h"
#include "combat/undead.h"
#include "core/played_time.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "npc/requests.h"
#include "ui/texts.h"
#include "world/doors.h"
#include "world/landmarks.h"

namespace {
bool isPrey(const Character& who, const Character& other) {
    return &who != &other && isAlive(other) && !other.mayuFlag && !other.killerFlag && other.no != who.lover &&
           other.type != naoko;
}
/// True for armed people and the player: killers approach them more slowly and hit them less often.
bool isWary(const Character& who) { return isPlayer(who) || who.type == sakura; }

bool isInLair(const Character& who, vec3 place) {
    constexpr float hut = 5.5f;
    const ObjectRef lair = landmark(who.main2, mark::killersLair);
    return lair && glm::distance(lair->position(), place) < hut;
}

/// Chooses a place to stroll to: not the lair, where captives sit on the floor, and no baths or restrooms.
void stroll(Character& who, float distance) {
    constexpr float doorway = 1;
    vec3 place = who.getZombieNextPos(distance);
    for (int tries = 10; tries > 0 && (isInLair(who, place) || privacyAt(place, doorway) == Privacy::bathroom); tries--)
        place = who.getZombieNextPos(distance);
    who.speed = randomFloat(1, 2);
    runTo(who, place);
}
/// The killer's target: somebody who touched the mask or aimed at it.
Ref<Character> soughtBy(Character& who) {
    Ref<Character> one = person(who.targetNo);
    if (one && !isPrey(who, *one)) who.targetNo = -1;
    return person(who.targetNo);
}
void seek(Character& who, float distance) {
    const Ref<Character> sought = soughtBy(who);
    if (!sought) return stroll(who, distance);
    who.speed = randomFloat(4, 5);  // comes quickly, so that nobody waits long
    runTo(who, *sought);
}
/// The next victim. On the way to the person it is after, the killer ignores everybody else.
Ref<Character> seenBy(Character& who) {
    constexpr float sight = 15;
    const Ref<Character> sought = soughtBy(who);
    if (!sought) return person(who.GetNearest());
    return who.lookable(sought->no, sight) ? sought : nullptr;
}
void comeFor(Character& who, const Character& prey) {
    who.speed = isWary(prey) ? randomFloat(2, 4) : randomFloat(3, 5);
    runTo(who, prey);
}
/// True if the killer is within the axe's reach, which leaves room for two bodies.
bool isNearEnough(const Character& who, const Character& prey) {
    constexpr float room = 0.7f;
    return apart(who, prey) < room;
}

/// Stands still and looks at the victim.
Routine<> stare(Character& who, Ref<Character> at) {
    if (isPlayer(*at)) at->playSound(Main::se46, 0.6f);
    constexpr float turns = 140;  // degrees a second
    who.speed = 0;
    setPace(who, 0);
    who.LookAtTarget(at->no);
    const float length = randomFloat(0.5f, 2) / Main::speed4;
    for (float time = 0; at && time < length; time += frameTime) {
        const quat now = who.object().rotation();
        const vec3 way = at->object().position() - who.object().position();
        who.object().setRotation(rotateTowards(now, lookYaw(way, now), turns * frameTime));
        co_await nextFrame();
    }
}

Routine<> rejoice(Character& who) {
    who.showTalkText(words("うりゃ！", "Sweet!"));
    const Holding still(who, &Character::wait);
    setPace(who, 0);
    Main::dance(who.no);
    co_await seconds(5);
    who.emotion = 0;
    who.showTalkText("");
}

// --- captives

bool canCarryOff(const Character& who, const Character& prey) {
    return who.isDakko < 0 && !prey.zomFlag && prey.anim && prey.titan <= who.titan && !isPetrified(prey) &&
           isInPublic(prey);
}

/// True if the killer takes this victim along instead of killing them. That is so for the person it is after, and
/// sometimes for others.
bool isToBeCarriedOff(const Character& who, const Character& prey) {
    constexpr float oneBlow = 60;
    return canCarryOff(who, prey) && (chance(0.25f) || (who.targetNo == prey.no && prey.hp <= oneBlow));
}

void carryOff(Character& who, Character& prey) {
    prey.ItemDrop();
    prey.ItemDrop2();
    prey.playerStatusUpdate();  // shows no bullets any more
    carry(who, prey);
    if (isPlayer(prey)) who.emotion = 0;  // goes straight to the lair, since a carried player can do nothing
    prey.showTalkText("");
    prey.mayuFlag = true;
}

/// Keeps a captive in the lair. After 20 seconds they put on the mask and become killers, unless somebody frees them or
/// the killer dies. The killer needn't stay.
Routine<> awaitMask(Character& who, Ref<Character> killer) {
    struct Captive {
        Character& who;
        explicit Captive(Character& who) : who(who) { who.mayuFlag = who.freeze = true; }
        ~Captive() { who.mayuFlag = who.freeze = false; }
    };
    constexpr float patience = 20;
    const auto isWatched = [&] { return who.freeze && killer && !killer->isDead; };
    bool isLost;
    {
        constexpr float beside = 2.5f;
        const Captive captive(who);
        float time = 0;
        for (; time < patience && isWatched() && apart(who, *killer) < beside; time += frameTime)
            co_await nextPlayedFrame();
        takePose(who, Pose::ground);  // on the floor, with stretched legs
        for (; time < patience && isWatched(); time += frameTime) co_await nextPlayedFrame();
        isLost = isWatched();
    }
    takePose(who, Pose::stand);
    if (isLost) {
        who.ItemDrop();
        who.ItemDrop2();
        who.killerFlag = true;
        who.hp = who.hpMax;
        who.wearGear();
        who.UpdateStatusName();
    }
    send(who, st::freetime);
}

/// A captive's place at the wall of the lair, with a direction that is free.
struct CaptivesPlace {
    vec3 at, ahead;
};
constexpr CaptivesPlace captivesPlaces[] = {{{-3.35f, 0, -0.3f}, {1, 0, 0}},
                                            {{-3.35f, 0, -1.4f}, {1, 0, 0}},
                                            {{3.35f, 0, -1.2f}, {-1, 0, 0}},
                                            {{-3.35f, 0, -2.5f}, {1, 0, 0}},
                                            {{3.35f, 0, -2.3f}, {-1, 0, 0}}};

const CaptivesPlace& placeFor(const Character& captive, const Object& lair) {
    constexpr float elbows = 0.8f;
    for (const CaptivesPlace& place : captivesPlaces)
        if (!isAnybodyAt(lair.toWorld(place.at), elbows, captive)) return place;
    return captivesPlaces[0];
}

void putDown(Character& who, const Object& lair) {
    Ref<Character> captive = person(who.isDakko);
    letGo(who);
    if (!captive || captive->isDead) return;
    if (isPlayer(*captive)) {  // becomes a masked killer as long as the mask is worn
        captive->ItemDrop2();
        captive->killerFlag = true;
        captive->wearGear();
        return captive->showMessage(words("仮面の下では、あなたが殺人鬼。\n(A)、(R)で外せる",
                                          "Behind this mask you are the killer.\n(A), then (R) takes it off"));
    }
    who.sadSakura();
    captive->stopAll();
    const CaptivesPlace& place = placeFor(*captive, lair);
    captive->object().setPose(lair.toWorld(place.at), lookYaw(lair.rotation() * place.ahead, quat(1, 0, 0, 0)));
    captive->start(awaitMask(*captive, who));
}

/// The door of the killer's own hut, which somebody may have shut.
Ref<HutDoor> ownDoor(const Character& who) {
    constexpr float hut = 6;
    const ObjectRef lair = landmark(who.main2, mark::killersLair);
    return lair ? HutDoor::shutNear(lair->position(), hut) : nullptr;
}

/// Runs through the hut's door, and opens it if needed. Being outside is enough, since a car may block the exact place.
Routine<> runThroughOwnDoor(Character& who, vec3 to) {
    for (;;) {
        if (Ref<HutDoor> door = ownDoor(who)) {
            runTo(who, door->object().position());
            while (!hasArrived(who)) co_await nextFrame();
            if (door && door->isShut()) door->turn();
            co_await seconds(0.5);  // until the navigation mesh leads through
        }
        who.speed = randomFloat(4, 5);
        runTo(who, to);
        while (!hasArrived(who)) co_await nextFrame();
        if (who.isGoal || !(isInLair(who, to) || isInLair(who, who.object().position()))) break;
        co_await seconds(1);
    }
}

/// Leaves the lair before anything else, so that nobody stands in front of the captives' faces.
Routine<> leaveLair(Character& who) {
    constexpr vec3 beforeTheDoor(0, 0, 13);
    const ObjectRef lair = landmark(who.main2, mark::killersLair);
    if (lair && isInLair(who, who.object().position())) co_await runThroughOwnDoor(who, lair->toWorld(beforeTheDoor));
}

Routine<> retreat(Character& who) {
    const ObjectRef lair = landmark(who.main2, mark::killersLair);
    if (!lair) co_return;
    const Ref<Character> captive = person(who.isDakko);
    vec3 there = lair->position();
    if (captive && !isPlayer(*captive)) {
        const CaptivesPlace& place = placeFor(*captive, *lair);
        there = lair->toWorld(place.at + place.ahead);
    }
    co_await runThroughOwnDoor(who, there);
    if (isInLair(who, who.object().position())) who.hp = who.hpMax;
    who.showTalkText("");
    putDown(who, *lair);
    co_await leaveLair(who);
}

Routine<> strike(Character& who, Ref<Character> prey) {
    constexpr float swing = 0.4f;
    who.LookAtNow(prey->no);
    if (who.anim) who.anim->trigger("Claw");
    for (float time = 0; prey && time < swing; time += frameTime) {
        if (isNearEnough(who, *prey))
            who.isGoal = true;
        else if (hasArrived(who))
            comeFor(who, *prey);
        co_await nextPlayedFrame();
    }
    if (!prey || !isPrey(who, *prey) || !isWithinReach(who, *prey)) co_return;
    if (isToBeCarriedOff(who, *prey)) {
        who.targetNo = -1;
        carryOff(who, *prey);
    } else {
        who.emotion += 20;
        takeHarm(*prey, harm::claw,
                 {.by = who.no, .at = chestOf(*prey), .along = who.object().forward(), .push = 10, .damage = 30});
    }
    co_await who.scaledWait(0.5f, 1);
}
}  // namespace

void takeOffMask(Character& who) {
    if (!who.killerFlag || who.type == killer || isPlayer(who)) return;
    who.killerFlag = false;
    if (who.isDakko >= 0) letGo(who);
    if (isCalled(who.holdItem, {"Axe"})) who.itemDelete();
    if (isCalled(who.holdItem2, {"JasonMask"})) {
        destroy(who.holdItem2);
        emptyBack(who);
    }
    who.targetNo = -1;
    who.UpdateStatusName();
    if (!who.isDead) send(who, st::freetime);
}

void tread(Character& killer) {
    constexpr float longest = 1.95f, runsFrom = 3.2f;  // walks at speeds at which others would run
    const float pace = killer.anim ? killer.anim->value("speed") : 0;
    if (pace > longest && pace < runsFrom) setPace(killer, longest);
}

Routine<> Character::stateJason() {
    constexpr float happy = 80, calm = 10, glance = 0.5f, lost = 60;
    double looks = timeNow() + 0.4;  // next look round
    Ref<Character> prey;
    co_await leaveLair(*this);
    bool hadPlayer = false;  // a player who has returned to life or left the lair is ignored until they hit or aim
    seek(*this, 6);
    for (;;) {
        co_await nextPlayedFrame();  // nobody is caught while a menu is open
        if (emotion >= happy) co_await rejoice(*this);
        const bool isHurt = hp < 0.2f * hpMax;
        if (isHurt) showTalkText(words("やばい", "Oops!"));
        if (isHurt || (isDakko >= 0 && emotion <= calm)) {
            co_await retreat(*this);
            prey = nullptr;
        }
        if (prey && !isPrey(*this, *prey)) prey = nullptr;
        const Ref<Character> after = prey ? prey : soughtBy(*this);
        if (after && !mayFollow(*this, *after) && isDakko < 0) {
            const bool cameForIt = targetNo == after->no, comesOut = co_await lieInWait(*this, after);
            targetNo = comesOut && (cameForIt || apart(*this, *after) < lost) ? after->no : -1;
            prey = nullptr;
            seek(*this, 10);
            continue;
        }
        if (prey && apart(*this, *prey) > lost) targetNo = -1;  // the victim got away, and is now like anybody else
        if (timeNow() >= looks) {
            looks = timeNow() + glance;
            if (prey && isWithinReach(*this, *prey)) {
                const double pause = isWary(*prey) ? 2.5 : 1;
                co_await strike(*this, prey);
                hadPlayer = hadPlayer || isDakko == playerNo || (prey && isPlayer(*prey) && prey->isDead);
                looks = timeNow() + pause;
            }
            const Ref<Character> next = seenBy(*this);
            if (next && next != prey && !(hadPlayer && isPlayer(*next)) && isPrey(*this, *next) &&
                mayFollow(*this, *next)) {
                co_await stare(*this, next);
                if ((prey = next)) comeFor(*this, *prey);
            }
        }
        if (prey && isNearEnough(*this, *prey)) {
            isGoal = true;
            continue;
        }
        if (!hasArrived(*this)) continue;
        if (Ref<HutDoor> door = isGoal2 ? ownDoor(*this) : nullptr) {
            constexpr float arm = 2, aroundTheHut = 14;
            const float away = glm::distance(door->object().position(), object().position());
            if (away < arm) door->turn();
            if (away >= arm && away < aroundTheHut) {
                runTo(*this, door->object().position());
                continue;
            }
        }
        if (prey) {
            comeFor(*this, *prey);
            continue;
        }
        if (isDakko >= 0) {  // carries somebody, and nobody else is near
            co_await retreat(*this);
            continue;
        }
        if (isGoal && soughtBy(*this)) {
            co_await seconds(0.5);
            seek(*this, 10);
            continue;
        }
        isGoal = true;
        speed = 0;
        personalSpace();
        co_await scaledWait(1, 4);
        seek(*this, 10);
    }
}
