// The shorter frame of people who are away, dead, asleep or held.
#include "character/character.h"
#include "character/claims.h"
#include "character/reaching.h"
#include "character/steps.h"
#include "character/walking.h"
#include "character/water.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/effects.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "ui/texts.h"
#include "world/rides/rides.h"

namespace {
void vanish(Character& who);
void lookAroundFromArms(Character& who);
void land(Character& who);
}  // namespace

void Character::leaveScene() {
    if (isGone) return;
    isGone = true;
    stepOff(*this);
    setupNPC2();
    if (!isNoRagDoll) restoreRagDoll(true);
    giveBackClaims();
    for (ObjectRef* thing : {&holdItem, &holdItem2, &kasa}) {
        if (*thing != myBag) ::destroy(*thing);
        *thing = nullptr;
    }
    if (myBag && !holderOf(myBag)) myBag->setOn(false);  // a thief keeps the bag
    isItemHave = isItemHave2 = -1;
    showBody(false);
    if (Baloon) Baloon->setOn(false);
    if (anim) anim->setEnabled(false);
    if (Ref<Collider> room = object().get<Collider>()) room->setEnabled(false);
}

void comeBack(Character& who) {
    who.isGone = false;  // the bag stays hidden until somebody takes it
    if (Ref<Collider> room = who.object().get<Collider>()) room->setEnabled(true);
    who.showBody(true);
    if (who.Baloon) who.Baloon->setOn(true);
    if (who.anim) who.anim->setEnabled(true);
    who.useLOD = 0;
    who.wearGear();
}

void lieDead(Character& who) {
    if (who.fukidasi && who.timerFast2 <= 0) who.showTalkText("");
    if (Ref<Character> keeper = person(who.targetedTeacher); keeper && keeper->isDead) who.targetedTeacher = -1;
    if (isBornZombie(who.type)) {
        who.ztimer -= stepTime();
        if (who.ztimer < 0) return vanish(who);
    }
    if (who.timerFast2 > 0) return;
    who.timerFast2 = 1;
    who.giveBackClaims();
    if (who.anim) who.anim->setEnabled(false);
    ::destroy(who.kasa);
    who.kasa = nullptr;
    if (who.cameraTransform) who.distCamera = glm::distance(who.cameraTransform->position(), who.object().position());
    who.LOD();
    who.BaloonUpdate();
}

namespace {
void vanish(Character& who) {
    setFree(who);
    who.stopAll();
    who.giveBackClaims();
    size_t slot = size_t(who.no);
    if (slot < Main::ch.size()) Main::ch[slot] = nullptr;
    if (slot < Main::chcc.size()) Main::chcc[slot] = nullptr;
    who.object().destroy();
}
}  // namespace

void lieStill(Character& who) {
    bool refresh = who.timerFast2 <= 0;
    if (refresh) {
        who.timerFast2 = float(who.no) / 500 + 0.9f;
        who.LOD();
        who.BaloonUpdate();
        who.updateKasa();
        showLove(who);
    }
    if (who.isDakkoed >= 0 && who.object().parent()) who.setDakkoMotion(who.no);
    Ref<Character> player = person(Character::playerNo);
    if (refresh && player && player->isDakko == who.no) lookAroundFromArms(who);
    if (who.type != zombie && who.timerFast <= 0 && who.distCamera < 10) {
        who.timerFast = 0.6f;
        who.informationUpdate();
    }
    who.ax = who.ay = 0;
    setPace(who, 0);
    if (who.sleep) who.showTalkText("ZZzzz");
    if (!who.magicFlag && !who.isNoRagDoll && !(player && draggedBy(*player) == who.no)) land(who);
}

namespace {
/// A carried person looks at people who come near.
void lookAroundFromArms(Character& who) {
    float best = Character::farAway;
    int seen = -1;
    for (int i = 0; i < int(Main::chcc.size()); i++) {
        float distance = who.getDistance(i);
        if (i == who.no || i == Character::playerNo || distance >= best || !person(i)) continue;
        if (isBehind(who.getDot(i), distance)) continue;
        if (distance < 1.5f)
            who.targetNo = i;
        else if (who.lookable(i, Character::farAway))
            seen = i;
        else
            continue;
        best = distance;
    }
    if (seen < 0 || seen == who.lookTarget) return;
    who.lookTarget = seen;
    who.lookWeight = 0;
    who.lookCount = 0;
}

/// True after floating for long enough to come round.
bool floats(const Character& who) {
    const Ref<Ragdoll> limbs = who.modelObject ? who.modelObject->get<Ragdoll>() : nullptr;
    constexpr float daze = 2, near = 0.4f;
    return limbs && limbs->since() > daze && std::abs(who.object().position().y - limbs->water) < near;
}

bool liesStill(const Character& who) {
    const Ref<Ragdoll> limbs = who.modelObject ? who.modelObject->get<Ragdoll>() : nullptr;
    return limbs && limbs->atRest();
}

/// People who were thrown or fell get up when they have landed, or swim in deep water. On a bench or a rail their hips
/// may lie high above the ground.
void land(Character& who) {
    Ref<Body> hips = who.playerHipmaster ? who.playerHipmaster->get<Body>() : nullptr;
    float falls = hips ? hips->velocity().y : 0;
    vec3 at = who.object().position();
    constexpr float still = 0.05f, hipsAboveGround = 0.3f;
    const bool swims = floats(who);
    const bool touchesDown =
        std::abs(falls) <= still && castRay(at + vec3(0, 0.5f, 0), {0, -1, 0}, 0.5f + hipsAboveGround);
    if (!swims && !touchesDown && !liesStill(who)) return;
    const float deep = std::exchange(who.dropPositionY, at.y) - at.y, fall = swims ? 0 : deep;
    if (fall >= 2 && who.main->caniOS()) {
        if (!who.isDead) who.diedOf = DeathBy::fall;
        who.getDamage2(who.no, "Spine", at, {0, 1, 0}, 13, 4 * std::floor(fall));
    }
    if (who.isDead || who.sleep) return;
    who.restoreRagDoll(true);
    if (swims) who.object().setPosition(footing(who, at));
    thinkAtOnce(who);
    Holding::release(who, &Character::freeze);
    if (who.anim && !swims) who.anim->trigger("damage");
    who.state = st::freetime;
    who.newGoal();
}
}  // namespace
