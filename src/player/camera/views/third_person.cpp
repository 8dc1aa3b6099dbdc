// Behind the player's shoulders, as far as walls let the camera: the usual view.
#include "character/character.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "player/camera/collision/camera_room.h"
#include "player/camera/collision/furniture_at_walls.h"
#include "player/camera/view.h"
#include "player/steering.h"
#include "world/rides/public_cars.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"
#include "world/sea.h"

namespace {
struct ThirdPerson {
    CameraRoom room;
    FurnitureAtWalls furniture;
    float bows = 0;  ///< degrees that the camera looks farther down
    int moves = 0;   ///< see `FollowTarget::moves`

    std::optional<Framing> operator()(Shot& now);
    void lookDownAtDiver(const Shot& now, vec3 eye);
};

/// How far from the camera things are seen through: all that stands before the player, but not the own vehicle, tub,
/// quilt, seat or pet.
void lookThrough(const Shot& now, Framing& shown) {
    const Character& player = now.player;
    const vec3 feet = player.object().position(), point = feet + now.target.Offset;
    const float arms = isOffFeet(player) ? 0.75f : player.isDakko == petInArms ? 0.6f : 0.4f;
    float before = player.isMobile ? 3 : (player.isBath || player.isSleep ? 1.2f : arms) * player.titan;
    shown.subject = point;
    if (player.isMobile && now.fight.takesAim() && player.gunTarget) {  // the own machine hides no target either
        shown.subject = player.gunTarget->position();
        before = -before;
    }
    // A machine that the player leans against is nearer than the own arms.
    if (!player.isMobile && player.isDakko < 0 && !isOffFeet(player)) {
        const Hit thing = castRay(point, normalized(shown.position - point), before, seesItems);
        if (thing && !thing.object->isBelow(player.object())) before = std::max(0.f, thing.distance - 0.05f);
    }
    const bool isBehindDoor = player.object().isHidden();  // of a restroom: that stays shut
    const bool isBehindRim = shown.cuts != Camera::uncut && isSunk(feet);
    const float far = glm::distance(shown.position, point) - before;
    shown.through = isBehindDoor || isBehindRim ? 0 : std::max(0.f, far);
    // The ground before a tiny player stays: only what is higher than this thins out.
    constexpr float reach = 0.48f;
    const float high = shown.position.y - feet.y, low = now.target.Offset.y;
    if (low < reach) shown.through *= std::clamp((high - reach) / std::max(high - low, 0.01f), 0.f, 1.f);
}
}  // namespace

/// Over a diver the camera looks down as far as it takes to show the whole body.
void ThirdPerson::lookDownAtDiver(const Shot& now, vec3 eye) {
    constexpr float most = 42, pace = 120;  // degrees; degrees a second
    const Character& player = now.player;
    float wanted = 0;
    if (player.afloat < 0 && player.playerHead) {
        const vec3 way = glm::inverse(yaw(now.look.horizontalAngle)) * (player.playerHead->position() - eye);
        wanted = std::clamp(glm::degrees(std::atan2(-way.y, way.z)) - now.look.verticalAngle, 0.f, most);
    }
    bows = moveTowards(bows, wanted, pace * frameTime);
}

std::optional<Framing> ThirdPerson::operator()(Shot& now) {
    const Character& player = now.player;
    LookInput& look = now.look;
    if (std::exchange(moves, now.target.moves()) != now.target.moves()) room.forget(), bows = 0;
    now.turn.showAddressee(now);
    const vec3 feet = player.object().position(), point = now.target.point();
    // Close to a wall the camera looks over a car, not out of its bonnet.
    const float size = player.isMobile ? vehicles[player.mobileNo].view / usualDistance : player.titan;
    const float shape = screen::size().x / screen::size().y;
    const float halfWidth = glm::degrees(std::atan(std::tan(glm::radians(usualField / 2)) * shape));
    const auto back = [&](float heading) {
        return glm::distance(glideEye(point, euler(look.verticalAngle, heading, 0) * vec3(0, 0, -now.target.distance)),
                             point);
    };
    const float aside = now.fight.stepAside(player, look.horizontalAngle, look.looksRound(),
                                            {.back = back, .usual = now.target.distance, .halfWidth = halfWidth});
    const bool isPulled = pushesStick(player) && player.ay < -std::abs(player.ax);
    constexpr float beforeButtons = 0.42f;  // of half the picture: farther right are the buttons
    Framing shown{.showsPlayer = true};
    shown.position = room.eyeFor({.feet = feet,
                                  .look = feet + now.target.Offset,
                                  .orbit = point + yaw(aside) * (now.desired.orbit - point),
                                  .carried = now.target.carried,
                                  .halfWidth = halfWidth,
                                  .toTheRight = input::playsOnScreen() ? beforeButtons : 1,
                                  .tilt = look.verticalAngle,
                                  .size = size,
                                  .tub = player.isBath || restOf(player) == Pose::ground || player.isSleep ? 1.f : 0.f,
                                  .aims = now.fight.takesAim(),
                                  .isTurned = look.looksRound(),
                                  .isLed = pushesStick(player),
                                  .isPulled = isPulled,
                                  .isAboard = player.isBus && hasDoors(player.busName),
                                  .own = player.isMobile ? player.Mobile : nullptr});
    look.peeks = room.peeks() + aside;
    const float after = now.fight.lookAfter(shown.position, look.horizontalAngle + room.turn() + look.peeks, halfWidth);
    const quat facing = yaw(room.turn() + look.peeks + after) * now.desired.facing;
    if (room.turn() != 0 && isPulled) look.keepAhead(player);
    look.horizontalAngle += room.turn() + (look.looksRound()     ? now.fight.handOver()
                                           : pushesStick(player) ? 0
                                                                 : now.fight.stay());
    // Over somebody tiny the picture is wide enough for the faces of the others.
    constexpr float withFaces = 62;
    const float among = player.titan < 1 ? std::min(now.desired.rises / standing, 1.f) : 0;
    shown.fieldOfView = ridesWheel(player) ? 58 : std::max(room.field(), glm::mix(room.field(), withFaces, among));
    shown.cuts = room.cutaway().cuts();
    shown.pieces = furniture.look(shown.cuts, feet, isOffFeet(player));
    shown.playerSolid = room.solid();
    shown.playerStands = room.stands();
    shown.closeness = room.closeness();
    lookThrough(now, shown);
    if (player.waterDepth() > 0)  // the camera never dives, and rises over players who do
        shown.position.y = std::max(shown.position.y, waterSurface + 0.3f + std::max(-player.afloat, 0.f));
    lookDownAtDiver(now, shown.position);
    shown.rotation = facing * euler(bows, 0, 0);
    return shown;
}

CameraView thirdPerson() { return ThirdPerson(); }
