/*
 * Turns a walking direction and a turning speed into input events for the chosen device. What keys
 * and fingers hold is kept in down_ between calls, so only a later push with zeros lets go; stick
 * axes are sent afresh each time.
 */
#include "player/thumbs.h"

#include <utility>

#include "engine/input/input.h"
#include "engine/render/screen.h"

void Thumbs::push(vec2 walk, float turn) {
    if (device_ == "keys") {
        constexpr float slant = 0.35f;  // keys only allow eight directions
        // A walk of (0.7, 0.7) holds both w and d, (0.9, 0.3) only d.
        const std::pair<const char*, bool> keys[] = {{"w", walk.y > slant},  {"s", walk.y < -slant},
                                                     {"d", walk.x > slant},  {"a", walk.x < -slant},
                                                     {"right", turn > 0.3f}, {"left", turn < -0.3f}};
        for (const auto& [key, down] : keys)
            if (std::exchange(down_[key], down) != down) input::sendKey(key, down);
    } else if (device_ == "finger") {
        drag(8, {0.2f, 0.7f}, walk);
        drag(7, {0.7f, 0.5f}, {turn, 0});
    } else {
        // Lengths above 0 and up to 1 land between 0.2 and 1, so 0.5 becomes 0.6; zero stays zero
        // and is never divided by.
        const auto beyondDeadMiddle = [](vec2 how) {
            return how == vec2(0) ? how : how * (0.2f / glm::length(how) + 0.8f);
        };
        walk = beyondDeadMiddle(walk);
        input::sendAxis("left x", walk.x), input::sendAxis("left y", walk.y);
        input::sendAxis("right x", beyondDeadMiddle({turn, 0}).x);
    }
}

/// Moves a finger away from its resting place, which is given as a share of the screen.
void Thumbs::drag(int finger, vec2 share, vec2 how) {
    using Phase = input::Finger::Phase;
    const vec2 window = screen::size(), rest = share * window;
    bool& down = down_[std::to_string(finger)];
    if (how == vec2(0)) {
        if (std::exchange(down, false)) input::sendFinger(finger, Phase::ended, rest);
        return;
    }
    if (!std::exchange(down, true)) input::sendFinger(finger, Phase::began, rest);
    // The tighter side decides: 1920 by 1080 gives 150, 1920 by 720 only 100.
    const float rim = 100 * std::min(window.x / 1280, window.y / 720);
    input::sendFinger(finger, Phase::moved, rest + vec2(how.x, -how.y) * rim);
}
