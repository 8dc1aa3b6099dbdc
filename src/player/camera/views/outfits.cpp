// The player from before, while choosing what to wear: beside the window with the clothes, or at the own locker.
#include "character/everybody.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/render/screen.h"
#include "player/camera/view.h"
#include "ui/looks_buttons.h"

std::optional<Framing> outfits(Shot& now) {
    constexpr vec3 up{0, 1, 0};
    const Character& player = now.player;
    const bool atWindow = player.main->pause && choosesLooks();
    const bool atLocker = player.lockerWindow && player.myLocker && !now.look.usesSticks(player);
    if (Main::vr != Main::usualView || !(atWindow || atLocker)) return {};
    constexpr float usual = 3, enough = 2.3f;
    const float toTheRight = atWindow ? 0.62f : 0;
    const float away = usual * sizeOf(player);
    const vec3 feet = player.object().position(), face = facePoint(player), middle = (face + feet) / 2.f;
    const vec3 higher = (face - middle) * up;                                       // over the backs of chairs
    const vec3 before = (atWindow ? player.object() : *player.myLocker).forward();  // there the player spins round
    vec3 best = middle;
    float most = 0;
    for (float turn : {0.f, 40.f, -40.f, 80.f, -80.f, 130.f, -130.f, 180.f}) {
        const vec3 eye = glideWide(middle, middle + yaw(turn) * before * away + higher);
        const vec3 side = normalized(glm::cross(up, middle - eye)) * 0.25f * sizeOf(player);
        float worth = glm::distance(eye, middle);
        if (atWindow && (!seesFace(eye, face + side) || !seesFace(eye, face - side))) worth -= away / 2;
        if (worth > most + 0.1f) most = worth, best = eye;
        if (!atWindow || most > enough * player.titan) break;  // from the side the locker's door would hide the player
    }
    if (glm::distance(best, middle) < 1) return {};
    const float fieldOfView = atWindow ? 40 : 52;  // wider between two rows of lockers
    const float half = std::tan(glm::radians(fieldOfView / 2)), shape = screen::size().x / screen::size().y;
    const float down = glm::degrees(std::atan2(best.y - middle.y, flatDistance(best, middle)));
    const float heading = yawOf(middle - best) - glm::degrees(std::atan(toTheRight * half * shape));
    return Framing{.position = best,
                   .rotation = euler(down, heading, 0),
                   .fieldOfView = fieldOfView,
                   .showsPlayer = true,
                   .playerStands = true};
}
