#include "combat/bodies.h"
#include "combat/deeds.h"

#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/walking.h"
#include "combat/afflictions.h"
#include "combat/beside.h"
#include "combat/harm.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/nav/navigation.h"
#include "engine/physics/ragdoll.h"
#include "engine/render/figure.h"
#include "engine/scene/scene.h"
#include "items/cart.h"
#include "items/holding.h"
#include "npc/requests.h"
#include "social/company.h"
#include "world/animals/animals.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

namespace {
/// The movements of two people, and where the carried person hangs on the carrier's back bone.
struct Hold {
    const char *carried, *carrier;
    vec3 at, turn;
};
constexpr vec3 borneBy(-0.061f, 0, -0.093f);  ///< the bearer's place as seen from a person on their back
constexpr Hold inArms{"Dakko", "DakkoCarrier", {0.015f, -0.983f, 0.231f}, {0, -90, 0}},
    onBack{"Onbu", "OnbuCarrier", {0.119f, -1, 0.222f}, {-9.15f, 16.643f, -0.252f}},
    overShoulder{"shoulder", "shoulderCarrier", {0.372f, -1.017f, 0.244f}, {10.7f, -176, -5.44f}};

const Hold& gripOf(const Character& carrier) {
    return carrier.killerFlag ? overShoulder : carrier.dakkoType ? onBack : inArms;
}
constexpr int upperBody = 3;

/// Puts a person back on their feet. False for the dead and the sleeping, who lie where they are put down.
bool putOnFeet(Character& one) {
    one.object().setParent(nullptr);
    one.object().setRotation(yaw(yawOf(one.object().forward())));
    Holding::release(one, &Character::freeze);
    one.mayuFlag = false;
    if (!isAlive(one)) return false;
    if (one.sleep && one.isNoRagDoll) one.restoreRagDoll(false);
    if (!one.isNoRagDoll) {  // gets up, or sleeps on, after landing
        one.freeze = !one.sleep;
        one.dropPositionY = one.object().position().y;
        return false;
    }
    if (one.anim) one.anim->fadeTo("idle");
    vec3 ground;
    if (nav::nearest(one.object().position(), 3, ground)) one.object().setPosition(ground);
    one.personalSpace();
    Holding::release(one, &Character::wait);
    return true;
}
/// Lets the person follow their leader again, or go on with their day.
void goOn(Character& who, const Character& carrier) {
    if (who.leaderNo == carrier.no && comesBack(who)) return send(who, st::FollowMe, carrier);
    send(who, st::freetime);
}
void release(Character& who, const Character& carrier) {
    if (putOnFeet(who) && !isSteered(who)) goOn(who, carrier);
}

/// A moment to stand before walking off, in which the person can be lifted again.
Routine<> catchBreath(Ref<Character> who) {
    const Holding still(*who, &Character::wait);
    co_await seconds(1.5f);
}

/// Hides long things in the hands of a carried person, which would stick through the carrier.
Routine<> keepOffCarrier(Ref<Character> who) {
    const FreeHand hand(*who);
    while (who->isDakkoed >= 0) co_await nextFrame();
}

/// Puts a carried person down where they can walk. On a bus they ride on, and in the air they fall.
void putDown(Character& carrier, Character& one) {
    const ObjectRef ride = carrierOf(carrier);
    const vec3 at = carrier.object().position();
    const bool falls = isPlayer(carrier) && !carrier.isGround && !ride && carrier.isNoRagDoll;
    one.object().setParent(nullptr);
    if (falls && !one.isDead) {
        one.stopAll();
        one.restoreRagDoll(false);
    }
    if (one.isNoRagDoll && !one.sleep) one.object().setPosition(at);
    release(one, carrier);
    if (one.isDead || !one.isNoRagDoll) return;
    if (ride && carrier.isBus && carrier.busName == "bus") {
        boardBus(one, st::FollowMe, -1);
        return rideWith(one, carrier);
    }
    const vec3 feet = one.object().position();
    const float side = &gripOf(carrier) == &onBack ? -0.75f : 0.75f;  // away from the back, not through the carrier
    const vec3 place = placeToStand(one, feet, carrier.object().forward() * side);
    one.object().setPosition(place);
    standOnStep(one);
    one.stoodAt = feet + (place - feet) * 0.8f;
    one.makesRoom = vec3(0);  // that distance is enough, and still within reach
    if (isSteered(carrier)) one.start(catchBreath(one));
}

/// Ends whatever the person was doing, and frees them from others. Pursuers forget the chase.
void takeHold(Character& who) {
    stopShort(who);
    if (who.state == st::gotoCapture) who.forgetDeed();
}
}  // namespace

void carry(Character& carrier, Character& who) {
    letGo(carrier);
    takeHold(who);
    stepOff(who);
    who.standUp();
    who.putDownBag();  // the carrier's arm goes round the back
    for (const char* aims : {"Aim", "AimP"}) who.pose(aims, false);
    if (!who.isNoRagDoll) who.restoreRagDoll(true);
    who.freeze = true;
    carrier.isDakko = who.no;
    who.isDakkoed = carrier.no;
    who.object().setParent(carrier.playerTorso ? carrier.playerTorso : ObjectRef(carrier.object()));
    who.setDakkoMotion(who.no);
    if (!isPlayer(who) && hangsOnBack(who.holdItem)) who.start(keepOffCarrier(who));
}

void Character::setDakkoMotion(int no2) {
    Ref<Character> who = person(no2), carrier = who ? person(who->isDakkoed) : nullptr;
    if (!carrier || !carrier->modelObject || !who->anim || !who->playerHipmaster) return;
    const Hold& grip = gripOf(*carrier);
    who->anim->fadeTo(grip.carried);
    if (carrier->anim) carrier->anim->fadeTo(grip.carrier, 0.2f, upperBody);
    const Ref<Figure> figure = carrier->modelObject->get<Figure>();
    const float tall = figure ? figure->scale() : 1;
    const quat turn = euler(grip.turn);
    // Places the hips of a small or tall person in the carrier's arms.
    const vec3 hips = who->object().toLocal(who->playerHipmaster->position());
    const float share = who->object().size().y / std::max(carrier->object().size().y, 0.01f);
    vec3 at = grip.at * tall + turn * hips * (1 - share);
    if (share > 1.5f) at.y += 0.45f + 0.12f * share;  // above the head of a small carrier
    constexpr float lasts = 0.25f, reach = 0.45f;     // seconds in which the limbs reach their places
    const float comes = who->anim->playing(grip.carried) ? 1 - who->anim->stateTime() / lasts : 1;
    if (const ObjectRef back = who->object().parent(); back && comes > 0) {
        const float side = &grip == &onBack ? -reach : reach;
        at += back->toLocal(back->position() + carrier->object().forward() * (side * tall * comes));
    }
    who->object().setLocalPose(at, turn);
}

void drag(Character& who, Character& body) {
    letGo(who);
    setFree(body);
    if (cartUnder(body)) {
        body.object().setParent(nullptr);
        for (const Ref<Body>& limb : body.object().getAllBelow<Body>()) limb->setKinematic(false);
    }
    if (!body.isDead) {
        takeHold(body);
        body.freeze = true;
        body.restoreRagDoll(false);
    }
    const bool stoops = !isHeldUp(body, who);
    ObjectRef nearest;
    for (Bone limb : {stoops ? Bone::leftHand : Bone::neck, stoops ? Bone::rightHand : Bone::neck}) {
        const ObjectRef one = body.anim ? body.anim->bone(limb) : nullptr;
        auto away = [&](const ObjectRef& bone) { return glm::distance(bone->position(), who.object().position()); };
        if (one && (!nearest || away(one) < away(nearest))) nearest = one;
    }
    if (!nearest) return;
    (body.isDead ? who.isDrag : who.isDrag2) = body.no;
    if (stoops) crouch(who);
    stepToHand(who, body, nearest->position());
    who.dragConnect(body.no, nearest->name().text());
}

void rideOn(Character& player, Character& who) {
    letGo(player);
    takeHold(who);
    who.standUp();
    who.putDownBag();  // the player needs the back
    who.wait = true;
    player.isStraddle = who.no;
    takePose(player, onBack.carried);
    if (who.anim) who.anim->fadeTo(onBack.carrier, 0.2f, upperBody);
    const quat turn = yaw(-onBack.turn.y);
    who.object().setParent(player.object());
    who.object().setLocalPose(borneBy, turn);
}

bool bearsPlayer(const Character& who) {
    const Ref<Character> player = person(Character::playerNo);
    return player && player->isStraddle == who.no;
}

void getDown(Character& player) {
    const Ref<Character> carrier = person(std::exchange(player.isStraddle, -1));
    takePose(player, Pose::stand);
    if (!carrier) return;
    putOnFeet(*carrier);
    if (isAlive(*carrier) && !player.object().parent())  // beside the carrier's back
        player.object().setPosition(
            placeToStand(player, carrier->object().position(), carrier->object().forward() * -0.65f));
    carrier->personalSpace();
}

void Character::dragConnect(int no2, const std::string& name) {
    Ref<Character> body = person(no2);
    Ref<Ragdoll> limbs = body && body->modelObject ? body->modelObject->get<Ragdoll>() : nullptr;
    Ref<Joint> grip = playerRightHand ? playerRightHand->get<Joint>() : nullptr;
    const ObjectRef bone = body && body->modelObject ? body->modelObject->findNamed(name, true) : nullptr;
    if (!limbs || !grip || !bone) return;
    // Pulls the arm up to the hand instead of moving the whole body there. A person who is held up hangs from the
    // fingertips.
    const bool hangs = !isCrouch;
    const vec3 fingers = vec3(0.42f, -0.9075f, 0) * 0.1f;
    grip->anchor = hangs ? fingers : vec3(0);
    const vec3 collar = bone->position() + bone->up() * (hangs ? 0.08f * sizeOf(*body) : 0);
    const vec3 way = playerRightHand->toWorld(grip->anchor) - collar;
    constexpr float reach = 0.9f;
    limbs->moveBy(way);
    grip->kind = Joint::Kind::ball;
    constexpr float along = 250, up = 3000;  // newtons; the trunk follows by `Ragdoll::leadTo`
    grip->strength = hangs ? up : along;
    grip->connect(limbs->body(name));
    limbs->moveBy(-way * std::min(1.f, reach * sizeOf(*this) / std::max(glm::length(way), 0.01f)));
}

void Character::dragDisConnect(int no2) {
    if (no2 < 0) return;
    if (Ref<Joint> grip = playerRightHand ? playerRightHand->get<Joint>() : nullptr) grip->connect(nullptr);
    if (isCrouch) crouch(*this, false);
    for (int* hand : {&isDrag, &isDrag2})
        if (*hand == no2) *hand = -1;
}

bool isCarried(const Character& who, const Ref<Character>& by) {
    return by && isOneOf(who.no, {by->isDakko, draggedBy(*by)});
}

int draggedBy(const Character& who) { return who.isDrag >= 0 ? who.isDrag : who.isDrag2; }
bool dragsSomebody(const Character& who) { return draggedBy(who) >= 0; }

bool hasBurden(const Character& who) { return who.isDakko != -1 || dragsSomebody(who); }
bool hasFreeArms(const Character& who) {
    return !hasBurden(who) && who.isStraddle < 0 && !takesBothHands(who.holdItem);
}

void letGo(Character& carrier) {
    if (carrier.isDakko == petInArms && carrier.dakkoAnimal) carrier.dakkoAnimal->drop(carrier.no);
    if (Ref<Character> carried = person(std::exchange(carrier.isDakko, -1));
        carried && carried->isDakkoed == carrier.no) {
        carried->isDakkoed = -1;
        putDown(carrier, *carried);
        if (carrier.anim) carrier.anim->fadeTo("idle", 0.2f, upperBody);
    }
    for (int* hand : {&carrier.isDrag, &carrier.isDrag2}) {
        Ref<Character> dragged = person(*hand);
        carrier.dragDisConnect(*hand);
        *hand = -1;
        if (dragged && !dragged->isDead) release(*dragged, carrier);
    }
    if (Ref<Character> below = person(carrier.isStraddle)) {
        getDown(carrier);
        if (!below->isDead) goOn(*below, carrier);
    }
}

bool hasFreeHand(const Character& who) {
    const bool aims = who.anim && (who.anim->playing("Aim") || who.anim->playing("CrouchAim"));
    return hasFreeArms(who) && !(aims && !who.isPistol());
}

bool carriesSomebody(const Character& who) { return who.isDakko >= 0 || dragsSomebody(who) || who.isStraddle >= 0; }

Ref<Character> bearerOf(const Character& who) {
    if (Ref<Character> carrier = person(who.isDakkoed)) return carrier;
    Ref<Character> player = person(Character::playerNo);
    const bool has = player && (player->isStraddle == who.no || draggedBy(*player) == who.no);
    return has ? player : nullptr;
}

void setFree(Character& who) {
    if (Ref<Character> carrier = bearerOf(who)) {
        const bool dragged = draggedBy(*carrier) == who.no;
        if (!dragged) letGo(*carrier);
        carrier->dragDisConnect(dragged ? who.no : -1);
        if (dragged && !who.isDead) release(who, *carrier);
    }
    who.isDakkoed = -1;
    if (hasBurden(who) || who.isStraddle >= 0) letGo(who);
}

void putAt(Character& who, vec3 ground) {
    who.dropPositionY = ground.y;
    if (who.isNoRagDoll || !who.playerHipmaster) return who.object().setPosition(ground);
    constexpr float thick = 0.3f;  // keeps the hips above the floor
    who.object().setPosition(who.object().position() + ground + vec3(0, thick, 0) - who.playerHipmaster->position());
    for (const Ref<Body>& limb : who.modelObject->getAllBelow<Body>()) {
        limb->setVelocity(vec3(0));
        limb->setSpin(vec3(0));
    }
}

void bury(Character& who) {
    setFree(who);
    if (isBornZombie(who.type)) return void(who.ztimer = 0);  // zombies just disappear
    who.isExit = true;
    forgetBody(who.no);
}

void Character::makeDeadbodyToExit(int no2) {
    Ref<Character> body = person(no2);
    if (!body || !body->isDead) return;
    if (!isBornZombie(body->type)) return bury(*body);
    setFree(*body);
    body->ztimer = 0;  // the zombie won't come back from there
}

bool isKept(const Character& who) { return bearerOf(who) || isPetrified(who) || who.mayuFlag; }

bool isCaptive(const Character& who) { return who.isJailed || who.mayuFlag || who.state == st::basement; }
