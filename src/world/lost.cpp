#include "world/lost.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "character/water.h"
#include "combat/bodies.h"
#include "engine/base/log.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "npc/requests.h"
#include "world/rides/vehicles.h"

namespace {
constexpr float lowest = -0.5f;  // of all places where one can be, but for the sea and what has a floor of its own

bool hasGroundBelow(vec3 at) {
    constexpr float knee = 0.3f, deep = 100;
    return bool(castRay(at + vec3(0, knee, 0), {0, -1, 0}, deep, seesStandard));
}

/// The floor right above it, in a house, too; else the ground above, or the nearest to it.
bool findGround(vec3 at, vec3& ground) {
    constexpr float nearFloor = 2;
    if (nav::nearest(at, nearFloor, ground)) return true;
    const Hit above = castRay({at.x, 200, at.z}, {0, -1, 0}, 400, seesStandard);
    return (above && nav::nearest(above.point, 4, ground)) || nav::nearest({at.x, 0, at.z}, 40, ground);
}

void bringBack(Character& who) {
    const vec3 at = who.object().position();
    vec3 ground;
    if (at.y > lowest || who.object().parent() || who.inSeaWater(who.no) || hasGroundBelow(at)) return;
    if (!findGround(at, ground)) return;
    logNote(Character::getName(who.no) + " was under the ground");
    setFree(who);
    putAt(who, ground);
}

/// Whoever rode into the sea may ride out again: only behind the player's back it is washed ashore.
bool waitsInSea(vec3 at) {
    constexpr float near = 20;
    const Ref<Character> player = person(Character::playerNo);
    return player && at.z < seaBegins && hasGroundBelow(at) && flatDistance(player->object().position(), at) < near;
}

/// One that is parked. Where people can't walk, it isn't on a street either.
void bringBack(Object& vehicle) {
    constexpr float near = 2.5f, drop = 0.8f;
    const vec3 at = vehicle.position();
    vec3 ground;
    if (at.y > lowest || waitsInSea(at) || nav::nearest(at, near, ground) || !findGround(at, ground)) return;
    vehicle.setPosition(ground + vec3(0, drop, 0));
    if (const Ref<Mover> wheels = vehicle.get<Mover>()) wheels->setEnabled(true);  // until it stands
}

/// Held, though nobody and nothing holds it; or where no way leads on, such as a roof.
bool isForgotten(const Character& who) {
    if (isSteered(who) || isKept(who) || isCaptive(who) || isAsleep(who) || !who.isNoRagDoll || who.isCommunicate ||
        who.isMobile || who.strapped || who.object().parent())
        return false;
    constexpr float near = 2;
    vec3 ground;
    return who.wait || who.freeze || !nav::nearest(who.object().position(), near, ground);
}

void setFreeAgain(Character& who) {
    Holding::release(who);  // unless it waits for something after all
    if (who.wait || who.freeze) return;
    vec3 ground;
    const vec3 at = who.object().position();
    if (!nav::nearest(at, 2, ground) && findGround(at, ground)) who.object().setPosition(ground);
    logNote(Character::getName(who.no) + " was held by nothing");
    send(who, st::freetime);
}
}  // namespace

void bringBackLost() {
    constexpr int patience = 600, often = 10;  // seconds: some hours of the clock, and between two looks at somebody
    static std::vector<std::pair<Ref<Character>, int>> forgotten;  // by slot, which is another one's in another game
    static int second = 0;
    second++;
    forgotten.resize(Main::chcc.size());
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->isExit) continue;
        bringBack(*who);
        if ((second + who->no) % often != 0) continue;
        auto& [whom, since] = forgotten[size_t(who->no)];
        if (whom != who) whom = who, since = 0;
        since = !who->isDead && isForgotten(*who) ? since + often : 0;
        if (since >= patience) setFreeAgain(*who), since = 0;
    }
    for (int code = 0; code < int(std::size(vehicles)); code++)
        if (const ObjectRef vehicle = vehicleAt(code);
            vehicle && vehicles[code].kind != Vehicle::boat && driverOf(code) < 0)
            bringBack(*vehicle);
}
