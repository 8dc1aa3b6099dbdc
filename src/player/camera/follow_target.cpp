#include "player/camera/follow_target.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/camera/collision/cutaway.h"
#include "player/camera/fight_view.h"
#include "player/steering.h"
#include "ui/phone.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"

namespace {
constexpr vec3 up{0, 1, 0};

/// True also in pools where nobody swims, as at the end of the water slides.
bool isInPool(const Character& who) {
    return who.inWater || (isSunk(who.object().position()) && !who.inBasement && !who.isBath && !who.isMobile);
}
}  // namespace

float belowEyes(const Character& player) { return 0.3f * std::min(player.titan, 1.f); }

const Character& bearerOrSelf(const Character& player) {
    const Ref<Character> carrier = person(player.isDakkoed);
    return carrier && carrier->playerHead ? *carrier : player;
}

bool ridesWheel(const Character& player) { return player.isBus && player.busName == "FerrisWheel"; }

float hasteOf(const Character& player) { return isSteered(bearerOrSelf(player)) ? 1 : std::max(1.f, Main::speed4); }

/// Metres up to a ceiling over this point. While the point stays where it is, this looks only now and then.
float FollowTarget::roomAbove(vec3 place, float reach) {
    constexpr float step = 0.05f;
    constexpr long often = 6;
    if (frameNumber() % often == 0 || glm::distance(place, measuredAt_) > step) {
        measuredAt_ = place;
        const Hit ceiling = castRay(place, up, reach);
        ceiling_ = ceiling ? ceiling.distance : reach;
    }
    return std::min(ceiling_, reach);
}

FollowTarget::Wish FollowTarget::wish(const Character& player, const FightView& fight, vec3 right) {
    const Main& main = *player.main;
    const EnvData& settings = main.env1;
    const Character& leader = bearerOrSelf(player);
    const vec3 head = leader.playerHead->position() - leader.object().position();
    const float speed = settings.cameraSpeed;
    const bool isEyeView = isCameraUp(main) || main.MiniGameMode > 0;
    Wish wish{std::clamp(speed * 70, 14.f, 105.f), usualDistance * main.cameraDistance / 4,
              head - belowEyes(player) * up};
    // Players who lie are seen from above, not from the ground.
    wish.offset.y = std::max(wish.offset.y, 0.55f * std::min(player.titan, 1.f));
    // From the water the camera looks over the rim of the pool. A phone stays before the face.
    const bool isAtSea = player.waterDepth() > 0 && !player.inWater;
    if ((isAtSea || isInPool(player)) && !isEyeView)
        wish.offset.y = std::max(wish.offset.y, (isAtSea ? 0 : 0.22f) - player.object().position().y);
    // Under a low ceiling the camera looks a little lower, which leaves room behind.
    constexpr float headroom = 1.1f, lower = 0.3f;
    const float room = roomAbove(player.object().position() + wish.offset, headroom);
    wish.offset.y -= std::min(headroom - room, lower * player.titan);
    if (isEyeView) wish.speed = std::clamp(speed * 30, 6.f, 45.f);
    const float size = player.titan == 0.3f ? 0.5f : player.titan;
    if (fight.looksPast()) wish.offset += 0.5f * size * right;
    if (fight.takesAim()) {
        wish.speed = std::clamp(speed * 45, 9.f, 67.5f);
        wish.distance = 2.5f;
        if (main.isSniper)
            wish.speed = std::clamp(speed * 8, 1.6f, 12.f);
        else if (settings.aim)
            wish.distance = 3, wish.offset = head + 0.4f * up;
        else {
            constexpr float higher = 0.16f;  // so near, the player's head would be behind the status line
            wish.offset += fight.beside(player, right, size, wish.distance) * right + higher * size * up;
        }
    }
    if (ridesWheel(player)) {  // over the shoulder, and before the wheel's arms, which would hide the player
        constexpr float between = 1.1f;
        wish.distance = between;
        if (!isEyeView) wish.offset += 0.42f * right + 0.6f * up;
    }
    if (main.inAttack)
        wish.offset.y = std::max(wish.offset.y, Offset.y);  // swinging a bat lowers the head for a moment
    if (Main::vr == Main::gogglesView) wish.distance = 2;
    if (main.inBatterBox) {  // beside the batter, who would hide the pitcher, and before the posts of the backstop
        wish.distance = 3.6f;
        wish.offset += 0.8f * size * right;
    }
    if (player.isMobile) wish.distance = std::max(wish.distance, vehicles[player.mobileNo].view);
    if (settings.Fps) {
        wish.distance = 0.5f;
        wish.offset = head + 0.1f * player.object().forward();
    }

    wish.distance *= size;
    if (player.isMobile) wish.distance = std::min(wish.distance, 10.f);
    if (main.cameraEffect != 0) wish.distance = main.cameraEffect;
    return wish;
}

/// Steps aboard are followed softly, but not the ride itself: passengers stay in the picture at any speed. While they
/// sit, the view turns with the ride, so that they still see the friends opposite.
void FollowTarget::rideAlong(const Character& player, LookInput& look) {
    const ObjectRef now = player.isBus ? carrierOf(player) : nullptr;
    const float faces = now ? yawOf(now->forward()) : 0;
    const bool isSame = now && now == carrier_;
    carried = isSame ? now->toWorld(placeAboard_) - before_ : vec3(0);
    const bool satThere = std::exchange(satAboard_, now && player.isSitdown);  // on sitting down the view looks ahead
    if (isSame && satThere && satAboard_) look.horizontalAngle += angleBetween(carrierFaces_, faces);
    carrier_ = now, carrierFaces_ = faces;
    if (now) placeAboard_ = now->toLocal(player.object().position());
    feet += carried;
}

void FollowTarget::follow(const Character& player, const Wish& wish, LookInput& look) {
    constexpr float stepRate = 7;     // how fast the camera follows the player's steps, a second
    constexpr float calmRate = 4;     // and the head within the body
    constexpr float leapView = 0.3f;  // metres by which jumps and falls may leave the camera behind
    const vec3 now = bearerOrSelf(player).object().position();
    const bool hasHull = player.isMobile && vehicles[player.mobileNo].kind != Vehicle::cycle;
    bool atOnce = !std::exchange(inHull_, hasHull) && hasHull;  // the camera doesn't fly out through the roof
    const bool isFaced = look.takeFaced();
    if (isNew_ || glm::distance(now, before_) > 2) {  // the player was moved elsewhere
        if (!isFaced) look.horizontalAngle = player.object().angles().y;
        look.verticalAngle = isCameraUp(*player.main) ? 0 : usualTilt;
        const bool isFirstGame = isNew_ && player.main->env1.playCount == 1;
        if (isFirstGame) look.horizontalAngle = towardsSchool, look.verticalAngle = 2;  // the face before the school
        atOnce = true;
    }
    if (atOnce) {
        feet = now, Offset = wish.offset, distance = wish.distance;
        isNew_ = false;
        moves_++;
    }
    before_ = now;
    const bool isTaken = isDriving(player) || player.freeze;  // the ski lift is faster than any feet
    const float rate = Main::vr == Main::gogglesView ? 15 : isTaken ? 25 : stepRate * hasteOf(player);
    feet = blend(feet, now, frameTime * rate);
    feet.y = std::clamp(feet.y, now.y - leapView, now.y + leapView);
    Offset = blend(Offset, wish.offset, frameTime * calmRate);
    distance = blend(distance, wish.distance, frameTime * calmRate);
}
