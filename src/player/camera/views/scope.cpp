// Through the scope of a rifle.
#include "character/character.h"
#include "player/camera/view.h"

// Starts one unit ahead of `gunfire` along the view and slightly above it; without that object
// there is no framing.
std::optional<Framing> scope(Shot& now) {
    const Character& player = now.player;
    if (!looksThroughScope(player) || !player.gunfire) return {};
    vec3 eye = player.gunfire->position() + now.desired.view * vec3(0, 0, 1) + vec3(0, 0.2f, 0);
    // However low the gun is, the eye starts no lower than `rises` above the player's position,
    // counted up to `standing` at most.
    eye.y = std::max(eye.y, player.object().position().y + std::min(now.desired.rises, standing));
    return Framing{.position = now.desired.held(eye), .rotation = now.desired.facing, .fieldOfView = 10};
}
