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
constexpr float lowest = -0.5f;  // of all places where one can be, but for the sea and what has a floor of its own

bool hasGroundBelow(vec3 at) {
    constexpr float knee = 0.3f, deep = 100;
    return bool(castRay(at + vec3(0, knee, 0), {0, -1, 0}, deep, seesStandard));
}

/// A place in the streets, which stands for all that can be reached on foot.
vec3 inTown() {
    const ObjectRef stop = landmark(gameManager()->main2, mark::busStopTown);
    return stop ? stop->position() : vec3(0);
}

/// Is there a path to the rest of the town? There is none from a roof.
bool leadsToTown(vec3 from) { return nav::canReach(from, inTown()); }

/// The nearest place from which there is one.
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

/// Whoever rode into the sea may ride out again: only behind the player's back it is washed ashore.
bool waitsInSea(vec3 at) {
    constexpr float near = 20;
    const Ref<Character> player = person(Character::playerNo);
    return player && at.z < seaBegins && hasGroundBelow(at) && flatDistance(player->object().position(), at) < near;
}

/// One that is parked. Where people can't walk, it isn't on a street either.
void bringBack(Object& vehicle) {
    constexpr float drop = 0.8f;
    const vec3 at = vehicle.position();
    vec3 ground;
    if (at.y > lowest || waitsInSea(at) || leadsToTown(at) || !findGround(at, ground)) return;
    vehicle.setPosition(ground + vec3(0, drop, 0));
    if (const Ref<Mover> wheels = vehicle.get<Mover>()) wheels->setEnabled(true);  // until it stands
}

/// The player may have flown up to a roof with a friend.
bool isWithPlayer(const Character& who) {
    const Ref<Character> player = person(Character::playerNo);
    return player && isSteered(*player) && nav::canReach(who.object().position(), player->object().position());
}

/// Held by nobody and nothing, or left where no path leads on.
bool isForgotten(const Character& who) {
    if (isSteered(who) || isKept(who) || isCaptive(who) || isAsleep(who) || !who.isNoRagDoll || who.isCommunicate ||
        who.isMobile || who.strapped || who.object().parent())
        return false;
    return who.wait || who.freeze || (!leadsToTown(who.object().position()) && !isWithPlayer(who));
}

void setFreeAgain(Character& who) {
    Holding::release(who);  // unless something does hold this person after all
    if (who.wait || who.freeze) return;
    const vec3 at = who.object().position();
    if (vec3 ground; !leadsToTown(at) && findGround(at, ground)) putAt(who, ground);
    who.isGoal = true;  // or this person walks on to the roof's edge
    logNote(Character::getName(who.no) + " was forgotten");
    send(who, st::freetime);
}
}  // namespace

void bringBackLost() {
    constexpr double patience = clockAt(1, 30);
    constexpr int often = 10;  // seconds between two looks at somebody
    struct Since {
        Ref<Character> who;  // a slot is another person's in another game
        double clock;
    };
    static std::vector<Since> forgotten;
    static int second = 0;
    second++;
    const Ref<Main> main = gameManager();
    const double now = main->day * double(clockAt(24)) + double(main->datetime);
    forgotten.resize(Main::chcc.size());
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->isExit) continue;
        bringBack(*who);
        if ((second + who->no) % often != 0) continue;
        Since& since = forgotten[size_t(who->no)];
        const bool isNew = since.who != who || since.clock > now;  // the clock may be turned back
        if (isNew || who->isDead || !isForgotten(*who)) since = {who, now};
        if (now - since.clock >= patience) setFreeAgain(*who);
    }
    for (int code = 0; code < int(std::size(vehicles)); code++)
        if (const ObjectRef vehicle = vehicleAt(code);
            vehicle && vehicles[code].kind != Vehicle::boat && driverOf(code) < 0)
            bringBack(*vehicle);
}
