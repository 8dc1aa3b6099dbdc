// Walking and pressing (A), for studies that play.
#pragma once
#include <vector>

#include "character/character.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "player/thumbs.h"

inline void pressA(const Thumbs& thumbs) {
    if (thumbs.device() == "finger") return void(ui::tap("/Canvas/Game/Joypad/PadA"));
    const bool isKey = thumbs.device() == "keys";
    isKey ? input::sendKey("j", true) : input::sendPad("a", true);
    for (int i = 0; i < 5; i++) Engine::frame();
    isKey ? input::sendKey("j", false) : input::sendPad("a", false);
}

/// The next corner on the path to a place.
inline vec3 nextCorner(vec3 here, vec3 to) {
    constexpr float there = 0.2f;
    const std::vector<vec3> way = nav::findPath(here, to).corners;
    size_t next = 1;
    while (next + 1 < way.size() && flatDistance(way[next], here) < there) next++;
    return next < way.size() ? way[next] : to;
}

/// Walks a player along the ground, looking ahead. Steps aside when caught on a corner.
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
    vec3 before_{0};  ///< position half a second ago
    bool isCaught_ = false;
};
