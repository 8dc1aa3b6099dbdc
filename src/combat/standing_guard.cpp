// Armed people fight zombies and masked killers. The cafe's clerk only fights zombies who can be cured.
#include "character/everybody.h"
#include "character/walking.h"
#include "combat/bodies.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "town/errands.h"
#include "ui/texts.h"

namespace {
constexpr float tooNear = 5, inRange = 9, inSight = 16;

bool threatens(const Character& who, const Character& other) {
    if (&who == &other) return false;
    if (who.type == naoko) return other.zomFlag && !isBornZombie(other.type);
    return other.zomFlag || other.killerFlag;
}

Ref<Character> nearestThreat(const Character& who) {
    Ref<Character> found;
    float best = inSight;
    for (Character& other : everybody())
        if (const float away = glm::distance(other.object().position(), who.object().position());
            away < best && threatens(who, other)) {
            best = away;
            found = other;
        }
    return found;
}

void fireAt(Character& who, const Character& threat) {
    const bool officer = who.type == sakura;
    if (who.timer4 > 0 || who.zomFlag || (!officer && !who.isAimWeapon())) return;
    if (!officer && who.reload <= 0) {
        if (who.lover == Character::playerNo) return;
        who.showTalkText(words("弾が無い!", "NO BULLET!\nI can't reload"));
        return who.sadSakura();
    }
    who.timer4 = officer && who.cosNo ? randomFloat(1, 2) : randomFloat(2, 5);
    who.LookAtNow(threat.no);
    who.angrySakura();
    who.NPCfire(threat.no);
}

Routine<> cure(Character& who, Character& threat) {
    constexpr float sight = 12;
    if (who.timer4 > 0 || who.zomFlag) co_return;
    who.LookAtNow(threat.no);
    if (!who.lookable(threat.no, sight)) co_return;
    who.timer4 = randomFloat(3, 6);
    who.isGoal = true;
    co_await cheerBack(who, threat);
}
}  // namespace

Routine<> Character::stateAttack() {
    standUp();
    int last = -1;
    co_await seconds(0.3);
    for (;;) {
        while (isPetrified(*this)) co_await nextFrame();
        Ref<Character> threat = nearestThreat(*this);
        if (!threat) break;
        targetNo = threat->no;
        const float away = glm::distance(threat->object().position(), object().position());
        if (away < tooNear && !(type == naoko && targetNo == playerNo)) {
            speed = 3.5f;
            last = -1;
            runTo(*this, getEscapePos(6));
            for (int i = 0; i < 40 && !hasArrived(*this); i++) co_await seconds(0.1);
        } else if (away < inRange) {
            if (type == naoko)
                co_await cure(*this, *threat);
            else
                fireAt(*this, *threat);
        } else if (last != targetNo) {
            last = targetNo;
            goal = nullptr;
            goalNo = targetNo;
            speed = 2;
            calcPath();
            isGoal = isGoal2 = false;
        }
        co_await seconds(0.3);
    }
    targetNo = -1;
    goOnWith(st::freetime);
}
