// The table of a mini-game, from over the player's place: all the others are in the picture.
#include "character/character.h"
#include "core/main_manager.h"
#include "player/camera/view.h"

std::optional<Framing> miniGame(Shot& now) {
    if (now.player.main->MiniGameMode <= 0) return {};
    // Among onlookers the camera is higher than a player who kneels, and looks down by as much more.
    constexpr float across = 2;
    const float kneeling = (now.player.object().position() + now.target.Offset).y + belowEyes(now.player) + 0.12f;
    const float down = glm::degrees(std::atan(std::max(0.f, now.desired.eyes.y - kneeling) / across));
    const vec3 place = now.desired.eyes + yaw(now.look.horizontalAngle) * vec3(0, 0.2f, -0.9f);
    return Framing{
        .position = now.desired.held(place), .rotation = now.desired.facing * euler(down, 0, 0), .playerSolid = 0};
}
