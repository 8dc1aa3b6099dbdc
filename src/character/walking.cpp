// The last stage of a person's frame: on along the path, at the person's own speed.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"

namespace {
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

void Character::walkOn() {
    if (isMobile && mobileNo == vehicle::helicopter && BikeZenrin) turnRotors();
    if (isCommunicate && talkingNo >= 0) return attendPartner();
    if (wait || speed == 0 || isGoal) {
        if (!wait && (frameNumber() + no) % 12 == 0) standApart();
        makeRoom();
        if (inSeaWater(no)) {
            vec3 at = object().position();
            object().setPosition({at.x, -1.6f * titan, at.z});
            if (anim) anim->set("Swim", false);
        }
        return;
    }
    if (!getReadyToWalk()) return;

    float step = frameTime * speed * Main::speed2 * Main::speed4;
    if (isMobile && mobileNo == vehicle::helicopter) return flyOn();
    if (isBus) return walkAboard(step);
    if (state == st::gotoCapture && closeIn(step)) return;
    if (goalHasMoved()) {
        isGoal2 = false;  // there may be a way now
        return calcPath();
    }
    if (isGoal2) return makeRoom();
    makesRoom = vec3(0);
    if (!isMobile) {
        if ((frameNumber() + no) % 6 == 0) {
            mindOthers();
            cutCorner();
        }
        step *= crowding;
        setPace(speed * crowding * Main::speed2 * Main::speed4);
    }
    if (titan > 1 && main) step *= main->titanSpeed(no);
    walkCorners(step);
}

void Character::makeRoom() {
    const float length = glm::length(makesRoom);
    if (isSitdown || isSleep || object().parent()) makesRoom = vec3(0);
    if (length < 0.01f || makesRoom == vec3(0)) return setPace(0);
    const float step = std::min(length, frameTime * std::max(1.f, Main::speed4));
    object().setPosition(object().position() + makesRoom / length * step);
    makesRoom *= 1 - step / length;
    setPace(0.8f);
}

void Character::setPace(float pace) {
    if (anim) anim->set("speed", pace);
}

bool Character::getReadyToWalk() {
    isSitdown = isSleep = false;
    if (!anim) return true;
    if (isMobile) {
        anim->set("SitDown", true);
        if (mobileNo == vehicle::motorbike && BikeZenrin && BikeKourin) {
            bikeAngle = std::fmod(bikeAngle + speed * frameTime, 360.f);
            quat turn = euler(-600 * speed * frameTime, 0, 0);
            for (ObjectRef wheel : {BikeZenrin, BikeKourin}) wheel->setLocalRotation(wheel->localRotation() * turn);
        }
    } else if (!anim->playing("Walk") && !anim->playing("Run")) {  // who strides along has no pose left to end
        anim->set("Crouch", isCrouch);
        for (const char* pose :
             {"Piano", "BlackBoard", "Sleep", "SitDown", "SitDown2", "SitDown3", "typing", "Bath", "Sanity"})
            anim->set(pose, false);
        if (stillBusy(*anim)) {
            setPace(0);
            return false;
        }
        if (ob1) ob1->setOn(false);
        if (ob2) ob2->setOn(false);
    }
    if (isPoseDanceAnime) {
        isPoseDanceAnime = false;
        UpdateStatusName();
        anim->fadeTo("idle");
    }
    anim->rootMotion = false;
    return true;
}

void Character::walkCorners(float step) {
    if (path.corners.empty()) {
        isGoal2 = true;
        return setPace(0);
    }
    int last = int(path.corners.size()) - 1;
    index = std::clamp(index, 0, last);
    vec3 at = object().position(), direction(0);
    if (inSeaWater(no)) at.y = path.corners[size_t(index)].y;  // swims above the way
    bool ended = false;
    // However fast somebody is, the way leads over every corner.
    while (!ended) {
        NextPos = path.corners[size_t(index)];
        vec3 way = NextPos - at;
        float distance = glm::length(way);
        if (distance > 0) direction = way / distance;
        if (distance > step) {
            at += direction * step;
            if (sidestep != 0 && distance > 0.5f) {
                vec3 by = sidestep * step * vec3(direction.z, 0, -direction.x);
                if (flatDistance(nav::walkStraight(at, at + by), at + by) < 0.01f) at += by;
            }
            break;
        }
        at = NextPos;
        step -= distance;
        ended = index == last;
        if (!ended) {
            index++;
            keepLane(at);
        }
    }
    isSakamichi = std::abs(direction.y) > 0.1f;
    quat turn = object().rotation();
    vec3 ahead = normalized({direction.x, 0, direction.z});
    if (ahead != vec3(0) && glm::dot(ahead, transformForward) < 0.9999f)
        turn = rotateTowards(turn, yaw(yawOf(direction)), 900 * frameTime * std::max(1.f, Main::speed4));

    // Nobody ends inside the person followed.
    bool follows = bool(followed());
    if (ended || (follows && distanceOnFloor(at, goalPos) < nearEnough)) {
        if (follows && distanceOnFloor(followed()->object().position() + goalBias, goalSeen) > 1) return calcPath();
        isGoal = distanceOnFloor(at, goalPos) < nearEnough;
        isGoal2 = !isGoal;
        if (isGoal && !follows) at = goalPos;
        setPace(0);
    }
    bool swims = isSea(at, titan);
    if (swims) at.y = -1.6f * titan;
    if (anim) anim->set("Swim", swims && speed > 0.6f);
    object().setPose(at, turn);

    if (state != st::afterSchool) {
        power -= 0.15f * speed * frameTime;
        hungry += 0.06f * speed * frameTime;
    }
}

Ref<Character> Character::followed() const {
    Ref<Character> other = goal ? person(goalNo) : nullptr;
    return other && !other->isDead && mayFollow(*other) ? other : nullptr;
}

bool Character::mayFollow(const Character& other) const {
    if (sex == other.sex || state == st::gotoCapture) return true;
    return !(other.inWomensToilet || other.inMensToilet || other.inDressingArea || other.inOnsen2 || other.inOnsen3);
}

bool Character::goalHasMoved() {
    if (timer > 0 || !goal) return false;
    bool inClub = clubNo > 0 && (state == st::toTennisClub || state == st::toSwimmingClub || state == st::toBaskeClub);
    if (!followed() && !inClub) return false;
    timer = 1 / std::max(1.f, Main::speed4);
    return distanceOnFloor(goal->position() + goalBias, goalSeen) > 1;
}

bool Character::closeIn(float step) {
    if (!goal || goalNo < 0) return false;
    vec3 here = object().position(), way = goal->position() - here;
    float distance = glm::length(way);
    if (distance < nearEnough) {
        isGoal = true;
        setPace(0);
        return true;
    }
    Ref<Character> culprit = person(goalNo);
    if (distance >= (culprit && !culprit->isJump ? 2 : 1.5f)) return false;
    quat turn = blend(object().rotation(), lookYaw(way, object().rotation()), frameTime * 10 * Main::speed4);
    vec3 ahead = turn * vec3(0, 0, 1);
    object().setPose(here + normalized({ahead.x, way.y / distance, ahead.z}) * std::min(step, distance), turn);
    setPace(speed * Main::speed2 * Main::speed4);
    return true;
}

void Character::walkAboard(float step) {
    if (Ref<Character> other = followed()) {
        goalPos = other->object().localPosition() + goalBias;
        goalPos.y = rideFloorY;
    }
    vec3 at = object().localPosition(), way = goalPos - at;
    way.y = 0;
    quat turn = object().localRotation();
    isGoal = glm::length(way) < nearEnough;
    if (!isGoal) {
        turn = blend(turn, lookYaw(way, turn), frameTime * 10 * Main::speed4);
        at = insideRide(moveTowards(at, {goalPos.x, at.y, goalPos.z}, step));
    }
    setPace(isGoal ? 0 : speed * Main::speed2 * Main::speed4);
    at.y = rideFloorY;
    object().setLocalPose(at, turn);
}

void Character::flyOn() {
    Ref<Character> other = followed();
    speed = other ? 1.5f : 3;
    if (other) {
        goalPos = other->object().position() + vec3(0, 6, 0) + other->object().forward() * 4.f;
        if (ObjectRef carrier = object().parent()) goalPos = carrier->toLocal(goalPos);
    }
    vec3 at = object().localPosition(), way = goalPos - at;
    float distance = glm::length(way);
    isGoal = distance < nearEnough;
    if (isGoal) return object().setLocalPosition(goalPos);
    if (distance < 2) speed = 1;
    quat turn = object().localRotation();
    object().setLocalPose(moveTowards(at, goalPos, frameTime * speed * Main::speed2 * Main::speed4),
                          blend(turn, lookYaw(way, turn), frameTime * Main::speed4));
}

void Character::turnRotors() {
    bikeAngle = std::fmod(bikeAngle + 3 * frameTime, 360.f);
    BikeZenrin->setLocalRotation(BikeZenrin->localRotation() * yaw(bikeAngle));
    if (BikeKourin) BikeKourin->setLocalRotation(BikeKourin->localRotation() * euler(bikeAngle, 0, 0));
}

void Character::attendPartner() {
    setPace(0);
    emotion += 0.5f * frameTime;
    if (distCamera >= 8 || !Baloon) return;
    Baloon->setOn(true);
    if (Fukidasi) Fukidasi->setOn(true);
    LookAtNow(talkingNo);
    if (lookTarget != talkingNo) LookAtTarget(talkingNo);
}

float Character::waterDepth() const {
    const vec3 at = object().position();
    constexpr float shore = -200;
    return inWater || isSwim || at.z < shore ? std::max(waterSurface - at.y, 0.f) : 0;
}

bool Character::inSeaWater(int no2) {
    Ref<Character> c = person(no2);
    return c && isSea(c->object().position(), c->titan);
}
