// Staff, students with an armband and officers chase culprits. They lead them to the cell (captivity.cpp). For a player
// who did worse than trespassing the game is over.
#include "combat/pursuit.h"

#include <limits>

#include "character/everybody.h"
#include "character/privacy.h"
#include "character/reaching.h"
#include "character/walking.h"
#include "combat/afflictions.h"
#include "combat/blows.h"
#include "combat/bodies.h"
#include "combat/captivity.h"
#include "combat/deeds.h"
#include "combat/dying.h"
#include "combat/harm.h"
#include "combat/police.h"
#include "combat/tending.h"
#include "core/played_time.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/requests.h"
#include "social/rumours.h"
#include "ui/texts.h"

namespace {
std::string about(const std::string& text, const Character& who, const Character& other) {
    return filled(text, {{"who", Character::getName(who.no)},
                         {"other", Character::getName(other.no)},
                         {"reason", reasonText(who.captureReason)}});
}
bool hunts(const Character& who, const Character& culprit) {
    return who.state == st::gotoCapture && who.murderNo == culprit.no && isAlive(who);
}
}  // namespace

void tellGossip(const std::string& text, const Character& who, const Character& other) {
    tellGossip(about(text, who, other));
}

void showHunt(Character& player) {
    const Ref<Character> last = person(player.hunter);
    const bool isOver = Main::isGameOver || isArrested(player) || player.isDead;
    constexpr long often = 6;  // frames between two checks of all people
    const bool isSo = !last || (!isOver && hunts(*last, player));
    if (isSo && frameNumber() % often != 0) return;
    constexpr float clearly = 3;  // metres by which somebody else must be nearer to replace the shown hunter
    float least = std::numeric_limits<float>::max();
    player.hunter = -1;
    for (const Character& one : everybody()) {
        if (isOver || !hunts(one, player)) continue;
        const float away = apart(one, player) - (last == &one ? clearly : 0);
        if (away < least) least = away, player.hunter = one.no;
    }
    const Ref<Character> now = person(player.hunter);
    if (now == last) return;
    if (const ObjectRef line = find("/Canvas/Game/Hunt"))
        line->get<Text>()->setText(
            now ? about(words("{who}があなたを追ってくる({reason})", "{who} is after you ({reason})"), *now, player)
                : std::string());
    if (!now && !isOver) player.showMessage(words("もう誰もあなたを追っていません", "Nobody is after you any more"));
}

Routine<bool> lieInWait(Character& who, Ref<Character> other) {
    constexpr double patience = 300;
    constexpr float often = 0.3f, near = 20;
    const double givesUp = timeNow() + patience;
    while (other && isAlive(*other) && !mayFollow(who, *other)) {
        if (timeNow() > givesUp) co_return false;
        who.isGoal = true;
        setPace(who, 0);
        if (!isOutside(who, *other) || apart(who, *other) > near) co_await who.walkNear(placeOutside(who, *other));
        co_await seconds(often);
    }
    const bool comesOut = other && isAlive(*other);
    co_return comesOut;
}

namespace {
/// True for people who fight a culprit instead of arresting them.
bool brawls(const Character& who) { return isRowdy(who.type, who.sex) && !keepsOrder(who.clubNo); }

/// True while the hunter can't act: frozen, or a menu is open, so that nobody is caught in one.
bool mustWait(const Character& who) { return isPetrified(who) || isPaused(); }

/// The culprit this person is chasing, if they can still be caught.
Ref<Character> culpritOf(const Character& who) {
    Ref<Character> culprit = person(who.murderNo);
    return who.state == st::gotoCapture && culprit && isAlive(*culprit) && !culprit->isJailed ? culprit : nullptr;
}

/// Fights the culprit. Students hit once; delinquents go on until one of the two has had enough.
Routine<> fight(Character& who) {
    constexpr float patience = 25, room = 0.75f;  // seconds, and metres between two people for a kick
    for (float time = 0; time < patience; time += frameTime) {
        Ref<Character> culprit = culpritOf(who);
        if (!culprit) co_return;
        while (mustWait(who)) co_await nextFrame();
        if (!culprit || isArrested(*culprit)) co_return;
        if (!mayFollow(who, *culprit)) {
            const bool comesOut = co_await lieInWait(who, culprit);
            if (!comesOut) co_return;
            runTo(who, *culprit);
        }
        const float away = apart(who, *culprit);
        if (hasArrived(who) && away > 1) {
            who.goalBias = vec3(0);  // the place beside the culprit may be behind a stair's railing
            runTo(who, *culprit);
        }
        if (away < room) who.isGoal = true;
        if (away <= 1 && who.timer4 <= 0) {
            {
                Holding still(who, &Character::wait);
                setPace(who, 0);
                who.LookAtNow(culprit->no);
                if (who.isSwingWeapon())
                    swingAt(who, chance(0.35f) ? "Swing" : "Swing3");
                else
                    kickAt(who);
                co_await seconds(2);
            }
            who.timer4 = 0.1f;
            if (who.type == student) co_return;
            time += 2;
        }
        who.speed = away > 10 ? 4 : away > 5 ? 3 : 2;
        co_await nextFrame();
    }
}

void clawAt(Character& who, Character& culprit) {
    if (apart(who, culprit) > 1) return;
    culprit.getDamage2(who.no, "Spine", chestOf(culprit), who.object().forward(), 10, 15);
}

/// Runs after the culprit. True when they are within reach.
Routine<bool> chaseCulprit(Character& who) {
    constexpr float arm = 0.9f, intoCar = 1.7f, halts = 0.5f, patience = 90;
    const bool officer = who.type == sakura;
    for (float time = 0; Ref<Character> culprit = culpritOf(who); time += frameTime) {
        while (mustWait(who)) co_await nextFrame();
        if (!culprit) co_return false;
        if (!mayFollow(who, *culprit)) {
            const bool comesOut = co_await lieInWait(who, culprit);
            if (!comesOut) co_return false;
            runTo(who, *culprit);
        }
        const float away = apart(who, *culprit);
        // The door of a waiting car is no obstacle.
        const bool waitsInCar = culprit->isMobile && culprit->speed < halts;
        if (waitsInCar ? away < intoCar : away < arm && !isWallBetween(who, *culprit)) co_return true;
        if (time > patience) co_return false;  // got away
        if (officer && who.timer4 <= 0 && !isArrested(*culprit) && who.lookable(culprit->no, 20)) {
            who.timer4 = who.cosNo ? randomFloat(1, 1.5f) : randomFloat(3, 6);
            shootAtCulprit(who);
        } else if (Ref<Character> body = officer ? fallenComrade(who) : nullptr) {
            co_await helpComrade(who, *body);
            if (!culpritOf(who)) co_return false;
            runTo(who, *culprit);
        }
        if (hasArrived(who)) {
            const bool blocked = who.isGoal2;
            // Metres; pursuers who are this near come all the way instead of stopping beside.
            constexpr float beside = 2.5f;
            if (away < beside) who.goalBias = vec3(0);
            if (blocked) co_await who.scaledWait(1, 3);
            if (culprit) runTo(who, *culprit);
        }
        if (officer)
            who.speed = away > 20 ? 4 : 1.5f;
        else
            who.speed = away > 20 ? 5 : away > 10 ? 4 : away > 5 ? 3 : 2;
        co_await nextFrame();
    }
    co_return false;
}

void arrestPlayer(Character& who, Character& player) {
    who.angrySakura();
    if (Main::isGameOver) {
        who.showTalkText(words("私も捕まえた", "I got you too!"));
        who.emotion += 10;
        return;
    }
    who.showTalkText(words("捕まえたあ", "I got you!"));
    who.emotion += 50;
    player.captureReason = who.captureReason;
    player.endedBy = who.no;
    if (player.titan > 1) who.main->setTitan(player.no, 1);
    player.sadSakura();
    endGame(player);
}

/// Takes the culprit away, after getting them up from a chair or bed, or off a vehicle.
void takeAway(Character& who, Character& culprit) {
    const int reason = who.captureReason;
    if (culprit.titan > 1) who.main->setTitan(culprit.no, 1);
    if (!isPlayer(culprit)) tellGossip(words("{who}が{other}を逮捕した", "{who} arrested {other}"), who, culprit);
    who.forgetDeed();  // the captor has another task now
    forgetCulprit(culprit.no);
    endSleep(culprit);
    who.dakkoType = 0;
    carry(who, culprit);
    culprit.captureReason = reason;
    culprit.state = st::escape;  // bells don't end this state
    culprit.nowMurder = culprit.nowSwing = false;
    culprit.showTalkText("");
    culprit.sadSakura();
    if (!isPlayer(culprit)) return;
    culprit.showMessage("");
    culprit.restControls();
}

/// Steps back from the caught player and waits there.
Routine<> standBy(Character& who, int culprit) {
    constexpr float room = 1, pace = 1.2f;
    who.isGoal = true;
    who.LookAtTarget(culprit);
    while (Ref<Character> player = Main::isGameOver ? person(culprit) : nullptr) {
        const vec3 here = who.object().position(), there = player->object().position();
        const bool isNear = flatDistance(here, there) < room;
        who.LookAtNow(culprit);
        if (isNear) {
            const vec3 back = here - who.object().forward() * (pace * frameTime);
            who.object().setPosition(nav::walkStraight(here, back));
        }
        setPace(who, isNear ? pace : 0);
        co_await nextFrame();
    }
}
}  // namespace

Routine<> Character::stateGotoCapture() {
    livePos = -1;
    stackPoint = 0;
    timer4 = 4;
    standUp();
    Ref<Character> culprit = murderNo == no ? nullptr : culpritOf(*this);
    if (!culprit) {
        forgetDeed();
        co_return goOnWith(st::freetime);
    }
    LookAtTarget(murderNo);
    if (!isPlayer(*culprit))
        tellGossip(words("{who}が{other}の追跡を始めた", "{who} started tracking {other}"), *this, *culprit);
    const bool officer = type == sakura;
    if (officer && main->captainSakura == no && main->env1.polMax > 1) co_await takeHelicopter(*this);
    showTalkText(officer ? words("止まりなさい", "Stop!")
                         : filled(words("待てこらー\n{name}", "Stop right there.\n{name}"),
                                  {{"name", Character::getLname(culprit->no)}}));
    angrySakura();
    const bool fights = brawls(*this);
    if (!fights) {
        isGoal = true;
        setPace(*this, 0);
        LookAtNow(murderNo);
        for (float headStart = 3 / Main::speed4; headStart > 0; headStart -= frameTime) co_await nextPlayedFrame();
        AngryFace();
    }
    if (culprit) runTo(*this, *culprit);
    if (fights) {
        co_await fight(*this);
    } else {
        while (co_await chaseCulprit(*this)) {
            culprit = culpritOf(*this);
            if (!culprit) break;
            if (keepsPost && !isArrested(*culprit)) {  // the first two officers never arrest anybody
                if (timer4 <= 0) {
                    timer4 = randomFloat(2, 3);
                    if (anim) anim->trigger("Claw");
                    co_await seconds(0.4);
                    if (culprit) clawAt(*this, *culprit);
                }
                co_await scaledWait(1, 1.5f);
                continue;
            }
            if (bearerOf(*culprit)) break;  // somebody else has caught the culprit
            const bool gameGoesOn = !isSteered(*culprit) || captureReason == reason::offLimits;
            NormalFace();
            if (!gameGoesOn) {
                arrestPlayer(*this, *culprit);
                co_await standBy(*this, culprit->no);
                break;
            }
            takeAway(*this, *culprit);
            co_return goOnWith(st::gotoPrison);
        }
    }
    NormalFace();
    showTalkText("");
    forgetDeed();
    goOnWith(st::freetime);
}
