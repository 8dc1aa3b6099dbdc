// Frees a player who is stuck between things.
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/steering.h"

namespace {
/// True if the player can't move in any direction.
bool isWedged(const Character& player) {
    constexpr float step = 0.25f;
    const Mover& body = *player.cc;
    if (!body.fits(body.height)) return true;
    const vec3 middle = player.object().position() + vec3(0, body.height / 2, 0);
    // The sphere is slimmer than the body, and the extra 0.2 of the radius makes up for it: its
    // front gets one step beyond the body's own edge. One free heading out of eight is enough.
    for (float turn = 0; turn < 360; turn += 45)
        if (!castSphere(middle, yaw(turn) * vec3(0, 0, 1), 0.8f * body.radius, step * player.titan + 0.2f * body.radius,
                        seesStandard | seesItems))
            return false;
    return true;
}

// Tries places on the navigation mesh round the player. The body really moves to each one, because
// isWedged measures from where it stands.
void workFree(Character& player) {
    Object& body = player.object();
    const vec3 from = body.position();
    const bool isFree = tryAround(from, {0, 0, 1}, {0.6f, 6, 0.4f}, [&](vec3 at) {
        vec3 place;
        if (!nav::nearest(at, 0.3f, place)) return false;
        body.setPosition(place);
        return !isWedged(player);
    });
    // The last place tried was no better, so the body must go back.
    if (!isFree) body.setPosition(from);
}
}  // namespace

void helpOutOfCorner(Character& player) {
    constexpr int patience = 4;
    constexpr float step = 0.1f;
    static int tries = 0;  // seconds
    static vec3 at(0);
    const bool tried = isSteered(player) && player.cc && player.cc->enabled() && pushesStick(player) &&
                       !isOffFeet(player) && !player.object().parent();
    // Updated in every call, even without a push, so that the distance is always that since the
    // last call.
    const vec3 before = std::exchange(at, player.object().position());
    const bool gotOn = glm::distance(before, at) > step * player.titan;
    // Only four calls in a row with a push and no headway lead to the costlier check.
    tries = tried && !gotOn ? tries + 1 : 0;
    if (tries < patience) return;
    tries = 0;
    if (isWedged(player)) workFree(player);
}
