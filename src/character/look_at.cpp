// Turning to somebody, and glancing at people who come near.
#include <algorithm>

#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "world/landmarks.h"

namespace {
/// True for people on a seat or in a saddle: they look where they sit.
bool sits(const Character& who) {
    // A person with isMobile set counts as carried only while attached to a parent object.
    const bool isCarried = who.strapped || (who.isMobile && who.object().parent());
    // Zombies who are off their feet may still turn, unless they are carried.
    return isCarried || (isOffFeet(who) && !who.zomFlag);
}
}  // namespace

// Turns the whole body at once, even on a seat; the LookAtNow overloads check for that first.
void Character::LookAtNow2(vec3 target) {
    vec3 ahead = target - object().position();
    // A target at the person's own position gives no direction, so the rotation stays as it is.
    if (glm::length(ahead) >= 1e-5f) object().setRotation(lookYaw(ahead, object().rotation()));
}

void Character::LookAtNow(vec3 target) {
    if (!sits(*this)) LookAtNow2(target);
}

void Character::LookAtNow(ObjectRef target) {
    if (target) LookAtNow(target->position());
}

void Character::LookAtNow(int no2) {
    if (no2 != no && person(no2)) LookAtNow(person(no2)->object().position());
}

// Call this when the target changes, not in each frame: it resets the weight, so the head would
// hardly begin to turn, and it grants a fresh set of glances.
void Character::LookAtTarget(int no2) {
    lookTarget = no2;
    lookWeight = 0;
    lookCount = 0;
}

vec3 facePoint(const Character& who) {
    // The order matters: somebody who died while crouching lies at 0.3, not 0.95.
    float up = who.isDead || who.sleep || who.isSleep ? 0.3f : who.isCrouch ? 0.95f : who.isSitdown ? 1.15f : 1.45f;
    return who.object().toWorld({0, up, 0});
}

bool isHidden(vec3 from, vec3 to) {
    if (!lineBlocked(from, to)) return false;
    // The quick test can't tell what is in the way, so the hits are examined one by one. Objects
    // named "barred" can be seen through; a single other hit hides the target.
    const std::vector<Hit> between = castRayThrough(from, to - from, glm::distance(from, to), seesStandard);
    return std::any_of(between.begin(), between.end(), [](const Hit& hit) { return hit.object->name() != "barred"; });
}

bool isWallBetween(const Character& one, const Character& other) {
    constexpr float overTheDesk = 0.8f;
    const vec3 here = one.object().position(), there = other.object().position();
    // Both ends of the line get this height, so it runs level. With both on a floor at 0, a
    // standing face at 1.45 and a lying one at 0.3 give 0.3, raised to 0.8 to pass over desks.
    const float high = std::max(std::min(facePoint(one).y, facePoint(other).y), there.y + overTheDesk);
    return isHidden({here.x, high, here.z}, {there.x, high, there.z});
}

// Run once per frame, as the weight moves by stepTime. The first match wins: booth lens, fixed
// point, partner in talk or cards, then a glance at lookTarget.
void Character::turnHead() {
    constexpr Animator::LookWeights glance{.all = 1, .body = 0.2f, .head = 0.5f, .eyes = 0.6f, .clamp = 1};
    auto look = [&](vec3 point, float weight) {
        Animator::LookWeights weights = glance;
        weights.all = weight;
        anim->lookAt(point, weights);
    };
    const ObjectRef lens = main->inPrecra && !isPlayer(*this) ? landmark(main2, mark::photoBoothLens) : nullptr;
    if (lens) return look(lens->position(), 0.5f);
    auto lookMore = [&] { return lookWeight = std::min(lookWeight + stepTime(), 1.f); };
    if (lookPoint) return look(*lookPoint, lookMore());
    if (Ref<Character> forced = person(isCommunicate ? lastCommunicateNo : lookTarget2)) {
        // Even if the slot is the person's own, the function ends here, so no glances at others
        // happen meanwhile.
        if (forced != this) look(facePoint(*forced), lookMore());
        return;
    }

    if (lookTarget < 0 || lookTarget == no) return;
    Ref<Character> other = person(lookTarget);
    if (!other) return;
    vec3 away = other->object().position() - object().position();
    if (std::abs(away.y) >= 2) return;  // on another floor
    float distance = glm::length(away);
    bool ahead = glm::dot(object().forward(), away) > 0;
    constexpr int enough = 4;  // glances at one person
    if (distance > 1 && distance < 4 && ahead && lookCount < enough) {
        // Counts a glance only in the step that completes the turn, and so must run before
        // lookMore raises the weight. From 0.99 with a step of 0.02 it counts once; then the
        // weight stays at 1. The fourth count ends the interest, and the head turns back.
        if (lookWeight < 1 && lookWeight + stepTime() >= 1) lookCount++;
        return look(facePoint(*other), lookMore());
    }
    // The head turns back slowly.
    lookWeight = std::max(lookWeight - 3 * stepTime(), 0.f);
    if (lookWeight > 0) look(facePoint(*other), lookWeight);
    // Between 4 and 10 the target is kept, so somebody who comes back gets the glances that are
    // left.
    if (distance > 10) lookTarget = -1;
}
