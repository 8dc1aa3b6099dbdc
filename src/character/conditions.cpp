// People who are gone, dead, asleep or held still: what is left of their frame.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"

void Character::leaveScene() {
    if (isGone) return;
    isGone = true;
    setupNPC2();
    if (!isNoRagDoll) restoreRagDoll(no, true, true);
    giveBackClaims();
    for (ObjectRef* thing : {&holdItem, &holdItem2, &kasa}) {
        if (*thing != myBag) ::destroy(*thing);
        *thing = nullptr;
    }
    if (myBag) myBag->setOn(false);
    isItemHave = isItemHave2 = -1;
    showBody(false);
    if (Baloon) Baloon->setOn(false);
    if (anim) anim->setEnabled(false);
    if (Ref<Collider> room = object().get<Collider>()) room->setEnabled(false);
}

void Character::comeBack() {
    isGone = false;
    if (myBag) myBag->setOn(true);
    if (Ref<Collider> room = object().get<Collider>()) room->setEnabled(true);
    showBody(true);
    if (Baloon) Baloon->setOn(true);
    if (anim) anim->setEnabled(true);
    useLOD = 0;
    wearGear();
}

void Character::lieDead() {
    if (fukidasi && timerFast2 <= 0) showTalkText("");
    if (Ref<Character> keeper = person(targetedTeacher); keeper && keeper->isDead) targetedTeacher = -1;
    if (type == CharaType::zombie || type == CharaType::zombieGirl) {
        ztimer -= frameTime;
        if (ztimer < 0) return vanish();
    }
    if (timerFast2 > 0) return;
    timerFast2 = 1;
    giveBackClaims();
    if (anim) anim->setEnabled(false);
    ::destroy(kasa);
    kasa = nullptr;
    if (cameraTransform) distCamera = glm::distance(cameraTransform->position(), object().position());
    LOD();
}

void Character::vanish() {
    if (Ref<Character> player = person(playerNo))
        for (int* hand : {&player->isDrag, &player->isDrag2})
            if (*hand == no) {
                player->dragDisConnect(no);
                *hand = -1;
            }
    stopAll();
    giveBackClaims();
    size_t slot = size_t(no);
    if (slot < Main::ch.size()) Main::ch[slot] = nullptr;
    if (slot < Main::chcc.size()) Main::chcc[slot] = nullptr;
    object().destroy();
}

void Character::lieStill() {
    bool refresh = timerFast2 <= 0;
    if (refresh) {
        timerFast2 = float(no) / 500 + 0.9f;
        LOD();
    }
    if (isDakkoed >= 0 && object().parent()) setDakkoMotion(no);
    Ref<Character> player = person(playerNo);
    if (refresh && player && player->isDakko == no) lookAroundFromArms();
    if (type != CharaType::zombie && timerFast <= 0 && distCamera < 10) {
        timerFast = 0.6f;
        informationUpdate();
    }
    ax = ay = 0;
    setPace(0);
    if (sleep) showTalkText("ZZzzz");
    if (!magicFlag && !isNoRagDoll && !(player && player->isDrag2 == no)) land();
}

/// Somebody who is carried looks at whoever comes near.
void Character::lookAroundFromArms() {
    float best = farAway;
    int seen = -1;
    for (int i = 0; i < int(Main::chcc.size()); i++) {
        float distance = getDistance(i);
        if (i == no || i == playerNo || distance >= best || !person(i)) continue;
        float ahead = getDot(i);
        if ((distance > 3 && ahead < -0.2f) || (distance > 0.2f && distance <= 3 && ahead < -0.4f)) continue;
        if (distance < 1.5f)
            targetNo = i;
        else if (lookable(i, farAway))
            seen = i;
        else
            continue;
        best = distance;
    }
    if (seen < 0 || seen == lookTarget) return;
    lookTarget = seen;
    lookWeight = 0;
    lookCount = 0;
}

/// A thrown or falling person gets up where the ground is.
void Character::land() {
    Ref<Body> hips = playerHipmaster ? playerHipmaster->get<Body>() : nullptr;
    float falls = hips ? hips->velocity().y : 0;
    vec3 at = object().position();
    constexpr float still = 0.05f, hipsAboveGround = 0.3f;
    if (std::abs(falls) > still || !castRay(at + vec3(0, 0.5f, 0), {0, -1, 0}, 0.5f + hipsAboveGround)) return;
    float fall = dropPositionY - at.y;
    dropPositionY = 0;
    if (fall >= 2 && main->caniOS()) getDamage2(no, "Spine", at, {0, 1, 0}, 13, 4 * std::floor(fall));
    if (isDead || sleep) return;
    restoreRagDoll(no, true, true);
    timer5 = -1;
    freeze = false;
    if (anim) anim->trigger("damage");
    state = st::freetime;
    newGoal();
}
