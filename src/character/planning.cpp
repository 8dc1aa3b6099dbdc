// The way to a walk request, and room for everybody where people are put down.
#include "character/character.h"
#include "core/main_manager.h"

namespace {
constexpr float offMesh = 1.9f;  ///< a goal this far from the mesh is still meant to be on it
}

void Character::calcPath() {
    if (isMobile && mobileNo == vehicle::helicopter) return;
    if (Ref<Character> other = goal ? nullptr : person(goalNo)) {
        goal = other->object();
        if (isBus) goalPos = goal->localPosition();
    }
    if (isBus) {
        goalBias = vec3(0);
        goalPos = insideRide(goalPos);
        return;
    }
    if (goal) goalPos = goal->position();
    goalPos += goalBias;
    goalSeen = goalPos;
    vec3 found;
    if (nav::nearest(goalPos, offMesh, found)) goalPos = found;

    vec3 from = object().position();
    nav::findPath(from, goalPos, path);
    if (path.corners.empty() && nav::nearest(from, 6, found)) {  // off the mesh, in a pond perhaps: back to it first
        nav::findPath(found, goalPos, path);
        index = 0;
    } else {
        index = 1;  // the first corner is the start
        keepLane(from);
    }
    length = int(path.corners.size());
    NextPos = path.corners.empty() ? from : path.corners[size_t(std::min(index, length - 1))];
}

vec3 Character::insideRide(vec3 at) const {
    if (std::abs(at.x) <= rideRangeX && std::abs(at.z) <= rideRangeZ) return at;
    return {std::clamp(at.x, -rideRangeX, rideRangeX), rideFloorY, std::clamp(at.z, -rideRangeZ, rideRangeZ)};
}

vec3 Character::getPosWithY(vec3 pos, float y) { return {pos.x, std::max(0.f, pos.y + y), pos.z}; }

void Character::personalSpace() { giveWay(1.1f); }
void Character::personalSpaceMini() { giveWay(0.5f); }

void Character::giveWay(float radius) {
    if (state == st::gotoCapture) radius = 1.2f;
    vec3 here = object().position(), push(0);
    int pushes = 0;
    for (const Ref<Character>& other : Main::chcc) {
        if (!other || other == this || other->isExit) continue;
        vec3 away = here - other->object().position();
        float distance = glm::length(away);
        if (distance > radius) continue;
        away.y = 0;
        push += distance == 0 ? -object().forward() * radius : away / distance * (radius - distance);
        pushes++;
    }
    if (!pushes) return;
    const vec3 found = nav::walkStraight(here, here + push / float(pushes));  // not through a wall
    if (main && main->loadComplete3)
        makesRoom = found - here;
    else
        object().setPosition(found);
}
