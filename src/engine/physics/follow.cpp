// Keeps the search trees in step with the scene: which colliders exist, where they are, and to which body they belong.
#include "engine/physics/parts.h"

namespace {
/// Metres of extra room round moving colliders, so that the tree changes only every few steps.
constexpr float margin = 0.7f;

BodyPart* ownerOf(const Object& object) {
    for (const Object* o = &object; o; o = o->parent().get())
        if (Ref<Body> body = o->get<Body>(); body && body->runs()) return PhysicsParts::of(*body);
    return nullptr;
}

/// The person who wears or holds a collider, such as a bag, a hat or a thing in the hand. Null if it is solid, listens
/// for touches, or is a mesh.
const Object* wearerOf(const ColliderPart& part) {
    if (part.solid() || part.hears.layers || part.collider.shape == Collider::Shape::mesh) return nullptr;
    for (const Object* o = part.object.parent().get(); o; o = o->parent().get())
        if (o->hasPlacer()) return o->parent().get();
    return nullptr;
}

/// The space in which the wearer's limbs may take a worn thing.
Bounds reachOf(const Object& wearer, const ColliderPart& part) {
    constexpr float middle = 0.9f, reach = 2.4f;
    const vec3 at = wearer.toWorld({0, middle, 0}), size = wearer.size(), half = part.form.half;
    const float extent = glm::length(part.collider.centre * part.size) + half.x + half.y + half.z;
    return Bounds{at, at}.grown(reach * std::max({size.x, size.y, size.z}) + extent);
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
        if (c && c->is<Collider>())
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

void PhysicsParts::sync(uint32_t layers) {
    auto followAll = [&](const std::vector<ObjectRef>& moved) {
        for (const ObjectRef& object : moved)
            if (object) follow(*object);
    };
    followAll(Scene::takeMoved(Object::physics));
    if (layers & seesPeople) followAll(Scene::takeMovedPeople());
    if (waiting.empty()) return;
    bool many = waiting.size() > 400 && 2 * waiting.size() > size_t(colliders);
    for (size_t i = 0; i < waiting.size(); i++) {
        waiting[i]->waiting = false;
        settle(*waiting[i]);
    }
    waiting.clear();
    if (many)  // a scene was loaded: rebuild the trees, because adding colliders one by one made poor ones
        for (btDbvt& tree : trees) tree.optimizeTopDown();
}

void PhysicsParts::follow(Object& object) {
    const bool isChanged = object.takeChange();
    const Wishes wishes = isChanged ? Wishes(object) : Wishes();
    for (Component* c : object.components()) {
        if (!c || c->perished()) continue;
        if (c->is<Collider>()) {
            ColliderPart* part = of(static_cast<Collider&>(*c));
            if (!part || part->waiting) continue;
            if (!isChanged || part->wishes == wishes)
                place(*part);
            else
                settle(*part);
        } else if (c->is<Body>()) {
            BodyPart* part = of(static_cast<Body&>(*c));
            if (!part) continue;
            if (isChanged && part->wishes != wishes) part->wishes = wishes, refreshBelow(object);
            bodyMoved(*part);
        }
    }
}

Form PhysicsParts::formOf(ColliderPart& part) {
    sync(1u << uint32_t(part.layer));
    return part.leaf ? exact(part) : measure(part);
}

/// Updates the colliders that people wear or hold. Their exact place needs the wearer's whole pose, which is expensive.
/// So the tree holds them with all the space that the wearer's limbs reach, and they are placed exactly only when a
/// listener is near or when a query includes triggers. Colliders with a listener near are updated in every step, the
/// others in every fourth.
void PhysicsParts::followWorn() {
    constexpr size_t turns = 4;
    for (size_t i = worn.size(); i-- > 0;)
        if (!worn[i]->pairs.empty() || (i + size_t(steps)) % turns == 0) place(*worn[i]);
}

/// Updates the worn colliders near a place, for a query that is about to look there.
void PhysicsParts::followWorn(const Bounds& asked, uint32_t layers) {
    for (size_t i = worn.size(); i-- > 0;) {
        ColliderPart& part = *worn[i];
        if (!(layers >> uint32_t(part.layer) & 1)) continue;
        const bool isOnIt = part.reparented == Scene::reparented;  // otherwise the wearer may be gone
        if (!isOnIt || reachOf(*part.wearer, part).meets(asked)) place(part);
    }
}

void PhysicsParts::setWearer(ColliderPart& part, const Object* wearer) {
    const bool wasWorn = std::exchange(part.wearer, wearer);
    if (wasWorn == bool(wearer)) return;
    if (wearer)
        worn.push_back(&part), part.lost = true;
    else
        std::erase(worn, &part);
}

const Form& PhysicsParts::exact(ColliderPart& part) {
    if (!part.wearer) return part.form;
    part.form = measure(part);
    part.bounds = part.form.bounds();
    if (std::exchange(part.lost, false)) part.before = part.form.centre;
    return part.form;
}

/// Enlarges the collider's box in the tree for its next moves. False if the box is large enough already.
bool PhysicsParts::giveRoom(ColliderPart& part, const Bounds& bounds) {
    const Bounds room = boundsOf(*part.leaf);
    if (!part.search && glm::all(glm::greaterThanEqual(bounds.low, room.low)) &&
        glm::all(glm::lessThanEqual(bounds.high, room.high)))
        return false;
    Bounds more = bounds.grown(margin);
    // A bus would leave this box at once, so the box also covers where it will be in the next steps.
    constexpr float steps = 15, leap = 1;
    const vec3 ahead = part.wearer ? vec3(0) : (part.form.centre - part.before) * steps;
    if (glm::length(ahead) < leap * steps) more = more.joined({more.low + ahead, more.high + ahead});
    btDbvtVolume volume = btDbvtVolume::FromMM(toBullet(more.low), toBullet(more.high));
    part.tree->update(part.leaf, volume);
    return part.search = true;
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

/// Works out everything anew: the shape, the layer and the body to which the collider belongs.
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
        if (!isNew) endPairs(part);  // the new body then hears of its touches from the beginning
        if (part.owner) std::erase(part.owner->colliders, &part), part.owner->stale = true;
        part.owner = owner;
        if (owner) owner->colliders.push_back(&part);
    }
    if (owner) {
        if (part.triangles) leave(*owner);  // the library's shape uses triangles that may be deleted below
        owner->stale = true;
        owner->mover = bool(owner->object.get<Mover>());
    }
    if (part.wall) forget(*part.wall), part.wall = nullptr;
    if (owner && owner->falls()) wake(*owner);

    part.form = measure(part);
    part.wishes = part.hears = Wishes(part.object);
    if (owner) part.hears = part.hears | Wishes(owner->object);
    const Object* wearer = wearerOf(part);
    setWearer(part, wearer);
    part.bounds = part.form.bounds();
    const Bounds b = (wearer ? reachOf(*wearer, part) : part.bounds).grown(part.moves() ? margin : 0);
    btDbvtVolume volume = btDbvtVolume::FromMM(toBullet(b.low), toBullet(b.high));
    btDbvt& tree = trees[size_t(part.layer) + (part.hears.layers & ~seesZones ? layerCount : 0)];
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

/// Updates the place of a collider whose shape stays the same.
void PhysicsParts::place(ColliderPart& part) {
    vec3 size = glm::abs(part.object.size());
    bool elsewhere =
        std::exchange(part.reparented, Scene::reparented) != Scene::reparented && ownerOf(part.object) != part.owner;
    if (size != part.size || elsewhere) {
        if (part.leaf && part.solid() && !part.falls()) wakeAround(part.bounds);
        return settle(part);
    }
    if (!part.leaf) return;
    const Object* wearer = wearerOf(part);
    setWearer(part, wearer);
    if (wearer) {
        if (giveRoom(part, reachOf(*wearer, part)) || !part.pairs.empty()) change(part);
        return;
    }
    Bounds old = part.bounds;
    vec3 centre = part.object.toWorld(part.collider.centre);
    if (std::exchange(part.lost, false)) part.before = centre;
    glm::mat3 axes = glm::mat3_cast(glm::normalize(part.object.rotation() * part.collider.turn));
    if (centre == part.form.centre && axes == part.form.axes) return;
    part.form.centre = centre;
    part.form.axes = axes;
    if (!part.moves()) part.wandered = true, part.search = true;
    if (part.wall) part.wall->moved = true;
    if (part.owner && &part.owner->object != &part.object && part.solid() && !part.owner->falls())
        if (glm::length(part.owner->object.toLocal(part.mark()) - part.inOwner) > 1e-3f)
            part.owner->stale = true;  // it moved within its body, like the door of a bus
    change(part);
    part.bounds = part.form.bounds();
    if (giveRoom(part, part.bounds) && part.pushes()) wakeAround(old);
}

void PhysicsParts::withdraw(ColliderPart& part) {
    if (!part.leaf) return;
    endPairs(part);
    setWearer(part, nullptr);
    if (part.solid()) goneAt[size_t(part.layer)] = steps;
    part.tree->remove(part.leaf);
    part.leaf = nullptr;
    colliders--;
    if (part.owner) {
        if (part.triangles) leave(*part.owner);
        std::erase(part.owner->colliders, &part);
        part.owner->stale = true;
    }
    const bool carried = part.solid();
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
        for (JointPart* joint : body.joints) {  // wakes the bodies that its joints drag along
            if (joint->ours && joint->ours != &body) wake(*joint->ours);
            if (joint->theirs && joint->theirs != &body) wake(*joint->theirs);
        }
        return;
    }
    vec3 at = body.object.position();
    quat turn = body.object.rotation();
    if (glm::length(at - body.writtenAt) < 1e-3f && std::abs(glm::dot(turn, body.writtenTurn)) > 0.999999f) return;
    if (body.rides) body.carried += at - body.writtenAt;
    body.writtenAt = at;
    body.writtenTurn = turn;
    if (body.rigid) {
        btTransform pose = btTransform(toBullet(turn), toBullet(at)) * body.frame;
        body.rigid->setWorldTransform(pose);
        body.rigid->setInterpolationWorldTransform(pose);
    }
    if (!body.rides) wake(body);
}
