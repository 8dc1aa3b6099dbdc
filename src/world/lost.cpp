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
#include "world/landmarks.h"
#include "world/rides/vehicles.h"

namespace {
constexpr float lowest = -0.5f;  // the lowest place in the world, except for the sea and vehicles

bool hasGroundBelow(vec3 at) {
    constexpr float knee = 0.3f, deep = 100;
    return bool(castRay(at + vec3(0, knee, 0), {0, -1, 0}, deep, seesStandard));
}

/// A place in a street. Everything that can be reached from here can be reached on foot.
vec3 inTown() {
    const ObjectRef stop = landmark(gameManager()->main2, mark::busStopTown);
    return stop ? stop->position() : vec3(0);
}

/// True if a path leads from here to the rest of the town. From a roof there is none.
bool leadsToTown(vec3 from) { return nav::canReach(from, inTown()); }

/// The nearest place that is connected to the town.
bool findGround(vec3 at, vec3& ground) {
    const nav::Path path = nav::findPath(inTown(), at);
    if (!path.corners.empty()) ground = path.corners.back();
    return !path.corners.empty();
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

/// True for a vehicle in the sea near the player, who may still drive out. It is only brought back out of the player's
/// sight.
bool waitsInSea(vec3 at) {
    constexpr float near = 20;
    const Ref<Character> player = person(Character::playerNo);
    return player && at.z < seaBegins && hasGroundBelow(at) && flatDistance(player->object().position(), at) < near;
}

/// Brings a parked vehicle back that is outside the walkable world.
void bringBack(Object& vehicle) {
    constexpr float drop = 0.8f;
    const vec3 at = vehicle.position();
    vec3 ground;
    if (at.y > lowest || waitsInSea(at) || leadsToTown(at) || !findGround(at, ground)) return;
    vehicle.setPosition(ground + vec3(0, drop, 0));
    if (const Ref<Mover> wheels = vehicle.get<Mover>()) wheels->setEnabled(true);  // until it stands on the ground
}

/// True if the person is with the player, who may have flown to a roof with them.
bool isWithPlayer(const Character& who) {
    const Ref<Character> player = person(Character::playerNo);
    return player && isSteered(*player) && nav::canReach(who.object().position(), player->object().position());
}

/// True if the person is stuck: held without anybody holding them, or left where no path leads on.
bool isForgotten(const Character& who) {
    if (isSteered(who) || isKept(who) || isCaptive(who) || isAsleep(who) || !who.isNoRagDoll || who.isMobile ||
        who.strapped || who.object().parent())
        return false;
    return who.wait || who.freeze || (!leadsToTown(who.object().position()) && !isWithPlayer(who));
}

void setFreeAgain(Character& who) {
    Holding::release(who);  // unless something still holds this person
    if (who.wait || who.freeze) return;
    const vec3 at = who.object().position();
    if (vec3 ground; !leadsToTown(at) && findGround(at, ground)) putAt(who, ground);
    who.isGoal = true;  // otherwise the person would walk on to the roof's edge
    logNote(Character::getName(who.no) + " was forgotten");
    send(who, st::freetime);
}
}  // namespace

void bringBackLost() {
    constexpr double patience = clockAt(1, 30), leap = clockAt(0, 10);
    constexpr int often = 10;  // seconds between two checks of a person
    struct Since {
        Ref<Character> who;  // another game has another person in this slot
        double clock;
    };
    static std::vector<Since> forgotten;
    static double before = 0, now = 0;  // `now` leaves out leaps in time, after which nobody has waited yet
    const Ref<Main> main = gameManager();
    const double clock = main->day * double(clockAt(24)) + double(main->datetime),
                 passed = clock - std::exchange(before, clock);
    if (passed > 0 && passed < leap) now += passed;
    forgotten.resize(Main::chcc.size());
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->isExit) continue;
        bringBack(*who);
        // People on a roof talk to each other.
        if ((frameNumber() / 60 + who->no) % often != 0 || who->isCommunicate) continue;
        Since& since = forgotten[size_t(who->no)];
        if (since.who != who || who->isDead || !isForgotten(*who)) since = {who, now};
        if (now - since.clock >= patience) setFreeAgain(*who);
    }
    for (int code = 0; code < int(std::size(vehicles)); code++)
        if (const ObjectRef vehicle = vehicleAt(code);
            vehicle && vehicles[code].kind != Vehicle::boat && driverOf(code) < 0)
            bringBack(*vehicle);
}
