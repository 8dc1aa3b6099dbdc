// Walks for routines: they wait for the person to arrive, or go on meanwhile.
#include "character/walking.h"
#include "engine/animation/animator.h"

Routine<bool> Character::walkToGoal() {
    for (int tries = 1;; tries++) {
        calcPath();
        isGoal = isGoal2 = false;
        constexpr float far = 25;  // beyond these metres nobody notices a short stop
        while (!hasArrived(*this)) co_await seconds(distCamera > far ? 0.05 : 0);
        if (isGoal) co_return true;
        if (tries == 3) co_return false;
        co_await seconds(2);
    }
}

Routine<bool> Character::walkTo(ObjectRef thing) {
    headFor(thing);
    return walkToGoal();
}

Routine<bool> Character::walkNear(vec3 pos) {
    headFor(pos);
    return walkToGoal();
}

Routine<bool> walkRightTo(Character& who, vec3 pos) {
    const vec3 spread = std::exchange(who.goalBias, vec3(0));
    const bool arrived = co_await who.walkNear(pos);
    who.goalBias = spread;
    co_return arrived;
}

Routine<bool> Character::gotoPos(vec3 pos) {
    bool arrived = co_await walkRightTo(*this, pos);
    // The person may have been sent elsewhere in the meantime. Seats stand a little off the mesh.
    arrived = arrived && glm::distance(object().position(), pos) < 2.5f;
    if (arrived) object().setPosition(pos);
    co_return arrived;
}

Routine<bool> Character::gotoPosBias(vec3 pos) {
    vec3 offset = getEscapePos(1) - object().position();
    offset.y = 0;
    co_return co_await gotoPos(pos + offset);
}

Routine<bool> Character::move(ObjectRef pos) {
    if (!pos) co_return false;
    bool arrived = co_await move(pos->position(), pos->rotation());
    if (arrived && pos) object().setPose(pos->position(), pos->rotation());
    co_return arrived;
}

Routine<bool> Character::move(vec3 pos, quat rot) {
    standUp();
    bool arrived = co_await gotoPos(pos);
    if (arrived) object().setRotation(rot);
    co_return arrived;
}

namespace {
void setOut(Character& who) {
    who.calcPath();
    who.isGoal = who.isGoal2 = false;
}
}  // namespace

void runTo(Character& who, vec3 point) {
    who.headFor(point);
    setOut(who);
}

void runTo(Character& who, const Character& other) {
    who.goal = other.object();
    who.goalNo = other.no;
    setOut(who);
}
