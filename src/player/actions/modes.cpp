// Actions that work anywhere: danger, aiming a gun, flying.
#include "character/information.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "combat/guns.h"
#include "core/main_manager.h"
#include "core/steps.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "player/camera/tps_camera.h"
#include "player/stance.h"
#include "social/closeness.h"
#include "ui/phone.h"
#include "world/rides/rides.h"

namespace {
void forgive(Moment& now) {  // while danger is on, everybody forgives the player
    if (now.main.isZombie) now.player.clearMurderNo(now.player.no);
}

/// Closes the panel when the player walks away from the person it describes.
void inform(Moment& now) {
    constexpr float outOfSight = 25;
    Character& player = now.player;
    if (!player.informationWindow || player.informationNo < 0) return;
    const Ref<Character> who = person(player.informationNo);
    if (!who || (who != &player && !now.at(who->object(), outOfSight))) return lookOver(player, player.informationNo);
    player.information(player.informationNo);
}

/// Turns the player with the barrel. If the camera shows the player's face, it stays like that until the camera turns.
void turnToAim(Character& player) {
    if (player.ax != 0 || player.ay != 0 || !player.mainCamera) return;
    constexpr float easy = 15, behind = 95, pace = 270;  // degrees
    const float now = yawOf(player.object().forward());
    const float away = angleBetween(now, yawOf(player.mainCamera->object().forward()));
    const Ref<TPSCamera> view = player.mainCamera->object().get<TPSCamera>();
    if (std::abs(away) > easy && (std::abs(away) < behind || (view && view->looksRound())))
        player.object().setRotation(yaw(now + std::copysign(pace * frameTime, away)));
}

/// Turns the gun in the hand to point exactly at the target.
void pointBarrel(const Character& player) {
    if (!player.gunTarget || !player.gunfire || !player.mainCamera) return;
    const ObjectRef& gun = player.holdItem;
    if (glm::dot(player.object().forward(), player.mainCamera->object().forward()) < 0.1f)  // shoots straight ahead
        return gun->setLocalRotation(placeInHand(gun->name().text()).turn());
    const vec3 way = player.gunTarget->position() - player.gunfire->position();
    gun->setRotation(lookRotation(normalized(way), gun->rotation()));
}

/// Raises and lowers the gun. Standing players aim, and so does a helicopter pilot.
void aimGun(Moment& now) {
    const Character& player = now.player;
    const bool flies = player.isMobile && player.mobileNo == vehicle::helicopter && now.main.caniOS();
    const bool isLaidAside = player.holdItem && !player.holdItem->isOn();  // in the water
    const bool stands = !isLaidAside && !player.isCrouch && !isOffFeet(player) && !player.isMobile && !player.isJump &&
                        !player.isSki && !player.isCommunicate && !isCameraUp(now.main);
    const bool aims = flies || (stands && isCalled(player.holdItem, {"bow", "ThrowingKnife", "suriken", "Wand"})) ||
                      (stands && gunNamed(player.holdItem));
    const bool boards = flies && (!player.gunfire || player.gunfire->isBelow(player.object()));
    if (aims != Main::isGunUse || boards) aims ? now.player.AimWeaponOn() : now.player.AimWeaponOff();
    if (!aims) return;
    const bool holdsGun = !flies && gunNamed(player.holdItem);
    if (!flies) turnToAim(now.player);
    if (holdsGun) pointBarrel(player);
    now.player.pose("Aim", holdsGun && !player.isPistol());
    now.player.pose("AimP", holdsGun && player.isPistol());
}

/// Holds hands with a partner who stands beside the player.
void holdHands(Moment& now) {
    Character& player = now.player;
    Ref<Character> lover = person(player.lover);
    player.isHandShake = lover && !lover->isDead && !player.isPoseDanceAnime && !lover->isPoseDanceAnime &&
                         now.at(lover->object(), 0.6f) && may(Closeness::holdHands, player, *lover);
}

void fall(Moment& now) { now.player.upspeed = -4 * now.main.titanSpeed(now.player.no); }

/// True if there is room for the head below the ceiling.
bool canRise(const Character& player) {
    constexpr float chest = 1.1f, crown = 1.85f;
    const vec3 from = player.object().position() + vec3(0, chest * sizeOf(player), 0);
    return !castRay(from, vec3(0, 1, 0), (crown - chest) * sizeOf(player), seesStandard);
}

void nameFlight(Moment& now) { now.help(wording("(R)飛行", "(R)Hold: fly", "(R)Vuelo")); }

void fly(Moment& now) {
    Character& player = now.player;
    if (!player.isJump || isDriving(player)) return;
    nameFlight(now);
    if (now.main.buttonRdown()) {
        player.hasLifted = true;
        player.anim->set("FlyMove", 1);
        player.upspeed = canRise(player) ? 2 * now.main.titanSpeed(player.no) : 0;
    } else if (player.ax == 0 && player.ay == 0) {
        if (player.isGround) player.isJump = false;
        player.anim->set("FlyMove", player.isGround ? 0 : 2);
    }
}

bool mayTakeOff(const Moment& now) {
    const Character& player = now.player;
    const bool hasRoof = player.isBus && isPublicCar(player.busName);
    const bool drags = dragsSomebody(player);  // otherwise the dragged person would hang in the air by one hand
    return !hasRoof && !drags && !mustGetUpFirst(player) && !isDriving(player) && !now.main.inPrecra &&
           player.isStraddle < 0 && !player.isJump && !player.isJump2;
}

void takeOff(Moment& now) {
    Character& player = now.player;
    Animator& anim = *player.anim;
    // Gets off beside the swing: there is no room above its seat.
    if (now.main.onSwing || now.main.onSwing2) getOff(player);
    takePose(player, Pose::stand);
    for (const char* pose : {"CrouchAim", "Swim", "Aim", "AimP"}) anim.set(pose, false);
    if (player.cc) player.cc->setEnabled(true);
    if (now.main.env1.flyMode == 1) {
        anim.trigger("Jump");
        player.isJump2 = true;
        player.start(player.Jump(player.no));
        return;
    }
    anim.set("speed", 0);
    anim.set("FlyMove", 1);
    player.isJump = true;
    player.going.y = 0;
    if (player.cc) player.cc->move({0, 0.6f, 0});
}

/// Holding (R) lifts the player off wherever they stand. A short press does so only if no offer uses (R).
void liftOff(Moment& now) {
    if (!mayTakeOff(now)) return;
    now.main.env1.flyMode != 0 ? now.help(wording("(R)ジャンプ", "(R)Jump", "(R)Salto")) : nameFlight(now);
    if (!now.hold('R')) return;
    now.player.hasLifted = true;
    takeOff(now);
}
void leap(Moment& now) {
    if (mayTakeOff(now) && now.press('R')) takeOff(now);
}

void sitInCell(Moment& now) {
    if (!now.player.isJailed) return;
    const std::string clock = clockText(float(std::ceil(now.player.cellOpens / 60) * 60));  // the cell is open by then
    now.suggest(filled(words("{time}まで、ここで反省", "You stay here until {time}"), {{"time", clock}}), "",
                Moment::Line::lasting);
}

constexpr Action all[] = {sitInCell, forgive, inform, aimGun, actAsZombie, holdHands, fall, fly}, leaving[] = {liftOff},
                 leaping[] = {leap};
}  // namespace

const Actions actions::modes = all, actions::takeOff = leaving, actions::leap = leaping;
