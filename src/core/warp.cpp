// To another place at once.
#include "character/character.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/ragdoll.h"
#include "engine/scene/scene.h"
#include "npc/claims.h"
#include "ui/blackboard.h"
#include "world/games/cards.h"
#include "world/rides/rides.h"

void Main::warp(Ref<Character> cc, vec3 pos) {
    if (!cc) return;
    if (cc->no == playerNo) stopDrawing(*this);
    if (trumpGame && cc && trumpGame->has(cc->no)) trumpGame->endGame();
    constexpr int boat = 2;
    if (cc->isMobile && cc->mobileNo == boat) return;

    // Whoever was held comes along, and is free there.
    const int held[] = {cc->isDakko, cc->isDrag, cc->isDrag2, cc->isStraddle};
    setFree(*cc);
    ObjectRef root = cc->object();
    if (!cc->isMobile && !cc->isSki) stepOff(*cc);
    cc->isJump = false;
    if (!cc->isMobile && !cc->isSki && (cc->isSitdown || cc->isSleep || cc->isBath || cc->isPoseDanceAnime)) {
        takePose(*cc, Pose::stand);
        cc->seat.giveBack();
        if (std::exchange(cc->TowelOrShampooHat, false))
            for (const char* worn : {"HandTowel", "ShampooHat"}) destroy(root->findNamed(worn));
    }
    if (cc->anim && !cc->isMobile) {
        cc->anim->set("FlyMove", 0);
        cc->anim->fadeTo("idle");
    }
    Holding::release(*cc);
    inPrecra = false;  // the zones that it leaves clean up after themselves

    if (cc->isMobile && cc->Mobile) {
        cc->Mobile->setPosition(pos + vec3(0, 0.8f, 0));
    } else if (cc->isSki) {
        root->root()->setPosition(pos);
    } else {
        root->setParent(nullptr);
        root->setPosition(pos);
    }
    for (int one : held) {
        Ref<Character> other = person(one);
        if (!other) continue;
        Ref<Ragdoll> limbs = other->isNoRagDoll || !other->modelObject ? nullptr : other->modelObject->get<Ragdoll>();
        if (limbs)
            limbs->moveBy(pos + vec3(0, 0.3f, 0) - other->playerHipmaster->position());
        else
            other->object().setPosition(pos);
        other->dropPositionY = pos.y;
    }
    if (cc->cc) cc->cc->setEnabled(true);
    cc->personalSpace();

    if (Auto)
        if (Ref<Character> player = person(playerNo)) {
            player->state = st::freetime;
            player->newGoal();
        }
}
