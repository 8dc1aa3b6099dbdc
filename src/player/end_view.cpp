// What the player sees when it has fallen or is caught.
#include "character/character.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "engine/render/camera.h"
#include "player/camera/collision/eye_ways.h"
#include "player/tps_camera.h"
#include "world/rides/rides.h"

namespace {
constexpr vec3 up{0, 1, 0};
}

/// How far back the eye can go at the game's end.
float TPSCamera::freeBehind(vec3 middle, float tilt, float heading, float away) {
    return glm::distance(glideEye(middle + 0.3f * up, euler(tilt, heading, 0) * vec3(0, 0, -away)), middle);
}

/// Nobody who lies there is looked at from the feet, nor from so near that one sees little else.
void TPSCamera::goRoundFallen(const Character& player, float away) {
    constexpr float beside = 100, pace = 90;  // degrees, and in a second
    constexpr float enough = 2.2f, fromFeet = 1;
    if (!player.isDead || player.isNoRagDoll || !player.playerHead || !player.playerHipmaster) return;
    const vec3 length = player.playerHead->position() - player.playerHipmaster->position();
    if (flatDistance(length, vec3(0)) < 0.25f) return;  // still falling
    auto worth = [&](float turn) {
        const float heading = horizontalAngle + turn;
        const bool seesSoles = std::abs(angleBetween(yawOf(length), heading)) < beside;
        return std::min(freeBehind(scene, verticalAngle, heading, away), enough) - (seesSoles ? fromFeet : 0);
    };
    if (stick != vec2(0)) around = 0;
    if (stick == vec2(0) && around == 0 && worth(0) < enough) {
        float best = worth(0) + 0.2f;
        for (float turn = 15; turn <= 180; turn += 15)
            for (float side : {turn, -turn})
                if (const float found = worth(side); found > best) best = found, around = side;
    }
    horizontalAngle += takeTurn(around, pace);
}

/// Whoever fell or was caught, and whoever did it; the stick still looks round.
bool TPSCamera::ending(Shot& now) {
    const Character& player = *now.player;
    const bool ends = player.isDead || Main::isGameOver, begins = ends && !over;
    if (!ends && over) verticalAngle = usualTilt, face(player.object().angles().y);  // play goes on, and it looks ahead
    over = ends;
    if (!ends || Main::vr != Main::usualView) return false;
    constexpr float far = 7, nearest = 3.4f, breast = 0.4f, tilt = 20, above = 11;  // the words are below them
    // Whoever is caught bows, and is no lower than that.
    const vec3 self = player.isDead && player.playerHipmaster ? player.playerHipmaster->position()
                      : player.playerHead                     ? player.playerHead->position() - breast * up
                                                              : facePoint(player) - breast * up;
    const Ref<Character> by = person(player.endedBy);
    const bool isHere = by && by != now.player && !by->isExit && glm::distance(self, by->object().position()) < far;
    const vec3 others = isHere ? facePoint(*by) - breast * up : self, middle = (self + others) / 2.f;
    const float away = nearest + 0.8f * glm::distance(self, others);
    listener = isHere ? by : nullptr;  // who doesn't thin out
    if (begins) {                      // from the side with the most room, both beside each other
        const float along = isHere ? yawOf(others - self) : horizontalAngle + 90;
        constexpr float knee = 0.5f, hidden = 1.5f, behind = 50;
        float most = -100;  // however little room there is, one of them is the best
        for (float turn : {-90.f, 90.f, -60.f, 60.f, -120.f, 120.f, -30.f, 30.f, -150.f, 150.f, 180.f}) {
            float free = freeBehind(middle, tilt, along + turn, away);
            const vec3 eye = middle + 0.3f * up + euler(tilt, along + turn, 0) * vec3(0, 0, -free);
            for (const vec3& feet : {player.object().position(), isHere ? by->object().position() : eye - knee * up})
                if (!isWayFree(eye, feet + knee * up, {})) free -= hidden;  // it would look over a shelf
            if (!player.isDead && std::abs(angleBetween(along + turn, yawOf(player.object().forward()))) < behind)
                free -= hidden;  // nobody who bows is looked at from there
            if (free > most + 0.3f) {
                most = free;
                horizontalAngle = along + turn;
            }
        }
        endsAt = horizontalAngle;
        verticalAngle = tilt;
        scene = middle;
        around = 0;
    }
    isHeldOver = (begins || isHeldOver) && stick != vec2(0);
    if (isHeldOver) horizontalAngle = endsAt, verticalAngle = tilt;  // that was aimed in the fight
    if (const ObjectRef car = carrierOf(player)) {
        const vec3 at = car->position();
        if (!begins) scene += at - carAt;
        carAt = at;
    }
    constexpr float behind = 0.6f;  // who falls from high up doesn't fall out of the picture
    scene = blend(scene, middle, 3 * frameTime);
    scene.y = std::clamp(scene.y, middle.y - behind, middle.y + behind);
    // The stick turns no further than to a wall: from there one would see the back of a head, and nothing else.
    constexpr float headAway = 2.2f;
    auto room = [&](float heading) { return freeBehind(scene, verticalAngle, heading, away); };
    if (stick != vec2(0) && room(horizontalAngle) < std::min(headAway, room(endsAt))) horizontalAngle = endsAt;
    goRoundFallen(player, away);
    endsAt = horizontalAngle;
    const quat view = euler(verticalAngle, horizontalAngle, 0);
    const vec3 eye = glideEye(scene + 0.3f * up, view * vec3(0, 0, -away));
    cam->fieldOfView = 46;
    cam->subject = scene;
    cam->through = std::max(0.f, glm::distance(eye, scene) - 1.5f);
    orbits = true;
    return place(eye, view * euler(above, 0, 0));
}
