// Collider, Body and Joint, the components that the game uses.
#include "engine/base/log.h"
#include "engine/files/data.h"
#include "engine/physics/parts.h"

namespace {
ComponentType<Collider> colliderType("Collider");
ComponentType<Body> bodyType("Body");
ComponentType<Joint> jointType("Joint");
PhysicsParts& parts() { return PhysicsParts::get(); }
}  // namespace

// --- Collider

void Collider::onCreate() {
    part_ = new ColliderPart(*this);
    object().tellMoves(Object::physics);
}

void Collider::onSwitched(bool runs) {
    if (!part_) return;
    // At once, so that its touches end even if it is shown again in the same frame.
    if (!runs) parts().withdraw(*part_);
    parts().refresh(*part_);
}

void Collider::onStart() {
    part_->started = true;
    parts().refresh(*part_);  // fields may have changed since it was measured
}

void Collider::onDestroy() {
    if (!part_) return;
    parts().remove(*part_);
    delete part_;
    part_ = nullptr;
}

void Collider::setShape(Shape newShape, vec3 newSize, vec3 newCentre) {
    if (shape == newShape && size == newSize && centre == newCentre) return;
    shape = newShape;
    size = newSize;
    centre = newCentre;
    parts().refresh(*part_);
}

// Replaces the mesh without comparing it to the old one, unlike setShape(). Both lists are moved
// into the part, so a caller that moves them in avoids a copy.
void Collider::setMesh(std::vector<vec3> points, std::vector<uint32_t> corners) {
    shape = Shape::mesh;
    part_->points = std::move(points);
    part_->corners = std::move(corners);
    part_->newMesh = true;
    parts().refresh(*part_);
}

const std::vector<vec3>& Collider::meshPoints() const { return part_->points; }
const std::vector<uint32_t>& Collider::meshCorners() const { return part_->corners; }

void Collider::setTrigger(bool on) {
    if (trigger == on) return;
    if (on && part_->leaf) parts().wakeAround(part_->bounds);  // what rests on it has to fall now
    trigger = on;
    parts().refresh(*part_);
}

// Treats the point as a ball of radius 0. A point exactly on the surface has distance 0 and counts
// as inside; a mesh contains nothing.
bool Collider::contains(vec3 point) const {
    if (shape == Shape::mesh) return false;
    return gapBetween(Round{point, point, 0}, parts().formOf(*part_)).distance <= 0;
}

vec3 Collider::closestPoint(vec3 point) const {
    Gap gap = gapBetween(Round{point, point, 0}, parts().formOf(*part_), 1e5f);
    return gap.distance <= 0 ? point : gap.point;
}

void Collider::read(const Data& data) {
    if (data.isList()) {  // several shapes on one object
        std::vector<Data> all = data.list();
        // The first entry fills this collider, and each further one a new collider on the same
        // object: three entries add two.
        for (size_t i = 0; i < all.size(); i++) {
            (i ? object().add<Collider>() : Ref<Collider>(this))->read(all[i]);
            all[i].complainAboutRest("Collider");
        }
        return;
    }
    // If several shapes are given, the last one tested wins, in the order box, sphere, capsule,
    // cylinder.
    if (data.has("box")) shape = Shape::box, size = data.triple("box");
    if (data.has("sphere")) shape = Shape::sphere, size = vec3(data.number("sphere"));
    for (auto [word, kind] : {std::pair{"capsule", Shape::capsule}, std::pair{"cylinder", Shape::cylinder}})
        if (data.has(word)) {
            // A pair of 0.3 and 1.8 gives the size (0.3, 1.8, 0.3).
            vec2 measures = data.pair(word);  // radius and total height
            shape = kind, size = {measures.x, measures.y, measures.x};
        }
    centre = data.triple("at", centre);
    turn = data.turn("turn", turn);
    trigger = data.flag("trigger", trigger);
    sensor = data.flag("sensor", sensor);
    parts().refresh(*part_);
}

// --- Body

void Body::onCreate() {
    part_ = new BodyPart(object(), this);
    // writeBack() sorts bodies of equal depth by this number, so their order doesn't depend on
    // where they lie in memory.
    part_->number = parts().bodyNumber++;
    // Only a default: read() replaces it if the data has a mass.
    if (object().layer() == Layer::effect) mass = 0.1f;  // cartridges and shards
    object().tellMoves(Object::physics);
    parts().bodies++;
}

void Body::onSwitched(bool runs) {
    if (!part_) return;
    parts().refreshBelow(object());
    // Also handles a change of layer while the body keeps running. Without a change of either, the
    // body keeps its place in the library's world.
    if (runs == part_->runs && object().layer() == part_->layer) return;
    // The library asks collide() about the layers when it forms a pair. Taking the body out and
    // bringing it back lets its pairs be judged anew.
    parts().rest(*part_);
    part_->runs = runs;
    part_->layer = object().layer();
    part_->stale = part_->moved = true;
    if (runs) parts().wake(*part_);
}

void Body::onStart() { parts().applySettings(*part_); }

void Body::onDestroy() {
    if (!part_) return;
    // Must come before the delete: it clears the pointers that colliders and joints hold to this
    // body. The joints themselves live on with one side empty.
    parts().forget(*part_);
    parts().bodies--;
    delete part_;
    part_ = nullptr;
}

void Body::setKinematic(bool on) {
    if (kinematic == on) return;
    // Comes first, because leaving the library's world needs the rigid body and the ties that are
    // dropped below.
    parts().rest(*part_);
    // build() takes the speed from the rigid body or, without one, from these fields. With both
    // cleared, the body starts at rest.
    part_->velocity = part_->spin = vec3(0);
    part_->rigid = nullptr;
    for (JointPart* joint : part_->joints) joint->tie = nullptr;
    kinematic = on;
    part_->stale = part_->moved = true;
    parts().refreshBelow(object());
    parts().wake(*part_);
}

void Body::setGravity(bool on) {
    if (gravity == on) return;
    gravity = on;
    parts().applySettings(*part_);
    // A sleeping body isn't simulated, so without this it would stay where it is when its gravity
    // returns.
    parts().wake(*part_);
}

vec3 Body::velocity() const {
    if (!part_->falls()) return vec3(0);
    return part_->rigid ? fromBullet(part_->rigid->getLinearVelocity()) : part_->velocity;
}
vec3 Body::spin() const {
    if (!part_->falls()) return vec3(0);
    return part_->rigid ? fromBullet(part_->rigid->getAngularVelocity()) : part_->spin;
}
void Body::setVelocity(vec3 velocity) {
    if (!part_->falls()) return;
    // rigid() first rebuilds a stale body, so there is a rigid body to take the speed even before
    // the first step.
    parts().rigid(*part_)->setLinearVelocity(toBullet(velocity));
    parts().wake(*part_);
}
void Body::setSpin(vec3 spin) {
    if (!part_->falls()) return;
    parts().rigid(*part_)->setAngularVelocity(toBullet(spin));
    parts().wake(*part_);
}
void Body::push(vec3 impulse) {
    if (!part_->falls()) return;
    // Acts on the centre of mass, so it adds no spin. An impulse of 2 changes the speed of a body
    // of mass 0.5 by 4.
    parts().rigid(*part_)->applyCentralImpulse(toBullet(impulse));
    parts().wake(*part_);
}
// wake() skips bodies that don't fall, so these count as asleep, too.
bool Body::asleep() const { return !part_->awake; }

void Body::read(const Data& data) {
    mass = data.number("mass", mass);
    kinematic = data.flag("kinematic", kinematic);
    gravity = data.flag("gravity", gravity);
    drag = data.number("drag", drag);
    angularDrag = data.number("angularDrag", angularDrag);
    friction = data.number("friction", friction);
    spinLimit = data.number("spinLimit", spinLimit);
    torque = data.triple("torque", torque);
    // Friction enters the rigid body only when build() makes it, so applySettings() wouldn't be
    // enough here.
    part_->stale = true;
    parts().refreshBelow(object());
}

// --- Joint

void Joint::onCreate() { part_ = new JointPart(*this); }

// Undoes the old connection before it makes a new one, so null simply cuts the joint. simulate()
// does that with broken joints, and onDestroy() before it deletes the part.
void Joint::connect(Ref<Body> to) {
    for (BodyPart* side : {part_->ours, part_->theirs})
        if (side) {
            // The library holds a plain pointer to the tie, so it has to let go before the tie is
            // deleted below. Both sides wake, as they may have lost their hold.
            parts().untie(*part_);
            parts().wake(*side);
            std::erase(side->joints, part_);
        }
    part_->tie = nullptr;
    part_->ours = part_->theirs = nullptr;
    partner = to;
    Ref<Body> mine = object().get<Body>();
    // Both sides stay null here, and tie() then skips the joint. If only this object's Body was
    // lacking, onStart() tries again, because `partner` is already set.
    if (!to || !mine || to == mine) return;
    part_->ours = PhysicsParts::of(*mine);
    part_->theirs = PhysicsParts::of(*to);
    quat back = glm::inverse(glm::normalize(to->object().rotation()));
    // The anchor as seen from the partner, turned but not scaled. With an unturned partner at (2,
    // 0, 0) and the anchor at (2, 1, 0) in the world, it is (0, 1, 0). So the poses at this moment
    // decide where the two are held together.
    part_->anchorThere = back * (object().toWorld(anchor) - to->object().position());
    // Without a given neutral turn, the present one between the two bodies becomes the joint's
    // zero position.
    part_->turnThere = neutral.value_or(back * glm::normalize(object().rotation()));
    for (BodyPart* side : {part_->ours, part_->theirs}) {
        // Both bodies list the joint, since bring() ties the joints of whichever body comes into
        // the library's world.
        side->joints.push_back(part_);
        parts().wake(*side);
    }
}

void Joint::onStart() {
    // read() only finds the partner; the connection is made here. One that code has already made
    // is left alone, because connecting again would measure the anchor anew.
    if (partner && !part_->ours) connect(partner);
}

void Joint::onSwitched(bool runs) {
    if (!part_) return;
    // Keeps the tie itself, so that tie() can put it back when the joint runs again.
    if (!runs) parts().untie(*part_);
    for (BodyPart* side : {part_->ours, part_->theirs})
        if (side) parts().wake(*side);
}

void Joint::onDestroy() {
    if (!part_) return;
    connect(nullptr);
    delete part_;
    part_ = nullptr;
}

void Joint::read(const Data& data) {
    static constexpr std::pair<const char*, Kind> kinds[] = {
        {"fixed", Kind::fixed}, {"hinge", Kind::hinge}, {"ball", Kind::ball}, {"limb", Kind::limb}};
    // A missing kind means fixed, whereas the fields below keep their values. An unknown word
    // leaves the kind as it was.
    std::string word = data.text("kind", "fixed");
    auto found = std::find_if(std::begin(kinds), std::end(kinds), [&](auto& k) { return word == k.first; });
    if (found == std::end(kinds))
        data.complain("there is no joint " + word);
    else
        kind = found->second;
    anchor = data.triple("anchor", anchor);
    axis = data.triple("axis", axis);
    // In degrees. A hinge is limited only if `from` is less than `to`, so 0 and 0 let it turn
    // freely.
    vec2 limits = data.pair("limits", {from, to});
    from = limits.x, to = limits.y;
    swing = data.triple("swing", swing);
    // With 0 or less, tie() sets no threshold and the joint doesn't break.
    breakForce = data.number("breakForce", breakForce);
    if (!data.has("partner")) return;
    // The partner is given by name: search below each ancestor in turn, the nearest first.
    std::string name = data.text("partner");
    // Starts at the parent. A match without a Body leaves `partner` null, and the search goes on
    // one level up.
    for (ObjectRef above = object().parent(); above && !partner; above = above->parent())
        if (ObjectRef named = above->findNamed(name, true)) partner = named->get<Body>();
    if (!partner) data.complain("there is no body " + name);
}
