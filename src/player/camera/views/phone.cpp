// Through the phone's camera, and the selfie.
#include "ui/phone.h"

#include "character/bystanders.h"
#include "character/character.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "player/camera/view.h"

std::optional<Framing> phone(Shot& now) {
    if (!isCameraUp(*now.player.main) || now.player.main->selfieMode) return {};
    const DesiredPose& pose = now.desired;
    const float own = now.player.object().position().y + phoneHeight * sizeOf(now.player);
    const vec3 eyes(pose.eyes.x, std::max(pose.eyes.y, own + pose.overGiants), pose.eyes.z);
    return Framing{
        .position = pose.held(eyes + pose.view * vec3(0, 0, 0.3f)), .rotation = pose.facing, .isPhoto = true};
}

/// From an arm's length, and never lower than the face. A player who lies holds the phone above the face, and nearer.
/// A small player holds it up between the own face and those of others.
std::optional<Framing> selfie(Shot& now) {
    if (!isCameraUp(*now.player.main)) return {};
    constexpr float overHips = 35, fromAbove = 75, near = 0.65f, aboveFaces = 0.15f;
    const Character& player = now.player;
    const DesiredPose& pose = now.desired;
    const bool lies = isFlat(player), stands = !lies && !isBentLow(player);
    const float others = player.object().position().y + pose.rises - aboveFaces;
    const float taller = stands ? std::max(0.f, others - pose.eyes.y) : 0;
    const float least = lies ? fromAbove : stands ? 0 : overHips * std::min(pose.rises / standing, 1.f);
    const quat view = euler(std::max(now.look.verticalAngle, least), now.look.horizontalAngle + 180, 0);
    const float arm = (lies ? near : 1) * player.titan + 0.5f * taller;
    const vec3 place = pose.eyes + 0.3f * taller * vec3(0, 1, 0) - view * vec3(0, 0, arm);
    return Framing{.position = pose.held(place), .rotation = view, .isPhoto = true};
}
