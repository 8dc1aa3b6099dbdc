// Whoever plays in a study: thumbs on a gamepad, on keys or on the screen, and feet that find their way.
#pragma once
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "character/character.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/render/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

/// The thumbs of whoever plays.
class Thumbs {
public:
    explicit Thumbs(std::string device) : device_(std::move(device)) {}
    /// Left stick: which way, as seen from the eye; right stick: how fast it turns.
    void push(vec2 walk, float turn) {
        if (device_ == "keys") {
            constexpr float slant = 0.35f;  // eight ways
            const std::pair<const char*, bool> keys[] = {{"w", walk.y > slant},  {"s", walk.y < -slant},
                                                         {"d", walk.x > slant},  {"a", walk.x < -slant},
                                                         {"right", turn > 0.3f}, {"left", turn < -0.3f}};
            for (const auto& [key, down] : keys)
                if (std::exchange(down_[key], down) != down) input::sendKey(key, down);
        } else if (device_ == "finger") {
            drag(8, {0.2f, 0.7f}, walk);
            drag(7, {0.7f, 0.5f}, {turn, 0});
        } else {
            input::sendAxis("left x", walk.x), input::sendAxis("left y", walk.y);
            input::sendAxis("right x", turn);
        }
    }
    void pressA() const {
        if (device_ == "finger") return void(ui::tap("/Canvas/Game/Joypad/PadA"));
        const bool isKey = device_ == "keys";
        isKey ? input::sendKey("j", true) : input::sendPad("a", true);
        for (int i = 0; i < 5; i++) Engine::frame();
        isKey ? input::sendKey("j", false) : input::sendPad("a", false);
    }

private:
    void drag(int finger, vec2 share, vec2 how) {
        using Phase = input::Finger::Phase;
        const vec2 rest = share * screen::size();
        bool& down = down_[std::to_string(finger)];
        if (how == vec2(0)) {
            if (std::exchange(down, false)) input::sendFinger(finger, Phase::ended, rest);
            return;
        }
        if (!std::exchange(down, true)) input::sendFinger(finger, Phase::began, rest);
        const float rim = 100 * std::min(screen::size().x / 1280, screen::size().y / 720);
        input::sendFinger(finger, Phase::moved, rest + vec2(how.x, -how.y) * rim);
    }

    std::string device_;
    std::map<std::string, bool> down_;
};

/// Where the way to a place leads next.
inline vec3 nextCorner(vec3 here, vec3 to) {
    constexpr float there = 0.2f;
    const std::vector<vec3> way = nav::findPath(here, to).corners;
    size_t next = 1;
    while (next + 1 < way.size() && flatDistance(way[next], here) < there) next++;
    return next < way.size() ? way[next] : to;
}

/// Walks along the ground, and looks where it goes. Whoever is caught on a corner steps aside.
class Feet {
public:
    void walkTowards(const Character& player, vec3 to, Thumbs& thumbs) {
        const vec3 here = player.object().position();
        if (frameNumber() % 30 == 0) {
            isCaught_ = !isCaught_ && flatDistance(here, before_) < 0.2f;
            before_ = here;
        }
        float aside = angleBetween(yawOf(player.cameraTransform->forward()), yawOf(nextCorner(here, to) - here));
        if (isCaught_) aside += frameNumber() / 60 % 2 ? 80 : -80;
        const float pace = flatDistance(here, to) < 1 ? 0.6f : 1;
        thumbs.push(pace * vec2(std::sin(glm::radians(aside)), std::cos(glm::radians(aside))),
                    std::abs(aside) < 8 ? 0 : std::clamp(aside / 40, -1.f, 1.f));
    }

private:
    vec3 before_{0};  ///< half a second ago
    bool isCaught_ = false;
};
