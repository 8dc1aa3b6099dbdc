#include "social/together.h"

#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"

bool isUp(const Character& who) {
    return isHuman(who) && !who.mayuFlag && !isAsleep(who) && !isPetrified(who) && who.isNoRagDoll && !who.isMobile &&
           !bearerOf(who);
}

bool isOnItsFeet(const Character& who) { return isUp(who) && !who.freeze; }

Together::Side::Side(Character& who)
    : who((who.stopTaklingEachOther(), who)),
      sat(who.isSitdown || (who.seat && who.isPoseDanceAnime) ? restOf(who) : Pose::stand),
      at(who.object().position()),
      turn(who.object().rotation()),
      state(who.state),
      still(who, &Character::freeze) {
    who.showTalkText("");
    if (!who.isNoRagDoll || isPetrified(who)) return;  // keeps still anyway
    who.standUp();
    who.routine.hold();  // the previous activity continues afterwards
}

Together::Side::~Side() {
    if (who) who->routine.resume();
    constexpr float near = 3;
    if (sat == Pose::stand || !who || !isUp(*who) || who->state != state) return;
    if (glm::distance(who->object().position(), at) > near) return;
    who->object().setPose(at, turn);
    takePose(*who, sat);
}

Together::Together(Character& a, Character& b) : one(a), other(b), first_(a), second_(b) {}

Together::operator bool() const {
    constexpr float parted = 4;
    return one && other && isUp(*one) && isUp(*other) &&
           glm::distance(one->object().position(), other->object().position()) < parted;
}

vec3 roomToBow(const Character& who, const Character& other) {
    constexpr float away = 1.05f;
    const vec3 here = who.object().position(), there = other.object().position();
    const float distance = flatDistance(here, there), room = away * spaceBetween(who, other);
    if (distance >= room || distance < 0.01f) return here;
    return here + flat(here - there) / distance * (room - distance);
}

Routine<> comeTogether(Ref<Character> one, vec3 place, Ref<Character> other) {
    const vec3 start = one->object().position();
    const vec3 goal = nav::walkStraight(start, place);
    constexpr float pace = 1.4f, turning = 500;
    auto turnTo = [](Character& who, vec3 at) {
        const quat now = who.object().rotation(), wanted = lookYaw(at - who.object().position(), now);
        who.object().setRotation(rotateTowards(now, wanted, turning * frameTime));
        return std::abs(glm::dot(who.object().rotation(), wanted)) > 0.9999f;
    };
    for (float left = 1; left > 0 && one && other && isUp(*one) && isUp(*other); left -= frameTime) {
        const vec3 at = moveTowards(one->object().position(), goal, pace * frameTime);
        const bool arrives = glm::distance(at, goal) < 0.01f;
        one->object().setPosition(at);
        if (one->anim) one->anim->set("speed", arrives ? 0 : 0.8f);
        const bool face = turnTo(*one, other->object().position());
        if (turnTo(*other, at) && face && arrives) break;
        co_await nextFrame();
    }
    if (one && one->anim) one->anim->set("speed", 0);
}
