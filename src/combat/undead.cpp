// How zombies choose and hunt their victims, and when danger is on.
#include "combat/undead.h"

#include <algorithm>

#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "character/reaching.h"
#include "character/walking.h"
#include "combat/bite.h"
#include "core/played_time.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/in_the_way.h"
#include "world/rides/rides.h"
#include "world/turntable.h"

void Character::ZombieModeCheck() {
    constexpr float near = 20, floors = 3;
    main->isZombie = main->isStalked = false;
    for (Character& other : everybody()) {
        if (&other == this || (!other.zomFlag && !other.killerFlag)) continue;
        const vec3 here = object().position(), there = other.object().position();
        if (std::abs(here.y - there.y) >= floors || flatDistance(here, there) >= near) continue;
        main->isZombie = true;
        main->isStalked = main->isStalked || (other.killerFlag && !killerFlag);
    }
}

namespace {
/// True if the hunter can reach the victim from beside the car in which they sit.
bool reachesIn(const Character& hunter, const Character& prey) {
    constexpr float arm = 0.85f, acrossSeats = 2, storey = 1.2f;
    const ObjectRef carrier = carrierOf(prey);
    const Ref<InTheWay> car = carrier ? carrier->get<InTheWay>() : nullptr;
    const vec3 here = hunter.object().position(), there = prey.object().position();
    return car && std::abs(here.y - there.y) < storey && flatDistance(here, there) < acrossSeats &&
           car->awayFrom(here) < arm && !isBehindWall(*carrier, here, there);
}
}  // namespace

bool isWithinReach(const Character& hunter, const Character& prey) {
    constexpr float reach = 0.5f, arm = 0.85f, overTheDesk = 1, runs = 2;
    if (isPetrified(hunter) || !hunter.isNoRagDoll) return false;
    if (reachesIn(hunter, prey)) return true;
    const float away = apart(hunter, prey);
    if (away < (hunter.isGoal && prey.isSitdown ? overTheDesk : reach)) return true;
    // A running victim has already passed the hunter's arm.
    if (hunter.zomFlag && prey.anim && prey.anim->value("speed") > runs) return false;
    // Zombies grab an arm, and an axe reaches as far; walls protect the victim.
    const vec3 there = prey.object().position();
    if ((!hunter.zomFlag && !hunter.killerFlag) || away >= arm) return false;
    return isOnTurntable(prey) ? !isWallBetween(hunter, prey)
                               : flatDistance(nav::walkStraight(hunter.object().position(), there), there) < reach / 2;
}

namespace {
constexpr float besideMaster = 2, besideBite = 2.1f;

bool mayBite(const Character& who, const Character& prey) { return canBeBitten(prey) && mayFollow(who, prey); }

/// The person that a zombie would attack, found by one look round.
Ref<Character> preyOf(Character& who) {
    constexpr float sight = 15;
    Ref<Character> one = person(who.GetNearestHuman());
    const bool isSafe = !one || one->type == sakura || one->type == naoko || isPetrified(*one) ||
                        one->no == who.zomMaster || !who.lookable(one->no, sight) || !mayFollow(who, *one);
    return isSafe ? nullptr : one;
}
Ref<Character> masterOf(const Character& who) {
    Ref<Character> master = person(who.zomMaster);
    return master && isAlive(*master) ? master : nullptr;
}

bool hasWay(const Character& who) { return who.isBus || !who.path.corners.empty(); }

void wander(Character& who, float pace) {
    who.speed = pace;
    runTo(who, who.getZombieNextPos(10));
}

void growl(Character& who) {
    who.showTalkText(words("がおー", "Uuuuunnnngg"));
    who.playSound(Main::se21);
}

/// Starts towards a victim, the master, or a random place.
void setOut(Character& who, const Ref<Character>& prey, float toMaster) {
    const Ref<Character> master = masterOf(who);
    if (prey) {
        growl(who);
        who.LookAtTarget(prey->no);
        who.speed = randomFloat(0.6f, 0.8f);
        runTo(who, *prey);
        if (hasWay(who)) return;
    } else if (master && apart(who, *master) >= besideMaster) {
        who.speed = toMaster;
        runTo(who, *master);
        if (hasWay(who)) return;
    }
    who.showTalkText("");
    if (!prey && master && apart(who, *master) < besideMaster) return;  // stands near the master and looks round
    wander(who, 0.5f);
}

/// Keeps zombies at a distance while another one bites, so that there is room for the falling victim.
Routine<> keepOff(Character& who) {
    constexpr float room = besideBite - 0.2f;
    for (Ref<Character> near; (near = Bite::beside(who, besideBite)); co_await nextFrame()) {
        who.isGoal = true;
        who.speed = 0;
        const vec3 here = who.object().position(), there = near->object().position();
        who.LookAtNow2({there.x, here.y, there.z});
        const float lacks = room - flatDistance(here, there);
        if (lacks <= 0.05f) continue;
        constexpr float aside = 45;  // and farther away
        who.makesRoom = placeToStand(who, here, -who.object().forward() * lacks, aside) - here;
    }
}

void rest(Character& who) {
    who.isGoal = true;
    who.speed = 0;
    who.personalSpace();
}

/// Dances as long as the master who asked for it.
Routine<> danceAlong(Character& who) {
    const auto dances = [](const Ref<Character>& master) { return master && master->isPoseDanceAnime; };
    while (who.isPoseDanceAnime && dances(masterOf(who))) co_await nextFrame();
    if (who.isPoseDanceAnime) takePose(who, Pose::stand);
}

/// Hunts a victim to the end of the path. Looks for another one after 12 seconds, or if there is no way to this one.
Routine<> hunt(Character& who, Ref<Character> prey) {
    constexpr float step = 0.2f, patience = 12;
    float left = patience;
    while (!who.isGoal) {
        co_await seconds(step);
        if (isPaused()) continue;
        if (Bite::beside(who, besideBite)) co_return co_await keepOff(who);
        if (prey && mayBite(who, *prey) && isWithinReach(who, *prey)) co_return co_await who.ZombieAttack(prey->no);
        const Ref<Character> master = prey ? nullptr : masterOf(who);
        if (master && apart(who, *master) < besideMaster) co_return;
        left -= step;
        if (left > 0 && !who.isGoal2 && !(prey && !mayBite(who, *prey))) continue;
        left = patience;
        const Ref<Character> next = preyOf(who);
        if (next && next != prey) {
            who.LookAtTarget(next->no);
            who.speed = 0;
            co_await seconds(2);
        }
        prey = next != prey ? next : nullptr;
        setOut(who, prey, 1);
    }
}
}  // namespace

Routine<> Character::stateZombie() {
    livePos = -1;
    for (;;) {
        rest(*this);
        showTalkText("");
        for (float left = 4; left > 0; left -= frameTime) {
            co_await keepOff(*this);
            co_await nextFrame();
        }
        co_await danceAlong(*this);
        const Ref<Character> prey = preyOf(*this);
        setOut(*this, prey, 2.5f);
        co_await hunt(*this, prey);
    }
}

/// The fast kind of zombie: looks round all the time.
Routine<> Character::stateZombie2() {
    constexpr float pace = 0.8f, glance = 0.4f;
    livePos = -1;
    Ref<Character> prey;
    wander(*this, pace * 1.1f);
    auto chase = [&] {
        speed = pace * 2.8f;
        runTo(*this, *prey);
    };
    for (float time = 0;; time += frameTime) {
        co_await nextPlayedFrame();
        if (prey && !mayBite(*this, *prey)) prey = nullptr;
        co_await keepOff(*this);
        if (time >= glance) {
            time = 0;
            if (prey && isWithinReach(*this, *prey)) {
                co_await ZombieAttack(prey->no);
                prey = nullptr;
                isGoal = true;
            }
            if (const Ref<Character> next = preyOf(*this); next && next != prey) {
                speed = 0;
                LookAtTarget(next->no);
                co_await scaledWait(0.5f, 2);
                if (!next) continue;
                prey = next;
                playSound(Main::se21);
                chase();
            }
        }
        if (!hasArrived(*this)) continue;
        if (prey) {
            chase();
            continue;
        }
        rest(*this);
        co_await scaledWait(1, 4);
        co_await danceAlong(*this);
        const Ref<Character> master = masterOf(*this);
        if (master && apart(*this, *master) < besideMaster) continue;
        speed = pace * 2.5f;
        if (master) runTo(*this, *master);
        if (!master || !hasWay(*this)) wander(*this, pace * 1.5f);
    }
}

void Character::lostTarget() { isGoal = true; }
