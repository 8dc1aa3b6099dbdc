// The last stage of a person's frame: on along the path, at the person's own speed.
#include "character/character.h"
#include "character/poses.h"
#include "character/reaching.h"
#include "character/steps.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "social/company.h"
#include "social/conversations.h"
#include "world/landmarks.h"
#include "world/rides/vehicles.h"

namespace {
bool stepAside(Character& who);
void makeRoom(Character& who);
void stayThere(Character& who);
bool isOffWay(const Character& who);
bool getReadyToWalk(Character& who);
Ref<Character> followed(const Character& who);
bool closeIn(Character& who, float step);
void flyOn(Character& who);
void attendPartner(Character& who);

constexpr float nearEnough = 0.4f;  ///< this close to the goal somebody has arrived
constexpr float sameFloor = 1.5f;   ///< height differences below this don't count

float distanceOnFloor(vec3 from, vec3 to) {
    if (std::abs(from.y - to.y) < sameFloor) from.y = to.y;
    return glm::distance(from, to);
}

bool isSea(vec3 at, float size) { return at.y <= -1.6f * size && at.z < -212; }

/// Gestures and seats that a person ends before the first step.
bool stillBusy(const Animator& anim) {
    for (const char* state :
         {"SitDown", "SitDown2", "Greet", "Greet2", "Surprised", "Joy", "damage", "Sad", "Fire", "Keirei"})
        if (anim.playing(state)) return true;
    return false;
}
}  // namespace

void walkOn(Character& who) {
    if (who.isMobile && who.mobileNo == vehicle::helicopter && who.BikeZenrin) turnRotors(who);
    if (who.isCommunicate) return attendPartner(who);
    if (bearsPlayer(who)) return setPace(who, person(Character::playerNo)->speed);
    if (walkHandInHand(who)) return;
    if (who.wait || who.speed == 0 || who.isGoal) {
        stayThere(who);
        if (Character::inSeaWater(who.no)) {
            vec3 at = who.object().position();
            who.object().setPosition({at.x, -1.6f * who.titan, at.z});
            if (who.anim) who.anim->set("Swim", false);
        }
        return;
    }
    if (waitsForWord(who)) {
        constexpr long often = 12;
        turnTowards(who, *person(Character::playerNo));
        if (takesTurn(who, often)) standOnStep(who);  // it may have stopped halfway
        return stayThere(who);
    }
    if (!getReadyToWalk(who)) return;

    float step = stepTime() * who.speed * Main::speed2 * Main::speed4;
    if (who.isMobile && who.mobileNo == vehicle::helicopter) return flyOn(who);
    if (who.isBus) return walkAboard(who, step);
    if (who.state == st::gotoCapture && closeIn(who, step)) return;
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
    if (who.zomFlag && who.isCrouch) step *= 0.3f;  // on its belly
    if (who.titan > 1 && who.main) step *= who.main->titanSpeed(who.no);
    walkCorners(who, step);
}

namespace {
/// False when there is nothing left of it.
bool stepAside(Character& who) {
    const float length = glm::length(who.makesRoom);
    if (length < 0.01f) return false;
    const float step = std::min(length, stepTime() * std::max(1.f, Main::speed4));
    who.object().setPosition(who.object().position() + who.makesRoom / length * step);
    who.makesRoom *= 1 - step / length;
    return true;
}

void makeRoom(Character& who) {
    constexpr long often = 4;  // frames between two looks at who stands already
    if (who.makesRoom == vec3(0) && !takesTurn(who, often)) return;
    if (who.isSitdown || who.isSleep || who.object().parent()) who.makesRoom = vec3(0);
    stepPastOthers(who);
    const bool steps = stepAside(who);
    if (steps && glm::length(who.makesRoom) < 0.01f) standOnStep(who);
    setPace(who, steps && !who.isPoseDanceAnime ? 0.8f : 0);  // a dance goes on
}

/// Who has nowhere to go leaves the others there room.
void stayThere(Character& who) {
    if (who.path.endsShort && who.path.ground != nav::groundNow()) {
        who.isGoal2 = false;  // there may be a way now
        return who.calcPath();
    }
    if (!who.wait && takesTurn(who, 12)) standApart(who);
    makeRoom(who);
}
}  // namespace

void standOnStep(Character& who) {
    constexpr float knee = 0.35f, deepest = 0.7f, seam = 0.02f;
    const vec3 at = who.object().position();
    if (who.isMobile || who.object().parent() || who.waterDepth() > 0) return;
    float down = knee + deepest;
    for (float aside : {0.f, seam, -seam})  // two boxes may meet right there
        if (const Hit ground = castRay(at + vec3(aside, knee, aside), {0, -1, 0}, down)) down = ground.distance;
    if (down < knee + deepest) who.object().setPosition(at + vec3(0, knee - down, 0));
}

void setPace(Character& who, float pace) {
    if (who.anim) who.anim->set("speed", pace);
}

namespace {
bool getReadyToWalk(Character& who) {
    if (who.isSleep || who.isBath) takePose(who, Pose::stand);  // and takes its things again
    who.isSitdown = false;
    if (!who.anim) return true;
    if (who.isMobile) {
        who.anim->set("speed", 0);
        if (who.mobileNo != vehicle::helicopter) rollWheels(who, 600 * who.speed * stepTime());
    } else if (!who.anim->playing("Walk") && !who.anim->playing("Run") &&
               !who.anim->playing("ZomWalk")) {  // who strides along has no pose left to end
        who.anim->set("Crouch", who.isCrouch);
        endMovements(*who.anim);
        if (stillBusy(*who.anim)) {
            setPace(who, 0);
            return false;
        }
        if (who.ob1) who.ob1->setOn(false);
        if (who.ob2) who.ob2->setOn(false);
    }
    if (who.isPoseDanceAnime) {
        who.isPoseDanceAnime = false;
        who.UpdateStatusName();
        who.anim->fadeTo("idle");
    }
    who.anim->rootMotion = false;
    return true;
}

/// However fast somebody is, the way leads over every corner. True at its end.
bool passCorners(Character& who, float step, vec3& at, vec3& direction) {
    const int last = int(who.path.corners.size()) - 1;
    for (;; keepLane(who, at)) {
        who.NextPos = who.path.corners[size_t(who.index)];
        const vec3 way = who.NextPos - at;
        const float distance = glm::length(way);
        if (distance > 0) direction = way / distance;
        if (distance > step) {
            at += direction * step;
            if (who.sidestep != 0 && distance > 0.5f) {
                const vec3 by = who.sidestep * step * vec3(direction.z, 0, -direction.x);
                if (flatDistance(nav::stepAside(at, at + by), at + by) < 0.01f) at += by;
            }
            return false;
        }
        at = who.NextPos;
        step -= distance;
        if (who.index == last) return true;
        who.index++;
    }
}

constexpr float storey = 2;

/// How far a place is above the way, between its last corner and the next one.
float aboveWay(const Character& who, vec3 at) {
    const std::vector<vec3>& way = who.path.corners;
    const size_t next = size_t(who.index);
    if (next == 0 || next >= way.size()) return 0;
    const float length = flatDistance(way[next - 1], way[next]);
    const float left = length > 0.1f ? std::min(flatDistance(at, way[next]) / length, 1.f) : 0;
    return at.y - glm::mix(way[next].y, way[next - 1].y, left);
}

/// A lift or the like has taken it elsewhere since the way was planned.
bool isOffWay(const Character& who) { return std::abs(aboveWay(who, who.object().position())) > storey; }

/// Whoever comes from a bed, or was led aside on a slope, is soon at the height of the way again.
float backToWay(const Character& who, vec3 at) {
    constexpr float fast = 1.5f;
    const float up = aboveWay(who, at);
    return std::abs(up) > storey ? at.y : at.y - std::clamp(up, -fast * stepTime(), fast * stepTime());
}

/// Somebody else is where this one wants to stand: beside it is near enough. A seat or a counter has its turns. Where
/// no way leads on, all who want to go there come to the same point; and so do those who run after one ball.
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
    return !who.goal && glm::length(who.makesRoom) >= pushed && distanceOnFloor(at, who.goalPos) < nearEnough &&
           isAnybody(who.goalPos, there);
}
}  // namespace

void walkCorners(Character& who, float step) {
    if (who.path.corners.empty()) {
        who.isGoal2 = true;
        return setPace(who, 0);
    }
    who.index = std::clamp(who.index, 0, int(who.path.corners.size()) - 1);
    vec3 at = who.object().position(), direction(0);
    const auto isOut = [&](vec3 place) { return place.z < pathsEnd && !who.isMobile; };
    const bool wades =
        isOut(at) || (who.waterDepth() > 0 && (who.index == 0 || isOut(who.path.corners[size_t(who.index)])));
    if (wades || Character::inSeaWater(who.no)) at.y = who.path.corners[size_t(who.index)].y;  // swims above the way
    // Nobody ends inside the person followed, nor comes a step nearer each time the way is planned anew.
    // Who has yet to turn round doesn't march off backwards.
    if (!who.isMobile && !who.zomFlag) {
        const vec3 way = normalized(who.path.corners[size_t(who.index)] - at);
        step *= glm::mix(0.2f, 1.f, glm::smoothstep(-0.6f, 0.4f, glm::dot(way, who.transformForward)));
    }
    const bool follows = bool(followed(who)), isClose = follows && distanceOnFloor(at, who.goalPos) < nearEnough;
    if (isClose) direction = normalized(who.goalPos - at);
    const bool isFull = isFullAlready(who, at);
    const bool ended = isFull || (!isClose && passCorners(who, step, at, direction));
    if (!isClose && !ended && !who.isMobile) at.y = backToWay(who, at);
    who.isSakamichi = std::abs(direction.y) > 0.1f;
    quat turn = who.object().rotation();
    vec3 ahead = normalized({direction.x, 0, direction.z});
    if (ahead != vec3(0) && glm::dot(ahead, who.transformForward) < 0.9999f)
        turn = rotateTowards(turn, yaw(yawOf(direction)), 450 * stepTime() * std::max(1.f, Main::speed4));

    if (ended || (follows && distanceOnFloor(at, who.goalPos) < nearEnough)) {
        if (follows && distanceOnFloor(followed(who)->object().position() + who.goalBias, who.goalSeen) > 1)
            return who.calcPath();
        who.isGoal = distanceOnFloor(at, who.goalPos) < nearEnough;
        who.isGoal2 = !who.isGoal;
        if (who.isGoal2) openWayOut(who);
        if (who.isGoal && !follows && !isFull) at = who.goalPos;
        setPace(who, 0);
    }
    bool swims = isSea(at, who.titan);
    if (swims) at.y = -1.6f * who.titan;
    if (isOut(at) || (wades && !ended && who.index == 0)) {
        at = footing(who, at);
        swims = waterSurface - at.y > 0.95f * who.titan;
    }
    if (who.anim) who.anim->set("Swim", swims && who.speed > 0.6f);
    who.object().setPose(at, turn);
    if (ended || who.isGoal || who.isGoal2) standOnStep(who);

    if (who.state != st::afterSchool) {
        who.power -= 0.15f * who.speed * stepTime();
        who.hungry += 0.06f * who.speed * stepTime();
    }
}

namespace {
Ref<Character> followed(const Character& who) {
    Ref<Character> other = who.goal ? person(who.goalNo) : nullptr;
    return other && !other->isDead && mayFollow(who, *other) ? other : nullptr;
}
}  // namespace

bool isUndisturbed(const Character& who) {
    return who.inWomensToilet || who.inMensToilet || who.inDressingArea || isInBaths(who);
}

ObjectRef tubBeside(const Character& who) {
    constexpr float room = 4;
    constexpr vec3 up(0, 1, 0);
    const vec3 here = who.object().position();
    for (size_t place : {point::bath, point::bath0})
        if (const ObjectRef tub = who.main->pointAt(place);
            tub && glm::distance(tub->position(), here) < room && !isHidden(tub->position() + up, here + up))
            return tub;
    return nullptr;
}

bool mayTakePictures(const Character& who) { return !isUndisturbed(who) && !who.inOnsen && !tubBeside(who); }

bool mayFollow(const Character& who, const Character& other) {
    if (who.state == st::gotoCapture) return true;
    return !other.isBath && !isInBaths(other) && !tubBeside(other) && (who.sex == other.sex || !isUndisturbed(other));
}

bool goalHasMoved(Character& who) {
    if (who.timer > 0 || !who.goal) return false;
    bool inClub = who.clubNo > 0 &&
                  (who.state == st::toTennisClub || who.state == st::toSwimmingClub || who.state == st::toBaskeClub);
    if (!followed(who) && !inClub) return false;
    who.timer = 1 / std::max(1.f, Main::speed4);
    return distanceOnFloor(who.goal->position() + who.goalBias, who.goalSeen) > 1;
}

namespace {
/// By a wall, or by the rail between two flights of stairs: the way leads round it.
bool isCutOff(vec3 here, vec3 there) {
    constexpr float near = 0.5f;
    constexpr vec3 chest(0, 1.2f, 0);
    vec3 ground;
    if (flatDistance(nav::walkStraight(here, there), there) < near || !nav::nearest(there, near, ground)) return false;
    const nav::Path way = nav::findPath(here, ground);
    return !way.endsShort || lineBlocked(here + chest, there + chest);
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
    if (distance >= (culprit && !culprit->isJump ? 2 : 1.5f)) return false;
    if (isCutOff(here, who.goal->position())) return false;
    if (takesTurn(who, 6)) {  // several close in side by side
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

void walkAboard(Character& who, float step) {
    if (Ref<Character> other = followed(who)) who.goalPos = placeAboard(who, *other);
    vec3 at = who.object().localPosition(), way = who.goalPos - at;
    way.y = 0;
    quat turn = who.object().localRotation();
    constexpr float there = 0.1f;  // nobody stands closer on a floor as narrow as that
    who.isGoal = glm::length(way) < there;
    if (!who.isGoal) {
        turn = blend(turn, lookYaw(way, turn), stepTime() * 10 * Main::speed4);
        vec3 next = insideRide(who, stepAlongAisle(at, who.goalPos, step));
        if (isAisleBlocked(who, next))
            next = insideRide(who, moveTowards(at, {who.goalPos.x, at.y, who.goalPos.z}, step));
        who.isGoal = isAisleBlocked(who, next);  // nobody goes through others
        if (!who.isGoal) at = next;
    }
    setPace(who, who.isGoal ? 0 : who.speed * Main::speed2 * Main::speed4);
    at.y = who.rideFloorY;
    who.object().setLocalPose(at, turn);
}

namespace {
/// Over somebody's head, and over the roof above it.
vec3 hoverOver(const Character& other) {
    constexpr float sky = 40, above = 6, overRoof = 4;
    const vec3 place = other.object().position() + vec3(0, above, 0) + other.object().forward() * 4.f;
    const Hit roof = castRay({place.x, sky, place.z}, {0, -1, 0}, sky);
    return {place.x, std::max(place.y, roof ? roof.point.y + overRoof : 0), place.z};
}

/// Who has far to go rises over the roofs first.
void flyOn(Character& who) {
    constexpr float roofs = 18, far = 16, fast = 8;
    Ref<Character> other = followed(who);
    if (other) {
        who.goalPos = hoverOver(*other);
        if (ObjectRef carrier = who.object().parent()) who.goalPos = carrier->toLocal(who.goalPos);
    }
    const vec3 at = who.object().localPosition(), way = who.goalPos - at;
    const float distance = glm::length(way);
    const bool travels = flatDistance(at, who.goalPos) > far;
    who.speed = travels ? fast : distance < 2 ? 1 : other ? 1.5f : 3;
    who.isGoal = distance < nearEnough;
    if (who.isGoal) return who.object().setLocalPosition(who.goalPos);
    vec3 next = who.goalPos;
    if (travels) {
        constexpr float wide = 2.5f, ahead = 15;
        const bool rises = at.y < roofs || castSphere(who.object().position(), normalized({way.x, 0, way.z}), wide,
                                                      ahead, seesStandard, false, who.object());
        next = rises ? at + vec3(0, ahead, 0) : vec3(next.x, at.y, next.z);
    }
    const quat turn = who.object().localRotation();
    who.object().setLocalPose(moveTowards(at, next, stepTime() * who.speed * Main::speed2 * Main::speed4),
                              blend(turn, lookYaw(way, turn), stepTime() * Main::speed4));
}

void attendPartner(Character& who) {
    stayThere(who);
    turnToPartner(who);
    who.emotion += 0.5f * stepTime();
}
}  // namespace

float Character::waterDepth() const {
    const vec3 at = object().position();
    return inWater || isSwim || at.z < seaBegins ? std::max(waterSurface - at.y, 0.f) : 0;
}

bool Character::inSeaWater(int no2) {
    Ref<Character> c = person(no2);
    return c && isSea(c->object().position(), c->titan);
}
