#include "character/walking.h"

#include "character/aboard.h"
#include "character/elbow_room.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "character/unobserved.h"
#include "character/water.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/lines.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "social/conversations.h"
#include "social/side_by_side.h"
#include "world/rides/traffic.h"
#include "world/rides/vehicles.h"
#include "world/turntable.h"

namespace {
bool stepAside(Character& who);
void stayThere(Character& who);
bool getReadyToWalk(Character& who);
bool goalHasMoved(Character& who);
bool isOffWay(const Character& who);
void walkCorners(Character& who, float step);
bool closeIn(Character& who, float step);
bool huntsOnTurntable(const Character& who);

/// Horizontal distance, unless the other point is on another floor.
float distanceOnFloor(vec3 from, vec3 to) {
    constexpr float sameFloor = 1.5f;
    if (std::abs(from.y - to.y) < sameFloor) from.y = to.y;
    return glm::distance(from, to);
}
bool isAtGoal(const Character& who, vec3 at) { return distanceOnFloor(at, who.goalPos) < nearEnough; }
/// True if the goal has moved since the path was planned.
bool hasLeft(const Character& who, vec3 goal) { return distanceOnFloor(goal + who.goalBias, who.goalSeen) > 1; }

/// True while a gesture or a seat has to end before the first step.
bool stillBusy(const Character& who) {
    for (const char* gesture : {"Greet", "Greet2", "Surprised", "Joy", "damage", "Sad", "Fire", "Keirei"})
        if (who.isAnime(gesture)) return true;
    return getsUp(who);
}
}  // namespace

void walkOn(Character& who) {
    waitIfPlayerComes(who);
    if (who.isMobile && who.mobileNo == vehicle::helicopter && who.BikeZenrin) turnRotors(who);
    if (who.isCommunicate) {
        stayThere(who);
        turnToPartner(who);
        who.emotion += 0.5f * stepTime();
        return;
    }
    if (bearsPlayer(who)) return setPace(who, person(Character::playerNo)->speed);
    if (walkHandInHand(who)) return;
    if (who.wait || who.speed == 0 || who.isGoal) {
        stayThere(who);
        if (Character::inSeaWater(who.no)) {
            vec3 at = who.object().position();
            who.object().setPosition({at.x, swimmersFeet(who), at.z});
        }
        return;
    }
    if (waitsForWord(who)) {
        constexpr long often = 12;
        turnTowards(who, *person(Character::playerNo));
        if (takesTurn(who, often)) standOnStep(who);  // the person may have stopped halfway up a step
        return stayThere(who);
    }
    if (!getReadyToWalk(who)) return;

    float step = stepTime() * who.speed * Main::speed2 * Main::speed4;
    if (who.isMobile && who.mobileNo == vehicle::helicopter) return flyOn(who);
    if (who.isBus) return walkAboard(who, step);
    if ((who.state == st::gotoCapture || huntsOnTurntable(who)) && closeIn(who, step)) return;
    if (goalHasMoved(who)) {
        who.isGoal2 = false;  // there may be a way now
        return who.calcPath();
    }
    if (who.isGoal2) return stayThere(who);
    if (who.isMobile) {
        who.makesRoom = vec3(0);
    } else {
        if (takesTurn(who, 6)) {
            if (isWayBlocked(who) || isOffWay(who)) planWay(who);
            mindOthers(who);
            cutCorner(who);
        }
        stepAside(who);
        step *= who.crowding;
        setPace(who, who.speed * who.crowding * Main::speed2 * Main::speed4);
    }
    if (who.zomFlag && who.isCrouch) step *= 0.3f;  // crawling
    if (who.titan > 1 && who.main) step *= who.main->titanSpeed(who.no);
    walkCorners(who, step);
}

namespace {
/// Takes the rest of a step aside. False if nothing is left of it.
bool stepAside(Character& who) {
    const float length = glm::length(who.makesRoom);
    if (length < 0.01f) return false;
    const float step = std::min(length, stepTime() * std::max(1.f, Main::speed4));
    who.object().setPosition(who.object().position() + who.makesRoom / length * step);
    who.makesRoom *= 1 - step / length;
    return true;
}

void makeRoom(Character& who) {
    constexpr long often = 4;  // frames between two checks of a standing person's neighbours
    if (who.makesRoom == vec3(0) && !takesTurn(who, often)) return;
    if (who.anim && who.anim->rises()) return setPace(who, 0);
    if (isOffFeet(who) || who.object().parent()) who.makesRoom = vec3(0);
    stepPastOthers(who);
    const bool steps = stepAside(who);
    if (steps && glm::length(who.makesRoom) < 0.01f) standOnStep(who);
    setPace(who, steps && !who.isPoseDanceAnime ? 0.8f : 0);  // a dance goes on
}

/// A person who has nowhere to go makes room for others.
void stayThere(Character& who) {
    if (who.path.endsShort && who.path.ground != nav::groundNow()) {
        who.isGoal2 = false;  // there may be a way now
        return who.calcPath();
    }
    if (!who.wait && takesTurn(who, 12)) standApart(who);
    makeRoom(who);
    if (who.anim && who.waterDepth() > 0) who.anim->set("Swim", false);  // treads water
}
}  // namespace

void standOnStep(Character& who) {
    constexpr float knee = 0.35f, deepest = 0.7f, seam = 0.02f;
    const vec3 at = who.object().position();
    if (who.isMobile || who.object().parent() || who.waterDepth() > 0) return;
    float down = knee + deepest;
    for (float aside : {0.f, seam, -seam})  // two boxes may meet exactly here
        if (const Hit ground = castRay(at + vec3(aside, knee, aside), {0, -1, 0}, down);
            ground && !drivingBy(*ground.object))  // the floor of a passing bus is no step
            down = ground.distance;
    if (down < knee + deepest) who.object().setPosition(at + vec3(0, knee - down, 0));
}

void setPace(Character& who, float pace) {
    if (who.anim) who.anim->set("speed", pace);
}

namespace {
bool getReadyToWalk(Character& who) {
    const vec3 rested = who.object().position();
    if (!who.isMobile) riseToWalk(who);
    if (who.object().position() != rested) planWay(who);  // leads from the floor before the seat
    if (!who.anim) return true;
    if (who.anim->rises()) return setPace(who, 0), false;
    if (who.isMobile) {
        who.anim->set("speed", 0);
        if (who.mobileNo != vehicle::helicopter) rollWheels(who, 600 * who.speed * stepTime());
    } else if (!who.anim->playing("Walk") && !who.anim->playing("Run") &&
               !who.anim->playing("ZomWalk")) {  // people who are walking already have no pose to end
        endMovements(*who.anim);
        if (stillBusy(who)) {
            setPace(who, 0);
            return false;
        }
        if (who.ob1) who.ob1->setOn(false);
        if (who.ob2) who.ob2->setOn(false);
    }
    who.anim->rootMotion = false;
    return true;
}

/// Moves past as many corners as the step is long. Every corner is passed, at any speed. Being close to it is enough:
/// two people who had to reach the same spot would block each other for ever. True at the end of the path.
bool passCorners(Character& who, float step, vec3& at, vec3& direction) {
    constexpr float rightBeside = 0.15f;
    const int last = int(who.path.corners.size()) - 1;
    const float spare = who.makesRoom == vec3(0) ? 0 : rightBeside;
    for (;; keepLane(who, at)) {
        who.NextPos = who.path.corners[size_t(who.index)];
        const vec3 way = who.NextPos - at;
        const float distance = glm::length(way);
        if (distance > 0) direction = way / distance;
        if (distance > step + (who.index < last ? spare : 0)) {
            at += direction * step;
            if (who.sidestep != 0 && distance > 0.5f) {
                const vec3 by = who.sidestep * step * rightOf(direction);
                if (flatDistance(nav::stepAside(at, at + by), at + by) < 0.01f) at += by;
            }
            return false;
        }
        at = distance > step ? at + direction * step : who.NextPos;
        step = std::max(step - distance, 0.f);
        if (who.index == last) return true;
        who.index++;
    }
}

constexpr float storey = 2;

/// The height of a place above the path, between its last corner and the next one.
float aboveWay(const Character& who, vec3 at) {
    const std::vector<vec3>& way = who.path.corners;
    const size_t next = size_t(who.index);
    if (next == 0 || next >= way.size()) return 0;
    const float length = flatDistance(way[next - 1], way[next]);
    const float left = length > 0.1f ? std::min(flatDistance(at, way[next]) / length, 1.f) : 0;
    return at.y - glm::mix(way[next].y, way[next - 1].y, left);
}

/// True if a lift or a spell has moved the person away since the path was planned.
bool isOffWay(const Character& who) {
    constexpr float aside = 8;
    const vec3 at = who.object().position();
    if (std::abs(aboveWay(who, at)) > storey) return true;
    const std::vector<vec3>& way = who.path.corners;
    const size_t next = size_t(who.index);
    if (next == 0 || next >= way.size()) return false;
    return glm::distance(flat(at), nearestOnLine(flat(at), flat(way[next - 1]), flat(way[next]))) > aside;
}

/// The height after this step. People who start from a bed, or were led aside on a slope, soon return to the height of
/// the path.
float backToWay(const Character& who, vec3 at) {
    constexpr float fast = 1.5f;
    const float up = aboveWay(who, at);
    return std::abs(up) > storey ? at.y : at.y - std::clamp(up, -fast * stepTime(), fast * stepTime());
}

/// True if somebody else already stands at the goal, and this person is near enough. Seats and counters have their own
/// queues. Also true where a path ends short, since everybody comes to the same point there, and for people who run
/// after one ball.
bool isFullAlready(const Character& who, vec3 at) {
    constexpr float pushed = 0.05f, there = 0.3f, waits = 1.5f, shoulders = 0.55f, kicks = 0.75f;
    if (size_t(who.index) + 1 != who.path.corners.size()) return false;
    const auto isAnybody = [&](vec3 place, float within) {
        return std::any_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& one) {
            return one && one != &who && isAlive(*one) && glm::distance(one->object().position(), place) < within;
        });
    };
    if (who.path.endsShort) return glm::distance(at, who.path.corners.back()) < waits && isAnybody(at, shoulders);
    if (who.goal && isOneOf(who.goal, {who.ball, who.ball2, who.ball3}))
        return distanceOnFloor(at, who.goalPos) < kicks && isAnybody(who.goalPos, shoulders);
    return !who.goal && glm::length(who.makesRoom) >= pushed && isAtGoal(who, at) && isAnybody(who.goalPos, there);
}

/// The share of the speed for a person who has yet to turn round, so that nobody walks backwards.
float paceInTurn(const Character& who, vec3 at) {
    if (who.isMobile || who.zomFlag) return 1;
    const vec3 way = normalized(who.path.corners[size_t(who.index)] - at);
    return glm::mix(0.2f, 1.f, glm::smoothstep(-0.6f, 0.4f, glm::dot(way, who.transformForward)));
}

quat turnAlong(const Character& who, vec3 direction) {
    constexpr float degreesPerSecond = 450, straightOn = 0.9999f;
    const quat now = who.object().rotation();
    const vec3 ahead = normalized(flat(direction));
    if (ahead == vec3(0) || glm::dot(ahead, who.transformForward) >= straightOn) return now;
    return rotateTowards(now, yaw(yawOf(direction)), degreesPerSecond * stepTime() * std::max(1.f, Main::speed4));
}

/// True out at sea, where people without a vehicle swim.
bool isBeyondPaths(const Character& who, vec3 place) { return place.z < pathsEnd && !who.isMobile; }

/// Sets the height in the water. True if the person swims.
bool placeInWater(const Character& who, vec3& at, bool wades) {
    const bool isOut = isOpenSea(at, who);
    if (isOut) at.y = swimmersFeet(who);
    if (!wades) return isOut;
    constexpr float chest = 0.95f;
    at = footing(who, at);
    return waterSurface - at.y > chest * sizeOf(who);
}

void tire(Character& who) {
    if (who.state == st::afterSchool) return;  // nobody is too tired to get home
    who.power -= 0.15f * who.speed * stepTime() * Main::speed4;
    who.hungry += 0.06f * who.speed * stepTime() * Main::speed4;
}

void walkCorners(Character& who, float step) {
    const std::vector<vec3>& way = who.path.corners;
    if (way.empty()) {
        who.isGoal2 = true;
        return setPace(who, 0);
    }
    who.index = std::clamp(who.index, 0, int(way.size()) - 1);
    vec3 at = who.object().position(), direction(0);
    const bool wades = isBeyondPaths(who, at) ||
                       (who.waterDepth() > 0 && (who.index == 0 || isBeyondPaths(who, way[size_t(who.index)])));
    if (wades || Character::inSeaWater(who.no)) at.y = way[size_t(who.index)].y;  // the path is above the person
    step *= paceInTurn(who, at);

    const Ref<Character> leader = followed(who);
    const bool isFull = isFullAlready(who, at);
    bool isAtEnd = isFull;
    if (leader && isAtGoal(who, at)) {  // planning the path again brings the follower no nearer
        direction = normalized(who.goalPos - at);
    } else if (!isFull) {
        isAtEnd = passCorners(who, step, at, direction);
        if (!isAtEnd && !who.isMobile) at.y = backToWay(who, at);
    }
    who.isSakamichi = std::abs(direction.y) > 0.1f;
    const quat turn = turnAlong(who, direction);

    const bool stops = isAtEnd || (leader && isAtGoal(who, at));
    if (stops) {
        if (leader && hasLeft(who, leader->object().position())) return who.calcPath();
        who.isGoal = isAtGoal(who, at);
        who.isGoal2 = !who.isGoal;
        if (who.isGoal2) openWayOut(who);
        if (who.isGoal && !leader && !isFull) at = who.goalPos;  // nobody ends inside another person
        setPace(who, 0);
    }
    const bool swims = placeInWater(who, at, isBeyondPaths(who, at) || (wades && !isAtEnd && who.index == 0));
    if (who.anim) who.anim->set("Swim", swims && who.speed > 0.6f);
    who.object().setPose(at, turn);
    if (stops) standOnStep(who);
    tire(who);
}

bool goalHasMoved(Character& who) {
    if (who.timer > 0 || !who.goal) return false;
    bool inClub = who.clubNo > 0 &&
                  (who.state == st::toTennisClub || who.state == st::toSwimmingClub || who.state == st::toBaskeClub);
    if (!followed(who) && !inClub) return false;
    who.timer = 1 / std::max(1.f, Main::speed4);
    return hasLeft(who, who.goal->position());
}

/// True if a wall or a stair's railing is in between, so that the path has to lead round it.
bool isCutOff(vec3 here, vec3 there) {
    constexpr float near = 0.5f;
    constexpr vec3 chest(0, 1.2f, 0);
    vec3 ground;
    if (nav::leadsStraight(here, there, near) || !nav::nearest(there, near, ground)) return false;
    const nav::Path way = nav::findPath(here, ground);
    return !way.endsShort || lineBlocked(here + chest, there + chest);
}

bool huntsOnTurntable(const Character& who) {
    if (!who.zomFlag && !who.killerFlag) return false;
    const Ref<Character> prey = person(who.goalNo);
    return prey && isOnTurntable(*prey);
}

bool closeIn(Character& who, float step) {
    if (!who.goal || who.goalNo < 0) return false;
    vec3 here = who.object().position(), way = who.goal->position() - here;
    float distance = glm::length(way);
    if (distance < nearEnough) {
        who.isGoal = true;
        setPace(who, 0);
        return true;
    }
    Ref<Character> culprit = person(who.goalNo);
    const float begins = huntsOnTurntable(who) ? 3 : culprit && !culprit->isJump ? 2 : 1.5f;
    if (distance >= begins) return false;
    if (isCutOff(here, who.goal->position())) return false;
    if (takesTurn(who, 6)) {  // several hunters close in side by side
        who.NextPos = who.goal->position();
        mindOthers(who);
    }
    if (stepAside(who)) here = who.object().position();
    quat turn = blend(who.object().rotation(), lookYaw(way, who.object().rotation()), stepTime() * 10 * Main::speed4);
    vec3 ahead = turn * vec3(0, 0, 1);
    who.object().setPose(here + normalized({ahead.x, way.y / distance, ahead.z}) * std::min(step, distance), turn);
    setPace(who, who.speed * Main::speed2 * Main::speed4);
    return true;
}
}  // namespace

Ref<Character> followed(const Character& who) {
    Ref<Character> other = who.goal ? person(who.goalNo) : nullptr;
    return other && !other->isDead && mayFollow(who, *other) ? other : nullptr;
}
