// Plans the path to a person's goal.
#include "character/aboard.h"
#include "character/elbow_room.h"
#include "character/everybody.h"
#include "character/walking.h"
#include "character/water.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "social/company.h"
#include "social/side_by_side.h"
#include "world/doors.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
bool findShore(vec3 from, vec3& found);

constexpr float offMesh = 1.9f;  ///< a goal this far from the mesh still counts as on it

/// A point beside the goal, on the same side of walls and counters: the next room may be closed to this person.
vec3 besideGoal(vec3 goal, vec3 bias) {
    const auto isOpen = [&](vec3 to) {
        constexpr vec3 knee(0, 0.5f, 0), chest(0, 1.2f, 0);
        return !lineBlocked(goal + chest, to + chest) && !lineBlocked(goal + knee, to + knee, seesStandard | seesItems);
    };
    if (bias == vec3(0) || isOpen(goal + bias)) return goal + bias;
    return isOpen(goal - bias) ? goal - bias : goal;
}
}  // namespace

void Character::calcPath() {
    if (isMobile && mobileNo == vehicle::helicopter) return;
    if (Ref<Character> other = goal ? nullptr : person(goalNo)) {
        goal = other->object();
        if (isBus) goalPos = placeAboard(*this, *other);
    }
    if (isBus) {
        goalPos = insideRide(*this, goalPos);
        return;
    }
    goalSeen = (goal ? goal->position() : goalPos) + goalBias;
    if (goal) goalPos = beforeSeat(*this, *goal);
    const Ref<Character> leader = goal ? person(goalNo) : nullptr;
    goalPos = leader && isBehindWalls(*leader, *this) ? goalPos + goalBias : besideGoal(goalPos, goalBias);
    vec3 found;
    if (nav::nearest(goalPos, offMesh, found)) goalPos = found;
    planWay(*this);
}

namespace {
/// The door of the hut in which this person is shut up. Nothing for hunters, who don't know how to open it.
Ref<HutDoor> doorBefore(const Character& who) {
    constexpr float hut = 8, onMesh = 0.3f, near = 3;
    constexpr vec3 chest(0, 1.2f, 0);
    const vec3 here = who.object().position();
    const Ref<HutDoor> door = isHunter(who) ? nullptr : HutDoor::shutNear(here, hut);
    const ObjectRef street = door ? landmark(who.main2, mark::busStopTown) : nullptr;
    if (!street) return nullptr;
    vec3 ground;
    if (nav::nearest(here, onMesh, ground)) return nav::canReach(here, street->position()) ? nullptr : door;
    // A small hut full of furniture may have no mesh at all.
    const bool isWalledIn =
        nav::nearest(here, near, ground) && lineBlocked(here + chest, ground + chest, seesStandard | seesItems);
    return isWalledIn ? door : nullptr;
}

/// For people who are in the cell without being prisoners: plans the way out through its door.
bool planWayOutOfCell(const Character& who, nav::Path& path) {
    constexpr float inCell = 6;
    const vec3 here = who.object().position();
    const ObjectRef door = landmark(who.main2, mark::prisonDoor), cell = landmark(who.main2, mark::prisonCell);
    if (!path.endsShort || who.isJailed || who.zomFlag || who.killerFlag || !door || !cell ||
        flatDistance(here, cell->position()) > inCell || !nav::canReach(here, cell->position()))
        return false;
    const nav::Path toBars = nav::findPath(here, door->position());
    if (!toBars.endsShort) return false;
    nav::findPath(door->position(), who.goalPos, path);
    path.corners.insert(path.corners.begin(), toBars.corners.begin(), toBars.corners.end());
    return true;
}

/// Plans the way to a door that the person has to open first. False if there is none.
bool planWayOut(const Character& who, nav::Path& path) {
    if (planWayOutOfCell(who, path)) return true;
    constexpr float aside = 0.5f;
    const vec3 here = who.object().position();
    const bool leadsOn = !path.endsShort && !path.corners.empty() && flatDistance(path.corners[0], here) < aside;
    const Ref<HutDoor> door = leadsOn ? nullptr : doorBefore(who);
    if (!door) return false;
    const vec3 doorway = door->inDoorway(vec3(0)), inwards = normalized(flat(here - doorway));
    path.corners = {here, vec3(doorway.x, here.y, doorway.z) + inwards * aside};
    return path.endsShort = true;
}
}  // namespace

void openWayOut(const Character& who) {
    constexpr float arm = 1.5f;
    const Ref<HutDoor> door = doorBefore(who);
    if (door && flatDistance(door->inDoorway(vec3(0)), who.object().position()) < arm) door->turn();
}

namespace {
/// True for a follower who swims with the leader, beyond the end of the mesh.
bool swimsAlong(const Character& who) {
    const Ref<Character> leader = person(who.leaderNo);
    return who.goalPos.z < pathsEnd && !who.isMobile && leader && comesAlong(who, *leader) &&
           leader->waterDepth() > 0 && !leader->object().parent() && !isDriving(*leader);
}
/// Adds a corner that leads a swimmer round an obstacle beside the goal, such as a parked motorbike.
void swimRound(std::vector<vec3>& way, vec3 to) {
    // The ray is `near` metres long at most, or it could hit things on the beach. The sea floor slopes, and is no
    // obstacle.
    constexpr float beside = 1.5f, near = 3, hips = 0.6f, slope = 0.5f;
    const vec3 from = way.back(), ahead = normalized(flat(to - from)), right = rightOf(ahead);
    const float reach = std::min(flatDistance(from, to), near), height = std::min(from.y, to.y) + hips;
    const Hit hit = castRay({to.x, height, to.z}, -ahead, reach, seesStandard);
    if (hit && std::abs(hit.normal.y) < slope) {
        const vec3 middle = flat(hit.object->position() - from);
        const float side = glm::dot(middle, right) > 0 ? -beside : beside;
        way.push_back(from + ahead * glm::dot(middle, ahead) + right * (glm::dot(middle, right) + side));
    }
    way.push_back(to);
}
}  // namespace

void planWay(Character& who) {
    const vec3 from = who.object().position();
    nav::Path& path = who.path;
    vec3 beach;
    const bool swims = swimsAlong(who) && findShore(who.goalPos, beach);
    nav::findPath(from, swims ? beach : who.goalPos, path);
    if (swims && (from.z < pathsEnd || !path.corners.empty())) {
        if (from.z < pathsEnd) path.corners = {from};
        swimRound(path.corners, who.goalPos);
        path.endsShort = false;
        who.index = 1;
    } else if (planWayOut(who, path)) {
        who.index = 1;
    } else if ((path.corners.empty() || path.endsShort) && walkInFootsteps(who)) {
        who.index = 0;
    } else if (vec3 shore;
               path.corners.empty() && findShore(from, shore)) {  // off the mesh, perhaps at sea: first back to it
        nav::findPath(shore, who.goalPos, path);
        who.index = 0;
    } else {
        who.index = 1;  // the first corner is the start
        keepLane(who, from);
    }
    who.length = int(path.corners.size());
    who.NextPos = path.corners.empty() ? from : path.corners[size_t(std::min(who.index, who.length - 1))];
}

bool isWayBlocked(Character& who) {
    constexpr float reach = 0.4f;
    if (who.path.ground == nav::groundNow()) return false;
    vec3 at = who.object().position();
    for (size_t i = size_t(who.index); i < who.path.corners.size(); i++) {
        const vec3 next = who.path.corners[i];
        if (nav::isObstructed(at, next, who.path.ground) && !nav::leadsStraight(at, next, reach)) return true;
        at = next;
    }
    who.path.ground = nav::groundNow();  // the path is still valid after the latest change of the ground
    return false;
}

namespace {
/// The nearest ground that is connected to the rest of the mesh. People at sea swim to the beach rather than to a pier.
bool findShore(vec3 from, vec3& found) {
    if (from.z < pathsEnd) from = {from.x, waterSurface, pathsEnd};
    return nav::nearest(from, 6, found) || nav::nearest(from, 60, found);
}
}  // namespace

vec3 Character::getPosWithY(vec3 pos, float y) { return {pos.x, std::max(0.f, pos.y + y), pos.z}; }
