// Keeps the trees in step with the scene: who exists, where it stands, to which body it belongs.
#include "engine/physics/parts.h"

namespace {
constexpr float margin = 0.7f;  ///< room round moving things, so that the tree changes only every few steps

BodyPart* ownerOf(const Object& object) {
    for (const Object* o = &object; o; o = o->parent().get())
        if (Ref<Body> body = o->get<Body>(); body && body->runs()) return PhysicsParts::of(*body);
    return nullptr;
}

uint16_t wishesOf(const Object& object) {
    uint16_t wishes = 0;
    for (Component* c : object.components())
        if (c && !c->perished()) wishes |= c->steps() & (Component::touch | Component::touchStay);
    return wishes;
}
}  // namespace

PhysicsParts& PhysicsParts::get() {
    static auto* all = new PhysicsParts;
    return *all;
}

void PhysicsParts::refresh(ColliderPart& part) {
    if (part.waiting) return;
    part.waiting = true;
    waiting.push_back(&part);
}

void PhysicsParts::refreshBelow(Object& object) {
    for (Component* c : object.components())
        if (c && typeid(*c) == typeid(Collider))
            if (ColliderPart* part = of(static_cast<Collider&>(*c))) refresh(*part);
    for (Object& child : object.children()) refreshBelow(child);
}

void PhysicsParts::remove(ColliderPart& part) {
    withdraw(part);
    if (part.waiting) std::erase(waiting, &part);
    if (part.changed) std::erase(changed, &part);
}

void PhysicsParts::change(ColliderPart& part) {
    part.changedAt = steps;
    if (part.changed) return;
    part.changed = true;
    changed.push_back(&part);
}

void PhysicsParts::sync() {
    for (ObjectRef& object : Scene::takeMoved(Object::physics))
        if (object) follow(*object);
    if (waiting.empty()) return;
    bool many = waiting.size() > 400 && 2 * waiting.size() > size_t(colliders);
    for (size_t i = 0; i < waiting.size(); i++) {
        waiting[i]->waiting = false;
        settle(*waiting[i]);
    }
    waiting.clear();
    if (many)  // a scene was loaded: the order in which things came makes a poor tree
        for (btDbvt& tree : trees) tree.optimizeTopDown();
}

void PhysicsParts::follow(Object& object) {
    uint16_t wishes = wishesOf(object);
    for (Component* c : object.components()) {
        if (!c || c->perished()) continue;
        if (typeid(*c) == typeid(Collider)) {
            ColliderPart* part = of(static_cast<Collider&>(*c));
            if (!part || part->waiting) continue;
            if (part->wishes == wishes)
                place(*part);
            else
                settle(*part);
        } else if (typeid(*c) == typeid(Body)) {
            BodyPart* part = of(static_cast<Body&>(*c));
            if (!part) continue;
            if (std::exchange(part->wishes, wishes) != wishes) refreshBelow(object);
            bodyMoved(*part);
        }
    }
}

Form PhysicsParts::formOf(ColliderPart& part) {
    sync();
    return part.leaf ? part.form : measure(part);
}

Form PhysicsParts::measure(ColliderPart& part) {
    const Collider& c = part.collider;
    vec3 size = glm::abs(part.object.size());
    Form form;
    form.shape = c.shape;
    form.centre = part.object.toWorld(c.centre);
    form.axes = glm::mat3_cast(glm::normalize(part.object.rotation() * c.turn));
    float wide = std::max(size.x, size.z);
    switch (c.shape) {
        case Collider::Shape::box:
            form.half = glm::max(glm::abs(c.size) * size / 2.f, vec3(0.001f));
            break;
        case Collider::Shape::sphere:
            form.half = {std::max(c.size.x * std::max(wide, size.y), 0.001f), 0, 0};
            break;
        case Collider::Shape::cylinder:
            form.half = glm::max(vec3(c.size.x * wide, c.size.y * size.y / 2, 0), vec3(0.001f));
            break;
        case Collider::Shape::capsule: {
            float radius = std::max(c.size.x * wide, 0.001f);
            form.half = {radius, std::max(c.size.y * size.y / 2 - radius, 0.f), 0};
            break;
        }
        case Collider::Shape::mesh:
            if (!part.triangles || part.size != size || std::exchange(part.newMesh, false))
                part.triangles = std::make_unique<Triangles>(part.points, part.corners, size);
            form.triangles = part.triangles.get();
            break;
    }
    part.size = size;
    return form;
}

/// Everything anew: the shape, the layer, the body.
void PhysicsParts::settle(ColliderPart& part) {
    vec3 size = glm::abs(part.object.size());
    bool takesPart = part.collider.runs() && std::min({size.x, size.y, size.z}) > 1e-4f;
    if (!takesPart) {
        part.size = size;
        return withdraw(part);
    }
    part.reparented = Scene::reparented;
    BodyPart* owner = ownerOf(part.object);
    bool isNew = !part.leaf;
    part.layer = part.object.layer();
    if (owner != part.owner || isNew) {
        if (!isNew) endPairs(part);  // whoever hears of it from now on hears it from the beginning
        if (part.owner) std::erase(part.owner->colliders, &part), part.owner->stale = true;
        part.owner = owner;
        if (owner) owner->colliders.push_back(&part);
    }
    if (owner) {
        if (part.triangles) leave(*owner);  // its shape leans on triangles that may go now
        owner->stale = true;
        owner->mover = bool(owner->object.get<Mover>());
    }
    if (part.wall) forget(*part.wall), part.wall = nullptr;
    if (owner && owner->falls()) wake(*owner);

    part.form = measure(part);
    Bounds b = part.bounds = part.form.bounds();
    if (part.moves()) b = b.grown(margin);
    btDbvtVolume volume = btDbvtVolume::FromMM(toBullet(b.low), toBullet(b.high));
    part.wishes = wishesOf(part.object);
    uint16_t wishes = part.wishes | (owner ? wishesOf(owner->object) : 0);
    part.listens = wishes & Component::touch;
    part.stays = wishes & Component::touchStay;
    btDbvt& tree = trees[size_t(part.layer) + (part.listens ? layerCount : 0)];
    if (part.leaf && part.tree == &tree) {
        tree.update(part.leaf, volume);
    } else {
        if (part.leaf) part.tree->remove(part.leaf);
        part.leaf = tree.insert(volume, &part);
        part.tree = &tree;
    }
    if (isNew) {
        part.before = part.form.centre;
        colliders++;
    }
    part.search = true;
    change(part);
}

/// The same shape at another place.
void PhysicsParts::place(ColliderPart& part) {
    vec3 size = glm::abs(part.object.size());
    bool elsewhere =
        std::exchange(part.reparented, Scene::reparented) != Scene::reparented && ownerOf(part.object) != part.owner;
    if (size != part.size || elsewhere) {
        if (part.leaf && part.solid() && !part.falls()) wakeAround(part.bounds);
        return settle(part);
    }
    if (!part.leaf) return;
    Bounds old = part.bounds;
    vec3 centre = part.object.toWorld(part.collider.centre);
    glm::mat3 axes = glm::mat3_cast(glm::normalize(part.object.rotation() * part.collider.turn));
    if (centre == part.form.centre && axes == part.form.axes) return;
    part.form.centre = centre;
    part.form.axes = axes;
    if (!part.moves()) part.wandered = true, part.search = true;
    if (part.wall) part.wall->moved = true;
    if (part.owner && &part.owner->object != &part.object && part.solid() && !part.owner->falls())
        if (glm::length(part.owner->object.toLocal(part.mark()) - part.inOwner) > 1e-3f)
            part.owner->stale = true;  // it moved within its body, as a door does in a bus
    change(part);
    Bounds now = part.bounds = part.form.bounds(), room = boundsOf(*part.leaf);
    if (!part.search && glm::all(glm::greaterThanEqual(now.low, room.low)) &&
        glm::all(glm::lessThanEqual(now.high, room.high)))
        return;
    if (part.pushes()) wakeAround(old);
    Bounds b = now.grown(margin);
    btDbvtVolume volume = btDbvtVolume::FromMM(toBullet(b.low), toBullet(b.high));
    part.tree->update(part.leaf, volume);
    part.search = true;
}

void PhysicsParts::withdraw(ColliderPart& part) {
    if (!part.leaf) return;
    endPairs(part);
    part.tree->remove(part.leaf);
    part.leaf = nullptr;
    colliders--;
    if (part.owner) {
        if (part.triangles) leave(*part.owner);
        std::erase(part.owner->colliders, &part);
        part.owner->stale = true;
    }
    bool carried = part.solid() && !part.falls();
    part.owner = nullptr;
    if (part.wall) forget(*part.wall), part.wall = nullptr;
    if (carried) wakeAround(part.bounds);
}

void PhysicsParts::bodyMoved(BodyPart& body) {
    vec3 size = glm::abs(body.object.size());
    if (bool shrunk = std::min({size.x, size.y, size.z}) < 1e-4f; shrunk != body.shrunk) {
        rest(body);
        body.shrunk = shrunk;
        body.stale = body.moved = true;
        refreshBelow(body.object);
        return wake(body);
    }
    if (!body.falls()) {
        body.moved = true;
        for (JointPart* joint : body.joints) {  // whoever is dragged along
            if (joint->ours && joint->ours != &body) wake(*joint->ours);
            if (joint->theirs && joint->theirs != &body) wake(*joint->theirs);
        }
        return;
    }
    vec3 at = body.object.position();
    quat turn = body.object.rotation();
    if (glm::length(at - body.writtenAt) < 1e-3f && std::abs(glm::dot(turn, body.writtenTurn)) > 0.999999f) return;
    body.writtenAt = at;
    body.writtenTurn = turn;
    if (body.rigid) {
        btTransform pose = btTransform(toBullet(turn), toBullet(at)) * body.frame;
        body.rigid->setWorldTransform(pose);
        body.rigid->setInterpolationWorldTransform(pose);
    }
    wake(body);
}
