#include "player/steering.h"

#include "character/bystanders.h"
#include "character/character.h"
#include "character/poses.h"
#include "character/water.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/camera/tps_camera.h"
#include "world/rides/rides.h"
#include "world/swings.h"

bool pushesStick(const Character& player) { return player.ax != 0 || player.ay != 0; }
bool gyroView() { return Main::vr == Main::gogglesView; }

quat aheadOf(const Character& player) {
    if (!player.cameraTransform) return quat(1, 0, 0, 0);
    if (const Ref<TPSCamera> eye = player.cameraTransform->get<TPSCamera>()) {
        if (player.main->selfieMode) return yaw(eye->horizontalAngle);
        if (eye->keepsAhead) return yaw(*eye->keepsAhead);
        return yaw(yawOf(eye->object().forward()) - eye->peeks);
    }
    return yaw(yawOf(player.cameraTransform->forward()));
}

bool Bearing::hasChanged(const Character& who, float step, float turn) {
    const vec3 place = who.object().position(), facing = who.object().forward(),
               view = who.cameraTransform ? who.cameraTransform->forward() : facing;
    if (glm::distance(place, place_) < step && glm::dot(facing, facing_) > turn && glm::dot(view, view_) > turn)
        return false;
    place_ = place, facing_ = facing, view_ = view;
    return true;
}

vec3 wayOf(const Character& player) { return normalized(aheadOf(player) * vec3(player.ax, 0, player.ay)); }

void turnBy(Character& player, float stick) {
    if (stick == 0) return;
    float degrees = std::copysign(player.cameraRotateSpeed, stick) * frameTime;
    player.object().setRotation(yaw(degrees) * player.object().rotation());
}

namespace {
/// Takes off the towel or shampoo hat that the player wears in the bath.
void takeOffWrap(Character& player) {
    if (!std::exchange(player.TowelOrShampooHat, false)) return;
    for (const char* wrap : {"HandTowel", "ShampooHat"})
        if (const ObjectRef worn = player.object().findNamed(wrap)) worn->destroy();
}

/// Changes the player's speed gradually, so that starting, turning and stopping take a moment.
vec3 gather(Character& player, vec3 wanted) {
    const float giant = player.titan * frameTime;
    const bool leaps = player.isJump2 && player.isGround;
    vec3& going = player.going;
    vec3 level(going.x, 0, going.z), wish(wanted.x, 0, wanted.z);
    const float most = player.isJump ? 20 : glm::dot(wish, level) > 0 ? 30 : 45;
    if (!leaps) level = moveTowards(level, wish, most * giant);
    // A player who isn't flying falls at full speed at once.
    return going = {level.x, player.isJump ? moveTowards(going.y, wanted.y, 40 * giant) : wanted.y, level.z};
}
}  // namespace

void leavePlaces(Character& player) {
    Main& main = *player.main;
    player.seat.giveBack();
    takeOffWrap(player);
    leaveSwings(player);
    main.playMusic = -1;
    player.ordered = {};
}

void endPoses(Character& player) {
    riseToWalk(player);
    Animator& anim = *player.anim;
    anim.set("AnimSpeed", 1);
    anim.set("Hitter", false);
    endMovements(anim);
}

vec3 slide(Character& player, vec3 by) {
    if (!player.cc) return vec3(0);
    player.cc->setEnabled(true);
    return player.cc->move(by);
}

vec3 stepAlong(Character& player, vec3 way) {
    const vec3 went = slide(player, gather(player, way) * frameTime);
    if (player.cc && player.cc->hitSide()) player.going = went / frameTime;
    return went;
}

namespace {
void stayAfloat(Character& player) {
    if (!isAfloat(player)) return;
    const vec3 at = player.object().position();
    player.object().setPosition({at.x, swimmersFeet(player), at.z});
    if (player.cc) player.cc->swim();
}
}  // namespace

vec3 stepAmongOthers(Character& player, vec3 way) {
    const vec3 wished = flat(way), past = isBentLow(player) ? roundOthers(player, wished) : pastOthers(player, wished);
    const float share = flatLength(past) / std::max(flatLength(wished), 1e-4f);
    // Legs move slower if others are in the way.
    if (share < 1) player.anim->set("speed", player.anim->value("speed") * share);
    const vec3 went = stepAlong(player, flat(past) + vec3(0, way.y, 0));
    stayAboard(player);
    stayAfloat(player);
    return went;
}
