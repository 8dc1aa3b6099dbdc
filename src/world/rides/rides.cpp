#include "world/rides/rides.h"

#include <algorithm>

#include "character/aboard.h"
#include "character/bystanders.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene.h"
#include "player/camera/turn_view.h"
#include "social/company.h"
#include "world/landmarks.h"
#include "world/rides/parking.h"
#include "world/rides/public_cars.h"
#include "world/rides/ropeway.h"
#include "world/rides/traffic.h"
#include "world/rides/vehicles.h"

bool isBehindWall(const Object& carrier, vec3 from, vec3 place) {
    constexpr float chest = 1;
    const vec3 way = place - from;
    const std::vector<Hit> hits =
        castRayThrough(from + vec3(0, chest, 0), normalized(way), glm::length(way), seesStandard);
    return std::any_of(hits.begin(), hits.end(), [&](const Hit& hit) { return !hit.object->isBelow(carrier); });
}

namespace {
constexpr float room = 0.6f;  ///< metres between two people who get off

/// The vehicle that a carrier belongs to: a seat is a child of its bus.
const Object& wholeOf(const Object& carrier) {
    const Ref<Body> body = carrier.getAbove<Body>();
    return body ? body->object() : carrier;
}

/// Turns collisions between a rider and a movable carrier off or on, so that the feet don't push it.
void standLightly(const Character& who, const Object& carrier, bool on) {
    const Ref<Body> body = carrier.get<Body>();
    if (!body || body->kinematic) return;
    for (const Ref<Collider>& limb : who.object().getAllBelow<Collider>())
        for (const Ref<Collider>& part : carrier.getAllBelow<Collider>())
            if (limb != part) ignoreCollision(limb, part, on);
}

/// True where the next cabin of the ropeway would push somebody off the platform.
bool isInCarsWay(const Character& who, vec3 at) {
    constexpr float high = 4, beside = 1.4f;
    constexpr size_t ways[][2] = {{mark::ropewayTop, mark::ropewayReturnTop},
                                  {mark::ropewayReturnValley, mark::ropewayValley}};
    for (const auto& [from, to] : ways) {
        const ObjectRef begins = landmark(who.main2, from), ends = landmark(who.main2, to);
        if (!begins || !ends || std::abs(begins->position().y - at.y) > high) continue;
        if (flatDistance(nearestBetween(begins->position(), ends->position(), at), at) < beside) return true;
    }
    return false;
}

/// Finds ground beside the carrier with room to stand. Planters and walls don't count.
bool findStand(const Character& who, const Object& carrier, vec3 at, vec3& found) {
    constexpr float step = 0.6f;
    for (const Hit& ground : castRayThrough(at + vec3(0, 1.2f, 0), {0, -1, 0}, 3, seesStandard)) {
        if (ground.object->isBelow(carrier)) return false;
        if (ground.normal.y < 0.7f || ground.point.y > at.y + step || isAnybodyAt(ground.point, room, who))
            return false;
        for (float height : {0.6f, 1.2f})
            if (!touchingSphere(ground.point + vec3(0, height, 0), 0.28f, seesStandard, false).empty()) return false;
        if (carrier.name() == "liftFloor" && isInCarsWay(who, ground.point)) return false;
        found = ground.point;
        // other people walk on the navigation mesh, so it has to be near
        return isPlayer(who) || nav::nearest(ground.point, 0.8f, found);
    }
    return false;
}

/// The fixed exit of the Ferris wheel, or the stop where the bus stands; else none.
ObjectRef exitOf(const Character& who, const Object& carrier) {
    constexpr float beside = 8;
    if (carrier.name() == "FerrisWheel") return landmark(who.main2, mark::wheelExit);
    if (carrier.name() != "bus") return nullptr;
    for (size_t stop : {mark::busStopTown, mark::busStopBeach})
        if (const ObjectRef there = landmark(who.main2, stop);
            there && flatDistance(there->position(), carrier.position()) < beside)
            return there;
    return nullptr;
}

/// The nearest free place to get off, preferably out of the traffic, and on the right side, where the doors are.
vec3 placeBeside(const Character& who, const Object& carrier, vec3 from) {
    const ObjectRef exit = exitOf(who, carrier);
    const vec3 at = exit ? exit->position() : who.object().position();
    if (exit) from = at;
    vec3 found = at;
    if (exit && findStand(who, carrier, at, found)) return found;
    const float reach = isOnRoad(from) ? 8 : 4;  // the pavement is far from the middle of a crossing
    for (bool throughWalls : {false, true})      // through walls only if there is no other place
        for (bool onStreet : {false, true})
            if (tryAround(from, normalized(flat(carrier.right())), {0.8f, reach, 0.4f}, [&](vec3 place) {
                    return isOnRoad(place) == onStreet && isBehindWall(carrier, from, place) == throughWalls &&
                           findStand(who, carrier, place, found);
                }))
                return found;
    if (carrier.name() == "yacht") return carrier.toWorld({who.no % 2 ? 1.7f : -1.7f, 0, carrier.toLocal(at).z});
    // No room beside the carrier, as in the air or on the water. People get off on the nearest ground from which a path
    // leads on.
    if (!isPlayer(who)) {
        vec3 below = at;
        for (const Hit& ground : castRayThrough(at, {0, -1, 0}, 300, seesStandard))
            if (!ground.object->isBelow(carrier)) {
                below = ground.point;
                break;
            }
        if (nav::nearest(below, 8, found) || nav::nearest(below, 40, found)) return found;
    }
    // The player gets off beside the carrier, on the side without a wall, and can get on again from there.
    constexpr float beside = 1.7f, body = 0.3f;
    const bool isWalled = isBehindWall(carrier, at, at + carrier.right() * (beside + body));
    return at + carrier.right() * (isWalled ? -beside : beside);
}

void getOffAt(Character& who, vec3 from);

/// Friends get off beside their leader, on the same side of the street.
void takeCompanyOff(const Character& leader) {
    for (const Ref<Character>& other : Main::chcc)
        if (other && other != &leader && (other->ridesWith == leader.no || other->no == draggedBy(leader))) {
            getOffAt(*other, leader.object().position());
            if (!other->isDead) other->LookAtNow(leader.no);
            if (comesAlong(*other, leader)) other->newGoal();
        }
}

/// True if the player has sat down aboard: on a swing, among others in a cabin, or on an animal.
bool isSeatedAboard(const Character& who) {
    if (!isSteered(who)) return false;
    if (who.isBus && !isPublicCar(who.busName)) return isOffFeet(who);
    return (who.isBus || who.carrier) && who.isSitdown;
}

void endRide(Character& who) {
    const bool getsUp = who.strapped || isSeatedAboard(who);  // has to be asked before the ride ends
    const ObjectRef carrier = std::exchange(who.carrier, nullptr);
    if (who.isMobile) leaveVehicle(who);
    if (carrier && who.object().parent()) who.object().setParent(nullptr);
    constexpr float deepest = 1;  // a snowboard lies deeper in the snow than feet stand
    if (vec3 ground; who.isSki && !isSteered(who) && nav::nearest(who.object().position(), deepest, ground))
        who.object().setPosition(ground);
    if (carrier) standLightly(who, *carrier, false);
    if (who.isNoRagDoll) who.object().setRotation(lookYaw(who.object().forward(), who.object().rotation()));
    who.ridesWith = who.rideLiftNo = -1;
    who.isBus = who.isSki = who.stickWaits = false;
    who.busName.clear();
    who.skiRb = nullptr;
    if (getsUp) takePose(who, Pose::stand);
    who.strapped.reset();
}

void getOffAt(Character& who, vec3 from) {
    const ObjectRef carrier = who.isMobile ? who.Mobile : who.carrier;
    if (!carrier) return stepOff(who);
    endRide(who);
    if (carrier->name() == "yacht" && isPlayer(who))  // the player stands up in the boat, and the others stay seated
        return who.object().setPosition(carrier->toWorld({0, 0.4f, 0}));
    who.object().setPosition(placeBeside(who, wholeOf(*carrier), from));
    takeCompanyOff(who);
}
}  // namespace

void board(Character& who, const ObjectRef& carrier) {
    stepOff(who);
    if (carrier) standLightly(who, *carrier, true);
    who.object().setParent(carrier);
    who.carrier = carrier;
}

void board(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing) {
    board(who, carrier);
    who.object().setLocalPose(place, facing);
    who.stickWaits = true;  // so that a player who boards while walking doesn't walk off at once
}

void strapIn(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing, bool sits) {
    letGo(who);
    board(who, carrier, place, facing);
    takePose(who, sits ? Pose::sit : Pose::stand);
    who.giveBackClaims();
    who.strapped.emplace(who, &Character::freeze);
}

void boardSeat(Character& who, const ObjectRef& carrier, vec3 place, const quat& facing, bool sits) {
    strapIn(who, carrier, place, facing, sits);
    who.showTalkText("");  // or the last words would stay above the head for the whole ride
    who.newGoal();         // the new activity waits until they get off
}

namespace {
struct Bench {
    vec3 place{0};
    quat facing{1, 0, 0, 0};
};

/// The free places on the two benches of a cabin, three on each, face to face.
std::vector<Bench> freePlaces(const Character& who, const Object& car) {
    std::vector<Bench> free;
    const bool isGondola = car.name() == "FerrisWheel";
    for (int seat = 0; seat < 6; seat++) {
        const float side = seat < 3 ? 1.f : -1.f, along = 0.4f * float(seat % 3) - 0.44f;
        const vec3 place = isGondola ? vec3(side * 0.46f, -2.1f, along) : vec3(along, -2.1f, side * 0.55f);
        constexpr float apart = 0.3f;
        bool isTaken = false;
        for (const Character& other : everybody())  // people who stand there make room
            isTaken |= &other != &who && (other.isSitdown || isSteered(other)) &&
                       glm::distance(other.object().position(), car.toWorld(place)) < apart;
        if (!isTaken) free.push_back({place, yaw(isGondola ? side * -90 : side > 0 ? 180.f : 0.f)});
    }
    return free;
}

/// Seats the player as far as possible from the others in a cabin. Standing between the benches, the player would have
/// faces at hip height and a neighbour's head in the picture. The stick makes them get up again.
bool sitDownAmongOthers(Character& player, const Object& car) {
    if (!isSteered(player) || player.zomFlag || hasBurden(player) || player.isStraddle >= 0) return false;
    const std::vector<Bench> free = freePlaces(player, car);
    if (free.empty()) return false;
    const auto room = [&](const Bench& one) {
        float least = 10;
        for (const Character& other : everybody())
            if (&other != &player)
                least = std::min(least, glm::distance(other.object().position(), car.toWorld(one.place)));
        return least;
    };
    const auto bench =
        std::max_element(free.begin(), free.end(), [&](const Bench& a, const Bench& b) { return room(a) < room(b); });
    takePose(player, Pose::sit);
    player.object().setPose(car.toWorld(bench->place), car.rotation() * bench->facing);
    turnView(player, yawOf(player.object().forward()));  // towards the others, as before the player stood up
    return true;
}
}  // namespace

bool sitInCar(Character& who, const ObjectRef& car, int others) {
    const std::vector<Bench> free = freePlaces(who, *car);
    if (int(free.size()) <= others) return false;
    boardSeat(who, car, free[0].place, free[0].facing);
    return true;
}

void rideWith(Character& who, const Character& leader) { who.ridesWith = leader.no; }

bool isPublicCar(std::string_view name) { return publicCar(name); }

ObjectRef carrierOf(const Character& who) {
    return who.carrier && who.object().isBelow(*who.carrier) ? who.carrier : nullptr;
}

void getOff(Character& who) { getOffAt(who, who.object().position()); }

void stepOff(Character& who) {
    if (!who.carrier && !who.isMobile && !who.isBus) return;
    endRide(who);
    takeCompanyOff(who);
}

namespace {
/// True if the carrier has moved since the last call. Called once a frame.
bool drives(const Object& car) {
    static const Object* asked = nullptr;
    static vec3 before{0};
    const bool isSame = std::exchange(asked, &car) == &car;
    return glm::distance(std::exchange(before, car.position()), car.position()) > 0.001f && isSame;
}

/// Local positions of the seated passengers. People who boarded the ropeway themselves are children of the whole cabin,
/// the player of its floor.
std::vector<vec3> sittersIn(const Object& car, const Character& but) {
    const Ref<lift> hung = car.getAbove<lift>();
    const Object& whole = hung ? hung->object() : car;
    std::vector<vec3> found;
    for (const Character& who : everybody())
        if (&who != &but && who.isSitdown && who.object().isBelow(whole))
            found.push_back(car.toLocal(who.object().position()));
    return found;
}

/// True while a ropeway cabin changes ropes and is about to turn: somebody who sat down now would look away for a
/// moment.
bool isAboutToTurn(const Object& car) {
    const Ref<lift> hung = car.getAbove<lift>();
    return hung && hung->next % 2 == 0;
}

/// The nearest place on the floor that isn't too close to anybody's knees.
vec3 placeAmong(const std::vector<vec3>& sitters, vec3 at, vec3 room) {
    constexpr float knees = 0.45f;
    auto clearance = [&](vec3 place) {
        float least = knees;
        for (vec3 sits : sitters) least = std::min(least, flatDistance(sits, place));
        return least;
    };
    vec3 best = glm::clamp(at, -room, room);
    float most = clearance(best);
    if (most == knees) return best;
    for (float x : {-1.f, -0.5f, 0.f, 0.5f, 1.f})
        for (float z : {-1.f, 0.f, 1.f}) {
            const vec3 place(x * room.x, 0, z * room.z);
            const float clear = clearance(place);
            const bool isNearer = flatDistance(place, at) < flatDistance(best, at);
            if (clear > most + 0.01f || (clear > most - 0.01f && isNearer)) best = place, most = clear;
        }
    return best;
}

/// True if the ground there is as high as the floor of the hanging cabin.
bool isPlatform(const Object& car, vec3 place) {
    constexpr float lift = 0.3f, stepDown = 0.25f;
    const std::vector<Hit> below = castRayThrough(place + vec3(0, lift, 0), {0, -1, 0}, lift + stepDown, seesStandard);
    return std::any_of(below.begin(), below.end(), [&](const Hit& ground) { return !ground.object->isBelow(car); });
}
}  // namespace

bool isHemmedIn(const Character& who) {
    const ObjectRef floor = who.isSitdown ? carrierOf(who) : nullptr;
    if (!floor) return false;
    const Object& car = wholeOf(*floor);
    const PublicCar* row = publicCar(car.name().text());
    if (!row || row->out == PublicCar::Way::doors || sittersIn(car, who).empty()) return false;
    constexpr float step = 1.6f;
    for (float turn = 0; turn < 360; turn += 45)
        if (row->out == PublicCar::Way::platform &&
            isPlatform(car, who.object().position() + yaw(turn) * vec3(0, 0, step)))
            return false;
    return true;
}

void stepAwayAboard(Character& who, vec3 from, float room) {
    const ObjectRef floor = carrierOf(who);
    const PublicCar* row = floor ? publicCar(wholeOf(*floor).name().text()) : nullptr;
    if (!row || who.isSitdown || who.ax != 0 || who.ay != 0) return;
    const Object& car = wholeOf(*floor);
    const vec3 at = car.toLocal(who.object().position()), there = car.toLocal(from);
    if (flatDistance(at, there) >= room) return;
    const float side = at.z < there.z ? -1.f : 1.f, end = row->standing.y;
    const vec3 next = car.toWorld({at.x, at.y, std::clamp(at.z + side * frameTime, -end, end)});
    if (!isAisleBlocked(who, who.object().parent()->toLocal(next))) who.object().setPosition(next);  // others make room
}

void stayAboard(Character& who) {
    const ObjectRef floor = carrierOf(who);
    if (!floor || who.isJump) return;
    const Object& car = wholeOf(*floor);
    const PublicCar* row = publicCar(car.name().text());
    if (!row || (row->out == PublicCar::Way::doors && !drives(car))) return;
    const vec3 at = car.toLocal(who.object().position());
    const vec3 room(row->standing.x, 0, row->standing.y);
    const bool keepsPlace = who.speed > 0 || row->out == PublicCar::Way::doors;
    const std::vector<vec3> sitters = keepsPlace ? std::vector<vec3>() : sittersIn(car, who);
    if (!sitters.empty() && (isAboutToTurn(car) || sitDownAmongOthers(who, car))) return;
    vec3 inside = keepsPlace ? glm::clamp(at, -room, room) : placeAmong(sitters, at, room);
    inside.y = at.y;
    if (inside == at) return;
    constexpr float step = 1, fasterThanFeet = 6;
    const vec3 beside = car.toWorld(at + normalized(at - inside) * step);
    if (row->out == PublicCar::Way::platform && who.speed > 0 && isPlatform(car, beside))
        return;  // a walking player may leave; one who only stands at the edge is moved inside
    who.object().setPosition(car.toWorld(moveTowards(at, inside, fasterThanFeet * frameTime)));
}
