#include "engine/physics/ragdoll.h"

#include <glm/gtx/quaternion.hpp>

#include "engine/animation/skeleton.h"
#include "engine/files/data.h"
#include "engine/physics/parts.h"
#include "engine/physics/shapes.h"
#include "engine/render/figure.h"

namespace {
ComponentType<Ragdoll> ragdollType("Ragdoll");

/// The eleven parts of a fallen body. Widths are shares of its height; the masses add up to 51 kg.
struct LimbKind {
    Bone bone, end;             ///< the part reaches from the first to the second
    Bone partner;               ///< the part to which it is joined
    float width, beyond, mass;  ///< `beyond`: how much further than `end` it reaches
    Joint::Kind kind;
    vec3 limits;  ///< degrees; limb: swing aside, swing forward and back, twist; hinge: from, to
    float bends;  ///< a hinge bends forward (1) or back (-1)
};
constexpr LimbKind kinds[] = {
    // clang-format off
    {Bone::hips,         Bone::spine,        Bone::count,        0.075f, 0,      10,   Joint::Kind::limb,  {}, 0},
    {Bone::spine,        Bone::neck,         Bone::hips,         0.080f, 0,      14,   Joint::Kind::limb,  {35, 35, 20}, 0},
    {Bone::head,         Bone::head,         Bone::spine,        0.065f, 0.07f,  4,    Joint::Kind::limb,  {40, 40, 45}, 0},
    {Bone::leftArm,      Bone::leftForeArm,  Bone::spine,        0.028f, 0,      2,    Joint::Kind::limb,  {100, 100, 40}, 0},
    {Bone::leftForeArm,  Bone::leftHand,     Bone::leftArm,      0.024f, 0.05f,  1.5f, Joint::Kind::hinge, {0, 140, 0}, 1},
    {Bone::rightArm,     Bone::rightForeArm, Bone::spine,        0.028f, 0,      2,    Joint::Kind::limb,  {100, 100, 40}, 0},
    {Bone::rightForeArm, Bone::rightHand,    Bone::rightArm,     0.024f, 0.05f,  1.5f, Joint::Kind::hinge, {0, 140, 0}, 1},
    {Bone::leftUpLeg,    Bone::leftLeg,      Bone::hips,         0.042f, 0,      5,    Joint::Kind::limb,  {35, 65, 25}, 0},
    {Bone::leftLeg,      Bone::leftFoot,     Bone::leftUpLeg,    0.034f, 0.02f,  3,    Joint::Kind::hinge, {0, 70, 0}, -1},
    {Bone::rightUpLeg,   Bone::rightLeg,     Bone::hips,         0.042f, 0,      5,    Joint::Kind::limb,  {35, 65, 25}, 0},
    {Bone::rightLeg,     Bone::rightFoot,    Bone::rightUpLeg,   0.034f, 0.02f,  3,    Joint::Kind::hinge, {0, 70, 0}, -1},
    // clang-format on
};

/// Degrees by which a leg at rest points forward, because legs swing much farther forward than back.
constexpr float legAhead = 30;

/// The two ends of a body part, in the space of its bone.
struct Span {
    vec3 from{0}, to{0};
};
Span spanOf(const LimbKind& kind, float tall, const std::function<ObjectRef(Bone)>& at) {
    Span span{vec3(0), at(kind.bone)->toLocal(at(kind.end)->position())};
    if (kind.bone == Bone::hips) {  // the hips reach from one thigh to the other
        span = {at(Bone::leftUpLeg)->localPosition(), at(Bone::rightUpLeg)->localPosition()};
    } else if (kind.beyond > 0) {
        vec3 along = normalized(span.to);
        span.to += (along == vec3(0) ? vec3(0, 1, 0) : along) * kind.beyond * tall;
    }
    return span;
}
/// A person's height. The thigh is 0.23 of it in everybody.
float heightOf(const ObjectRef& shin) { return glm::length(shin->localPosition()) / 0.23f; }

/// Turns a collider into a capsule between two points of a bone.
void spanCapsule(Collider& c, vec3 from, vec3 to, float radius) {
    vec3 along = to - from;
    float length = glm::length(along);
    c.shape = Collider::Shape::capsule;
    c.centre = (from + to) / 2.f;
    c.size = {radius, length + radius, radius};
    if (length > 1e-4f) c.turn = glm::rotation(vec3(0, 1, 0), along / length);
}

/// Joins a limb to its partner. `along` is the direction in which the limb reaches.
Ref<Joint> hangOn(const Ref<Body>& partner, Object& bone, const LimbKind& kind, vec3 along) {
    const Ref<Joint> joint = bone.add<Joint>();
    joint->kind = kind.kind;
    const bool isThigh = kind.bone == Bone::leftUpLeg || kind.bone == Bone::rightUpLeg;
    joint->neutral = euler(isThigh ? -legAhead : 0, 0, 0);  // the same in whatever pose the person falls
    if (kind.kind == Joint::Kind::hinge) {
        joint->axis = glm::cross(along, vec3(0, 0, kind.bends));
        joint->from = kind.limits.x, joint->to = kind.limits.y;
    } else {
        joint->axis = along;
        joint->swing = kind.limits;
    }
    joint->connect(partner);
    return joint;
}
}  // namespace

void Ragdoll::fall(vec3 impulse, std::string_view bone) {
    if (!fallen_) loseHold();
    if (!fallen_ || impulse == vec3(0)) return;
    if (Ref<Body> pushed = bone.empty() ? limbs_.front().body : body(bone)) pushed->push(impulse);
}

/// Gives each part of the body a collider, a rigid body and a joint. Does nothing if a bone is missing.
void Ragdoll::loseHold() {
    std::array<ObjectRef, boneCount> bones;
    Ref<Figure> figure = object().get<Figure>();
    for (size_t i = 0; i < boneCount; i++)
        bones[i] = figure ? figure->bone(Bone(i)) : object().findNamed(boneName(Bone(i)), true);
    auto at = [&](Bone b) { return bones[size_t(b)]; };
    if (std::any_of(std::begin(kinds), std::end(kinds), [&](auto& k) { return !at(k.bone) || !at(k.end); })) return;

    if (Ref<Animator> animator = object().get<Animator>()) animator->letGo();
    fallen_ = true;
    since_ = calm_ = 0;
    off_ = vec3(0);
    const float tall = heightOf(at(Bone::leftLeg));
    for (const LimbKind& kind : kinds) {
        Limb limb;
        limb.bone = at(kind.bone);
        limb.standingAt = limb.bone->localPosition();
        limb.standingTurn = limb.bone->localRotation();
        limb.bone->setLayer(Layer::ignoreRaycast);

        limb.body = limb.bone->get<Body>();
        limb.hadBody = bool(limb.body);
        if (!limb.hadBody) limb.body = limb.bone->add<Body>();
        limb.body->mass = kind.mass;
        limb.body->drag = 0.05f;
        limb.body->angularDrag = 0.8f;
        limb.body->spinLimit = 15;
        PhysicsParts::of(*limb.body)->family = &object();
        limb.body->setKinematic(false);

        limb.collider = limb.bone->add<Collider>();
        const auto [from, to] = spanOf(kind, tall, at);
        spanCapsule(*limb.collider, from, to, kind.width * tall);
        for (const Limb& other : limbs_)  // none yet for the hips, which are joined to nothing
            if (other.bone == at(kind.partner)) limb.joint = hangOn(other.body, *limb.bone, kind, normalized(to));
        limbs_.push_back(limb);
    }
}

/// Removes what the fall added to the bones.
void Ragdoll::letGo() {
    for (Limb& limb : limbs_) {
        if (!limb.bone) continue;
        if (limb.joint) limb.bone->remove(limb.joint);
        if (limb.collider) limb.bone->remove(limb.collider);
        if (!limb.body) continue;
        if (limb.hadBody) {
            PhysicsParts::of(*limb.body)->family = nullptr;
            PhysicsParts::of(*limb.body)->rides = false;
            limb.body->setKinematic(true);
        } else {
            limb.bone->remove(limb.body);
        }
    }
}

void Ragdoll::getUp() {
    if (!fallen_) return;
    ObjectRef hips = limbs_.front().bone;
    vec3 lies = hips ? hips->position() : object().position();
    quat turn = hips ? hips->rotation() : object().rotation();
    letGo();
    fallen_ = false;
    cabin = {};
    Hit ground = castRay(lies + vec3(0, 0.3f, 0), {0, -1, 0}, 40);  // looks 40 m down, because a giant's hips lie high
    object().setPosition(ground ? ground.point : lies);
    if (Ref<Animator> animator = object().get<Animator>()) {
        if (hips) hips->setPose(lies, turn);
        animator->takeBack();
    } else {
        for (Limb& limb : limbs_)
            if (limb.bone) limb.bone->setLocalPose(limb.standingAt, limb.standingTurn);
    }
    limbs_.clear();
}

/// Lets each limb float in water, and slows it.
void Ragdoll::swim() {
    constexpr float half = 0.03f;  // metres under water at which a limb floats
    for (const Limb& limb : limbs_) {
        const float depth = limb.body && limb.collider ? water - limb.bone->toWorld(limb.collider->centre).y : 0;
        if (depth <= 0) continue;
        limb.body->setVelocity(limb.body->velocity() * 0.88f +
                               vec3(0, 9.81f * physicsTime * std::min(depth / half, 2.f), 0));
        if (depth > 0.25f && since_ < 2) calm_ = 0;
    }
}

namespace {
/// Raises a body's speed in a direction to at least `least`.
void hurry(Body& body, vec3 direction, float least) {
    const vec3 speed = body.velocity();
    const float lacks = least - glm::dot(speed, direction);
    if (lacks > 0) body.setVelocity(speed + direction * lacks);
}
}  // namespace

/// Pushes head, trunk and hands out of the places in `taken`. Hips, chest and head are the first three limbs.
void Ragdoll::makeWay() {
    constexpr float eager = 10, fastest = 3.5f, high = 1.3f;  // per second, metres a second, metres
    for (size_t i = 0; i < limbs_.size(); i++) {
        const Limb& limb = limbs_[i];
        const bool isHand = kinds[i].bone == Bone::leftForeArm || kinds[i].bone == Bone::rightForeArm;
        if (!limb.body || !limb.collider || (i > 2 && !isHand)) continue;
        const vec3 end = limb.collider->turn * vec3(0, isHand ? limb.collider->size.y / 2 : 0, 0);
        const vec3 here = limb.bone->toWorld(limb.collider->centre + end);
        for (const Taken& place : taken) {
            const float radius = isHand ? place.hands : place.radius;
            vec3 out(here.x - place.at.x, 0, here.z - place.at.z);
            const float away = glm::length(out);
            if (away >= radius || std::abs(here.y - place.at.y) > high) continue;
            out = away > 0.01f ? out / away : vec3(1, 0, 0);
            hurry(*limb.body, out, std::min((radius - away) * eager, fastest));
        }
    }
}

void Ragdoll::leadTo(vec3 place, float longest) {
    constexpr float step = 0.12f, leap = 1;
    constexpr size_t kept = 40;
    lag_ = longest;
    const vec3 chest = limbs_.size() > 1 && limbs_[1].bone ? limbs_[1].bone->position() : place;
    if (way_.empty() || glm::distance(way_.front(), place) > leap) way_ = {place, {chest.x, place.y, chest.z}};
    way_.front() = place;
    if (glm::distance(place, way_[1]) > step) way_.insert(way_.begin(), place);
    if (way_.size() > kept) way_.pop_back();
}

namespace {
/// Finds the point of a path that is nearest to `from`, and returns its distance from the path's start. Where the path
/// leads back on itself, the newer part counts.
float lagOn(const std::vector<vec3>& way, vec3 from, vec3& nearest) {
    constexpr float newer = 0.1f;
    float passed = 0, lag = 0, least = 1e9f;
    for (size_t i = 0; i + 1 < way.size(); i++) {
        const vec3 along = way[i + 1] - way[i];
        const float length = glm::length(along);
        const float share = length > 0 ? std::clamp(glm::dot(from - way[i], along) / (length * length), 0.f, 1.f) : 0;
        const vec3 point = way[i] + along * share;
        if (const float away = glm::distance(point, from); away < least - newer || (i == 0 && away < least))
            least = away, lag = passed + length * share, nearest = point;
        passed += length;
    }
    return lag;
}
vec3 placeOn(const std::vector<vec3>& way, float lag) {
    for (size_t i = 0; i + 1 < way.size(); i++) {
        const float length = glm::distance(way[i], way[i + 1]);
        if (lag <= length) return length > 0 ? glm::mix(way[i], way[i + 1], lag / length) : way[i];
        lag -= length;
    }
    return way.back();
}
}  // namespace

void Ragdoll::comeAlong() {
    constexpr float eager = 6, fastest = 3, ahead = 0.3f;  // per second, metres a second, metres
    constexpr float shares[] = {1.35f, 1, 0.8f};           // hips, chest and head, as shares of the chest's longest lag
    for (size_t i = 0; i < 3 && i < limbs_.size(); i++) {
        const Limb& limb = limbs_[i];
        if (!limb.body || !limb.collider) continue;
        const vec3 here = limb.bone->toWorld(limb.collider->centre);
        vec3 nearest(here);
        const float lag = lagOn(way_, here, nearest), late = lag - lag_ * shares[i];
        vec3 wish = vec3(nearest.x - here.x, 0, nearest.z - here.z) * glm::smoothstep(0.5f, 0.9f, lag / lag_);
        if (late > 0) wish += normalized(placeOn(way_, std::max(lag - ahead, 0.f)) - nearest) * late;
        hurry(*limb.body, normalized(wish), std::min(glm::length(wish) * eager, fastest));
    }
}

void Ragdoll::stayInside() {
    constexpr float eager = 8, fastest = 3;  // per second, metres a second
    for (const Limb& limb : limbs_) {
        if (!limb.body || !limb.collider) continue;
        const vec3 here = limb.bone->toWorld(limb.collider->centre), there = cabin.floor->toLocal(here);
        const vec3 inside(std::clamp(there.x, -cabin.room.x, cabin.room.x), there.y,
                          std::clamp(there.z, -cabin.room.y, cabin.room.y));
        const vec3 way = cabin.floor->toWorld(inside) - here;
        if (inside != there) hurry(*limb.body, normalized(way), std::min(glm::length(way) * eager, fastest));
    }
}

void Ragdoll::leaveSeat() {
    constexpr float lasts = 4, eager = 5, fastest = 1.8f;  // seconds, per second, metres a second
    constexpr float up = 0.2f, stuck = 0.05f, struggles = 1.8f;
    if (since_ > lasts) off_ = vec3(0);
    for (const Limb& limb : limbs_) {
        if (!limb.body || !limb.collider) continue;
        const Collider& bar = *limb.collider;
        const vec3 half = bar.turn * vec3(0, bar.size.y / 2, 0);
        float left = glm::dot(edge_ - limb.bone->toWorld(bar.centre), off_);
        for (const vec3& end : {limb.bone->toWorld(bar.centre - half), limb.bone->toWorld(bar.centre + half)})
            // A heel is still up on the chair.
            if (end.y - edge_.y > up) left = std::max(left, glm::dot(edge_ - end, off_));
        if (left > stuck && since_ < struggles) calm_ = 0;
        if (left > 0) hurry(*limb.body, off_, std::min(left * eager, fastest));
    }
}

/// Keeps together a body that hangs from a hand: the hips stay below the chest, and each limb at its place. Joints
/// between such small parts would give way.
void Ragdoll::hang() {
    constexpr float sways = 0.9f, eager = 10, together = 0.6f, holds = 35;
    const Limb &hips = limbs_[0], &chest = limbs_[1];
    if (!hips.body || !chest.body) return;
    const vec3 way = chest.bone->position() - hips.bone->position(), speed = chest.body->velocity();
    for (const Limb& limb : limbs_) {
        if (!limb.body) continue;
        limb.body->setSpin(limb.body->spin() * sways);
        const ObjectRef above = limb.joint ? limb.bone->parent() : nullptr;
        const vec3 torn = above ? above->toWorld(limb.standingAt) - limb.bone->position() : vec3(0);
        limb.body->setVelocity(glm::mix(limb.body->velocity(), speed, together) + torn * holds);
    }
    hips.body->setVelocity({speed.x + way.x * eager, hips.body->velocity().y, speed.z + way.z * eager});
}

/// Moves the limbs, and calms them after a fall, so that nobody trembles for long, however the limbs lie on each other.
void Ragdoll::onPhysicsStep() {
    if (!fallen_) return;
    for (const Limb& limb : limbs_)
        if (limb.body) PhysicsParts::of(*limb.body)->rides = bool(cabin.floor);
    if (atRest()) return;
    constexpr float settles = 0.8f, lies = 1.6f;  // seconds
    // After 2 s, a fast limb counts as falling only if the hips have moved on, too. Otherwise it is caught between
    // things and jerks.
    const bool isNew = since_ < 2;
    const float flung = isNew ? 1.2f : 4;  // metres a second
    const vec3 hips = limbs_.front().bone ? limbs_.front().bone->position() : vec3(0);
    const bool falls = isNew || glm::distance(hips, flungAt_) > 1;
    since_ += physicsTime;
    calm_ += physicsTime;
    swim();
    if (!way_.empty()) comeAlong();
    if (off_ != vec3(0)) leaveSeat();
    if (!taken.empty()) makeWay();
    if (cabin.floor) stayInside();
    for (const Limb& limb : limbs_) {
        if (!limb.body) continue;
        if (falls && glm::length(limb.body->velocity()) > flung) {
            calm_ = 0;
            flungAt_ = hips;
        }
        const BodyPart& part = *PhysicsParts::of(*limb.body);
        for (const JointPart* joint : part.joints)  // somebody holds on to the body
            if (joint->ours && joint->theirs && joint->ours->family != joint->theirs->family) calm_ = 0;
    }
    if (hangs) hang();
    if (calm_ < settles) return;
    for (const Limb& limb : limbs_) {
        btRigidBody* rigid = limb.body ? PhysicsParts::of(*limb.body)->rigid.get() : nullptr;
        if (!rigid || !rigid->isActive()) continue;
        const float kept = calm_ < lies ? 0.9f : 0.2f;  // slows it without waking it
        rigid->setLinearVelocity(rigid->getLinearVelocity() * kept);
        rigid->setAngularVelocity(rigid->getAngularVelocity() * kept);
        if (calm_ > lies + 0.2f) rigid->forceActivationState(ISLAND_SLEEPING);
    }
}

bool Ragdoll::atRest() const {
    return fallen_ &&
           std::none_of(limbs_.begin(), limbs_.end(), [](const Limb& l) { return l.body && !l.body->asleep(); });
}

float Ragdoll::speed() const {
    if (!fallen_ || atRest() || !limbs_.front().body) return 0;
    return glm::length(limbs_.front().body->velocity());
}

Ref<Body> Ragdoll::body(std::string_view bone) const {
    for (ObjectRef o = object().findNamed(bone, true); o && o != &object(); o = o->parent())
        for (const Limb& limb : limbs_)
            if (limb.bone == o) return limb.body;
    return nullptr;
}

void Ragdoll::moveBy(vec3 offset) { object().setPosition(object().position() + offset); }

void Ragdoll::onDestroy() {
    if (fallen_) letGo();
    fallen_ = false;
}

void Ragdoll::read(const Data&) {}
