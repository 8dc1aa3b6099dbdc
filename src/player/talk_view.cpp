// What the player sees beside a window: two who talk, and itself in other clothes.
#include "character/everybody.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"
#include "engine/render/screen.h"
#include "player/camera/collision/eye_ways.h"
#include "player/steering.h"
#include "player/tps_camera.h"
#include "social/conversations.h"
#include "social/talk_window.h"
#include "ui/looks_buttons.h"
#include "ui/phone.h"

namespace {
constexpr vec3 up{0, 1, 0};

/// As far back as nothing stands between the eye and what is beside the two: no door's post, and no corner.
vec3 wholeView(vec3 middle, vec3 eye) {
    constexpr float beside = 1;
    const vec3 back = eye - middle, side = normalized(glm::cross(up, back)) * beside;
    float share = 1;
    for (float aside : {-1.f, -0.5f, 0.5f, 1.f}) {
        const vec3 from = glideEye(middle, side * aside), way = eye - from;
        const float length = glm::length(way);
        if (const Hit post = length > 0 ? castRay(from, way / length, length) : Hit{})
            share = std::min(share, post.distance / length);
    }
    return middle + back * share;
}

/// Here nothing thins out before a face: neither walls, cupboards and machines nor a door's leaf may stand there.
bool isInView(vec3 eye, vec3 face) {
    return isWayFree(eye, face, {}) && !lineBlocked(face, eye, seesItems | seesEffects);
}
/// The view from before the talk. If the player's head would hide the partner there, it moves aside, to the side from
/// which the talk was seen.
float pastShoulder(const Character& player, const Character& partner, float before, float seen) {
    constexpr float aside = 35;
    const float there = yawOf(partner.object().position() - player.object().position());
    return std::abs(angleBetween(there, before)) < aside ? there + std::copysign(aside, angleBetween(there, seen))
                                                         : before;
}
}  // namespace

bool TPSCamera::hasAnswered(const Character& player) const {
    constexpr float elsewhere = 5;  // one of them has gone there by the menu
    if (movesOn() || Main::isGunUse || isCameraUp(*main) || !isAlive(*listener)) return true;
    if (apart(player, *listener) > elsewhere * spaceBetween(player, *listener)) return true;
    const bool embrace = player.freeze && listener->freeze;
    constexpr float brief = 5;  // an answer that is read after the two are free again
    const bool speaks = !listener->fukidasi->text().empty() && listener->ballonTalkTimer <= brief;
    return !embrace && !speaks && !(listener->isCommunicate && listener->talk == talkNo);
}

/// Both faces are seen, if there is room for that: beside the window with all there is to say, and until the other one
/// has finished its answer.
bool TPSCamera::talk(Shot& now) {
    const Character& player = *now.player;
    const bool chooses = isTalkWindowOpen(player);
    if (Ref<Character> partner = chooses ? partnerOf(player) : nullptr) {
        if (!listener) aside = 1;
        listener = partner, talkNo = partner->talk;
    } else if (listener && hasAnswered(player)) {
        // Whoever walks on goes by what it sees: the picture doesn't turn about below its thumb.
        constexpr float about = 90;
        const float seen = yawOf(object().forward());
        if (pushesStick(player) && std::abs(angleBetween(horizontalAngle, seen)) > about) horizontalAngle = seen;
        if (!movesOn() && apart(player, *listener) < farthestTalk)
            horizontalAngle = pastShoulder(player, *listener, horizontalAngle, seen);
        listener = nullptr;
    }
    if (!listener || Main::vr != Main::usualView) return false;
    aside = blend(aside, float(chooses), 4 * frameTime);
    constexpr float tooNear = 1.5f, usual = 3.2f;
    const vec3 face = facePoint(player), others = facePoint(*listener);
    // With a giant, or somebody tiny, one face is far above the other; who walks off is called back from farther away.
    const float away =
        std::max({usual, 1 + 3 * std::abs(face.y - others.y), usual + 0.9f * (flatDistance(face, others) - 1)});
    const vec3 middle = (face + others) / 2.f, back = normalized({face.x - others.x, 0, face.z - others.z});
    vec3 best = middle;
    float most = 0;
    bool isWhole = false;
    constexpr float closeBy = 1.3f, besideWindow = 16;  // metres; degrees between the two
    const bool areApart = flatDistance(face, others) > closeBy;
    for (float turn : {-50.f, 50.f, -80.f, 80.f, -105.f, 105.f, -130.f, 130.f, -25.f, 25.f}) {
        constexpr float hidden = 1.5f, hair = 0.15f, overShoulder = 25;
        // With a wall on either side, as in a doorway, there is room behind the player only.
        if (std::abs(turn) == overShoulder && isWhole) break;
        const vec3 eye = wholeView(middle, glideEye(middle, yaw(turn) * back * away));
        const bool fits = !areApart || std::abs(angleBetween(yawOf(face - eye), yawOf(others - eye))) < besideWindow;
        float worth = glm::distance(eye, middle);
        if (!fits) worth -= hidden;
        if (worth <= most + 0.1f) continue;
        const bool seesPlayer = isInView(eye, face + back * hair), seesOther = isInView(eye, others - back * hair);
        if (!seesPlayer && !seesOther) continue;
        if (!seesPlayer || !seesOther) worth -= hidden;  // by a pillar, along the windows
        if (worth > most + 0.1f) most = worth, best = eye, isWhole = fits && glm::distance(eye, middle) >= tooNear;
    }
    if (glm::distance(best, middle) < tooNear) return false;
    cam->fieldOfView = 40;
    cam->through = 0;
    orbits = true;
    // Beside the window the two stand in the left third, above the middle.
    const float half = std::tan(glm::radians(cam->fieldOfView / 2)), shape = screen::size().x / screen::size().y;
    const float toTheRight = glm::degrees(std::atan(0.62f * half * shape)),
                low = glm::degrees(std::atan(0.3f * half * usual / away));
    const float heading = yawOf(face - best) + angleBetween(yawOf(face - best), yawOf(others - best)) / 2;
    return place(best, euler(low * aside, heading + toTheRight * aside, 0));
}

/// From before, while one chooses what to wear: in the right part of the picture beside that window, or at the own
/// locker until one looks round.
bool TPSCamera::looks(Shot& now) {
    const Character& player = *now.player;
    const bool atWindow = main->pause && choosesLooks();
    const bool atLocker = player.lockerWindow && player.myLocker && !movesOn();
    if (Main::vr != Main::usualView || !(atWindow || atLocker)) return false;
    listener = nullptr;  // who still answers would stand before the clothes, and now thins out like others
    constexpr float usual = 3, enough = 2.3f;
    const float toTheRight = atWindow ? 0.62f : 0;
    const float away = usual * sizeOf(player);
    const vec3 feet = player.object().position(), face = facePoint(player), middle = (face + feet) / 2.f;
    const vec3 higher = (face - middle) * up;                                       // over the backs of chairs
    const vec3 before = (atWindow ? player.object() : *player.myLocker).forward();  // there it spins in new clothes
    vec3 best = middle;
    float most = 0;
    for (float turn : {0.f, 40.f, -40.f, 80.f, -80.f, 130.f, -130.f, 180.f}) {
        const vec3 eye = wholeView(middle, middle + yaw(turn) * before * away + higher);
        const vec3 side = normalized(glm::cross(up, middle - eye)) * 0.25f * sizeOf(player);
        float worth = glm::distance(eye, middle);
        if (atWindow && (!isInView(eye, face + side) || !isInView(eye, face - side))) worth -= away / 2;
        if (worth > most + 0.1f) most = worth, best = eye;
        if (!atWindow || most > enough * player.titan) break;  // aside is the locker's door
    }
    if (glm::distance(best, middle) < 1) return false;
    cam->fieldOfView = atWindow ? 40 : 52;  // between two rows of lockers
    cam->through = 0;
    orbits = true;
    const float half = std::tan(glm::radians(cam->fieldOfView / 2)), shape = screen::size().x / screen::size().y;
    const float down = glm::degrees(std::atan2(best.y - middle.y, flatDistance(best, middle)));
    return place(best, euler(down, yawOf(middle - best) - glm::degrees(std::atan(toTheRight * half * shape)), 0));
}
