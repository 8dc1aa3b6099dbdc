// Through the player's eyes: by the setting, or with a camera distance of 0.
#include "character/bystanders.h"
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "player/camera/view.h"

namespace {
constexpr vec3 up{0, 1, 0};

Framing throughEyes(const Shot& now, const quat& view) {
    const Character& player = now.player;
    // The camera looks up a little, or the player's chest would fill the picture. A low player doesn't look up.
    const quat level = isBentLow(player) ? view : view * euler(-10, 0, 0);
    const vec3 head = player.playerHead->position(), at = player.object().position();
    // A rifle's stock lies at the cheek: the camera looks past it, over the barrel.
    const vec3 brow = Main::isGunUse && !player.isMobile ? vec3(-0.13f, 0.17f, 0.12f) : vec3(0, 0.05f, 0.12f);
    const vec3 neck(at.x, head.y, at.z), reach = head + view * brow - neck;
    const float length = glm::length(reach);
    // Before a wall the camera goes back and up, out of the head.
    constexpr float face = 0.14f, crown = 0.45f;
    const Hit wall = length > 0 ? castSphere(neck, reach / length, face, length, seesStandard) : Hit{};
    const float share = wall ? wall.distance / length : 1;
    const vec3 eye = neck + reach * share + up * (crown * (1 - share));
    const float higher = std::max(0.f, at.y + std::min(now.desired.rises, standing) - eye.y);
    return {.position = glideEye(eye, up * higher), .rotation = level, .fieldOfView = 52};
}
}  // namespace

std::optional<Framing> firstPerson(Shot& now) {
    Character& player = now.player;
    if (!player.main->env1.Fps) return {};
    // A player on foot turns with the view. Otherwise the view turns with the player.
    const bool isFree = !player.isMobile && !player.wait && !player.freeze && !player.object().parent();
    if (now.look.stick.x == 0 || Main::vr == Main::gogglesView)
        now.look.horizontalAngle = player.object().angles().y;
    else if (isFree)
        player.object().setRotation(yaw(now.look.horizontalAngle));
    return throughEyes(now, euler(now.look.verticalAngle, now.look.horizontalAngle, 0));
}

std::optional<Framing> withoutDistance(Shot& now) {
    if (now.player.main->cameraDistance != 0) return {};
    return throughEyes(now, now.desired.facing);
}
