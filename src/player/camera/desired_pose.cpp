#include "player/camera/desired_pose.h"

#include "character/bystanders.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "player/camera/fight_view.h"
#include "player/camera/follow_target.h"
#include "player/camera/view.h"
#include "ui/phone.h"
#include "world/rides/rides.h"
#include "world/sea.h"

namespace {
constexpr vec3 up{0, 1, 0};

/// How much higher a phone has to be held for the faces of larger people: in metres.
float toFacesOfGiants(const Character& player, const quat& view) {
    constexpr float inPicture = 0.12f, aside = 1.2f;
    const vec3 here = player.object().position();
    const float eye = here.y + phoneHeight * sizeOf(player);
    float most = 0;
    for (const Character& one : everybody()) {
        if (&one == &player || !isLarger(one, player)) continue;
        const vec3 there = one.object().position(), seen = glm::inverse(view) * (there - here);
        const float away = flatLength(seen), tall = sizeOf(one);
        const bool isAhead = seen.z >= 0 && std::abs(seen.x) <= aside * seen.z + tall / 2,
                   isOnFloor = std::abs(seen.y) < tall;
        if (!isAhead || !isOnFloor) continue;
        most = std::max(most, there.y + phoneHeight * tall - inPicture * away - eye);
    }
    return most;
}

/// The yaw towards the person opposite in the cabin of the Ferris wheel, who sits aslant, or else straight ahead.
float towardsFriend(const Character& player) {
    const ObjectRef cabin = carrierOf(player);
    for (const Ref<Character>& who : Main::chcc)
        if (who && who->no != player.no && cabin && carrierOf(*who) == cabin)
            return yawOf(who->object().position() - player.object().position());
    return player.object().angles().y;
}

/// A scope starts level, for distant targets, and at the yaw of the crosshair.
void beginScope(const Character& player, LookInput& look) {
    look.verticalAngle = 0;
    if (player.crosshair && player.crosshair->enabled() && player.gunTarget && player.gunfire)
        look.horizontalAngle = yawOf(player.gunTarget->position() - player.gunfire->position());
}
}  // namespace

bool isFlat(const Character& who) {
    constexpr float high = 0.5f;
    return who.playerHead->position().y - who.object().position().y < high * who.titan;
}

bool looksThroughScope(const Character& player) { return Main::isGunUse && player.main->isSniper; }

vec3 DesiredPose::held(vec3 place) const { return glideEye(eyes, place - eyes); }

/// The arm that takes a selfie turns with the body, a little later: the face stays in the picture.
void DesiredPose::comeAlong(const Shot& now) {
    const float way = now.player.object().angles().y;
    armLags_ += angleBetween(armsWay_, way);
    armsWay_ = way;
    constexpr float fastest = 120;
    const float step = takeTurn(armLags_, fastest);
    if (!isDriving(now.player)) now.look.horizontalAngle += step;  // behind a vehicle the view turns along anyway
}

/// Turns the view when the player raises or lowers a phone or a scope.
void DesiredPose::hold(const Shot& now) {
    const Character& player = now.player;
    const bool phone = isCameraUp(*player.main), selfie = phone && player.main->selfieMode,
               scope = looksThroughScope(player);
    if (phone != std::exchange(holdsPhone_, phone)) {
        now.look.verticalAngle = phone ? 0 : usualTilt;
        if (ridesWheel(player)) now.look.horizontalAngle = phone ? towardsFriend(player) : player.object().angles().y;
    }
    if (scope != std::exchange(looksFar_, scope)) {
        if (scope)
            beginScope(player, now.look);
        else
            now.look.verticalAngle = usualTilt;
    }
    if (selfie != std::exchange(takesSelfie_, selfie) && selfie) {
        armsWay_ = now.look.horizontalAngle = player.object().angles().y;
        armLags_ = 0;
    }
    if (selfie) comeAlong(now);
}

/// A player who crouches, lies or swims among people who stand would see their hips. The camera looks over them,
/// whatever the stick says.
void DesiredPose::riseOverHips(const Shot& now) {
    constexpr float low = 0.75f, usual = 1.6f, pace = 3, tiny = 0.6f;
    const Character& player = now.player;
    const float near = usual / std::min(sizeOf(player), 1.f);  // a lower camera minds people farther away
    const vec3 feet = player.object().position(),
               back = yaw(now.look.horizontalAngle) * vec3(0, 0, -now.target.distance);
    // A selfie in shallow water shows the player's face, with whole friends behind.
    const bool swims = player.waterDepth() > 0 && !takesSelfie_;
    const bool isLow = now.target.Offset.y < low || swims || isBentLow(player);
    const bool aims = now.fight.takesAim() && !looksFar_ && !swims && sizeOf(player) >= tiny;
    const std::optional<float> floor = isLow && !aims ? floorOfOthers(player, feet, feet + back, near) : std::nullopt;
    const float higher = holdsPhone_ ? toFacesOfGiants(player, yaw(now.look.horizontalAngle)) : 0;
    overGiants = moveTowards(overGiants, higher, pace * frameTime);
    rises = moveTowards(rises, floor ? std::max(0.f, *floor) + standing : 0, pace * frameTime);
}

void DesiredPose::update(const Shot& now) {
    const Character& player = now.player;
    const float distance = now.target.distance;
    hold(now);
    now.look.kick = blend(now.look.kick, 0.f, frameTime * 7);
    riseOverHips(now);
    const float steepest = player.titan < 1 ? 30 : 35;  // the third-person view is wide enough for the player then
    const float over = std::clamp((rises - now.target.Offset.y) / std::max(distance, 0.1f), 0.f, 1.f);
    const float down = glm::degrees(std::asin(over)), tilt = now.look.verticalAngle;
    const float pitch = holdsPhone_ || looksFar_ || down == 0 ? tilt : std::max(tilt, std::min(down, steepest));
    view = Main::vr == Main::gogglesView ? player.object().rotation()
                                         : euler(pitch - now.look.kick, now.look.horizontalAngle, 0);
    const vec3 feet = player.object().position(), point = now.target.point();
    orbit = point - view * vec3(0, 0, distance);
    facing = distance < 0 ? view * yaw(180) : view;
    if (quat device; (Main::vr == Main::gogglesView || Main::vr == Main::turningView) && input::gyroscope(device)) {
        orbit -= facing * vec3(0.2f, 0, 0);  // the left one of two eyes
        facing = facing * euler(90, 0, 0) * quat(device.w, -device.x, -device.y, device.z);
    }
    // To look up, the camera stays at the player's hips: it shows nobody from below.
    constexpr float hips = 0.85f;
    const float level = feet.y + hips * player.titan;
    if (distance > 0) orbit.y = std::max(orbit.y, isBentLow(player) ? level : std::min(point.y, level));
    if (Main::vr == Main::gogglesView || player.titan < 1)  // goggles don't tilt
        orbit.y = std::max(orbit.y, feet.y + std::min(rises, standing));

    eyes = feet + now.target.Offset + (belowEyes(player) + 0.12f * sizeOf(player)) * up;
    if (!takesSelfie_) eyes.y = std::max(eyes.y, feet.y + std::min(rises, standing));  // with the arm stretched up
    const bool sitsLow = player.isBath || restOf(player) == Pose::ground;
    if (takesSelfie_ && (sitsLow || isFlat(player))) {  // the face is lower than the followed point, or beside it
        const vec3 face = player.playerHead->position() + 0.12f * sizeOf(player) * up;
        eyes = isFlat(player) ? face : vec3(eyes.x, std::min(eyes.y, face.y), eyes.z);
    }
    if (player.waterDepth() > 0) eyes.y = std::max(eyes.y, waterSurface + 0.2f);
}
