// Rays, flights and "what is here?", answered from the trees.
#include "engine/physics/parts.h"

namespace {
PhysicsParts& parts(bool triggersToo) {
    PhysicsParts& all = PhysicsParts::get();
    all.sync();
    if (triggersToo) all.followWorn();
    return all;
}

/// Does a line enter a box that is grown by `radius` before `reach`?
bool enters(const btDbvtNode& node, vec3 from, vec3 inverse, float reach, float radius) {
    Bounds b = PhysicsParts::boundsOf(node).grown(radius);
    vec3 one = (b.low - from) * inverse, two = (b.high - from) * inverse;
    vec3 in = glm::min(one, two), out = glm::max(one, two);
    return std::max({in.x, in.y, in.z, 0.f}) <= std::min({out.x, out.y, out.z, reach});
}

/// Walks whatever lies near a line, nearer halves first; `visit` shortens `reach` when it found something.
template <class F>
void along(const btDbvtNode* node, vec3 from, vec3 direction, vec3 inverse, float& reach, float radius, F& visit) {
    if (!enters(*node, from, inverse, reach, radius)) return;
    if (node->isleaf()) return visit(*static_cast<ColliderPart*>(node->data));
    vec3 between = fromBullet(node->childs[1]->volume.Center() - node->childs[0]->volume.Center());
    int first = glm::dot(between, direction) < 0;
    along(node->childs[first], from, direction, inverse, reach, radius, visit);
    along(node->childs[1 - first], from, direction, inverse, reach, radius, visit);
}

/// Shows `look` every part that may lie on the way, and its form.
template <class F>
void alongLine(vec3 from, vec3& direction, float& reach, uint32_t layers, float radius, bool triggersToo, F&& look) {
    direction = normalized(direction);
    if (direction == vec3(0) || !(reach > 0)) return;
    reach = std::min(reach, 1e5f);
    vec3 inverse;
    for (int i = 0; i < 3; i++)
        inverse[i] = 1 / (std::abs(direction[i]) > 1e-12f ? direction[i] : std::copysign(1e-12f, direction[i]));
    PhysicsParts& all = parts(triggersToo);
    auto visit = [&](ColliderPart& part) {
        if (triggersToo || part.solid()) look(part, all.exact(part));
    };
    for (size_t i = 0; i < all.trees.size(); i++)
        if (layers >> i % all.layerCount & 1 && all.trees[i].m_root)
            along(all.trees[i].m_root, from, direction, inverse, reach, radius, visit);
}

Hit hitOf(const ColliderPart& part, const Strike& strike) {
    return {strike.point, strike.normal, strike.distance,
            part.object,  part.collider, placeOnFace(part.form, strike.point, strike.normal)};
}
}  // namespace

Hit castRay(vec3 from, vec3 direction, float reach, uint32_t layers, bool triggersToo) {
    const ColliderPart* nearest = nullptr;
    Strike best;
    alongLine(from, direction, reach, layers, 0, triggersToo, [&](const ColliderPart& part, const Form& form) {
        Strike strike;
        if (!rayMeets(form, from, direction, reach, strike)) return;
        reach = strike.distance;
        best = strike;
        nearest = &part;
    });
    return nearest ? hitOf(*nearest, best) : Hit{};
}

std::vector<Hit> castRayThrough(vec3 from, vec3 direction, float reach, uint32_t layers, bool triggersToo) {
    std::vector<Hit> hits;
    alongLine(from, direction, reach, layers, 0, triggersToo, [&](const ColliderPart& part, const Form& form) {
        Strike strike;
        if (rayMeets(form, from, direction, reach, strike)) hits.push_back(hitOf(part, strike));
    });
    std::sort(hits.begin(), hits.end(), [](const Hit& a, const Hit& b) { return a.distance < b.distance; });
    return hits;
}

bool lineBlocked(vec3 from, vec3 to, uint32_t layers, ObjectRef lookThrough) {
    bool blocked = false;
    vec3 direction = to - from;
    float reach = glm::length(direction);
    alongLine(from, direction, reach, layers, 0, false, [&](const ColliderPart& part, const Form& form) {
        Strike strike;
        if (blocked || (lookThrough && part.object.isBelow(*lookThrough))) return;
        if (!rayMeets(form, from, direction, reach, strike)) return;
        blocked = true;
        reach = -1;  // the rest need not be looked at
    });
    return blocked;
}

Hit castSphere(vec3 from, vec3 direction, float radius, float reach, uint32_t layers, bool triggersToo) {
    const ColliderPart* nearest = nullptr;
    Strike best;
    alongLine(from, direction, reach, layers, radius, triggersToo, [&](const ColliderPart& part, const Form& form) {
        Strike strike;
        if (!flightMeets(form, {from, from, radius}, direction, reach, strike)) return;
        reach = strike.distance;
        best = strike;
        nearest = &part;
    });
    return nearest ? hitOf(*nearest, best) : Hit{};
}

namespace {
std::vector<Ref<Collider>> touching(const Form& form, uint32_t layers, bool triggersToo) {
    std::vector<Ref<Collider>> found;
    Bounds bounds = form.bounds();
    PhysicsParts& all = parts(triggersToo);
    all.near(bounds, layers, [&](ColliderPart& part) {
        if (!triggersToo && !part.solid()) return;
        const Form& other = all.exact(part);
        if (part.bounds.meets(bounds) && formsMeet(form, other, 0)) found.push_back(part.collider);
    });
    return found;
}
}  // namespace

std::vector<Ref<Collider>> touchingSphere(vec3 centre, float radius, uint32_t layers, bool triggersToo) {
    Form form{Collider::Shape::sphere, centre, glm::mat3(1), {radius, 0, 0}};
    return touching(form, layers, triggersToo);
}

std::vector<Ref<Collider>> touchingBox(vec3 centre, vec3 size, const quat& turn, uint32_t layers, bool triggersToo) {
    Form form{Collider::Shape::box, centre, glm::mat3_cast(turn), glm::max(size / 2.f, vec3(0.001f))};
    return touching(form, layers, triggersToo);
}

void ignoreCollision(Ref<Collider> a, Ref<Collider> b, bool ignore) {
    if (!a || !b || a == b) return;
    PhysicsParts& all = PhysicsParts::get();
    all.sync();
    std::erase_if(all.strangers, [&](auto& pair) {
        return !pair.first || !pair.second || (pair.first == a && pair.second == b) ||
               (pair.first == b && pair.second == a);
    });
    if (ignore) all.strangers.emplace_back(a, b);
    for (Ref<Collider> side : {a, b}) {  // both are looked at anew
        ColliderPart* part = PhysicsParts::of(*side);
        if (part->owner) all.leave(*part->owner);
        all.refresh(*part);
    }
}

namespace physics {
void start() { stop(); }

void step() {
    PhysicsParts& all = PhysicsParts::get();
    all.steps++;
    all.sync();
    all.followWorn();
    if (!all.awake.empty()) all.simulate();
    all.findTouches();
    all.deliver();
}

void stop() { PhysicsParts::get().restart(); }

Load load() {
    const PhysicsParts& all = PhysicsParts::get();
    int triggers = 0;
    for (const btDbvt& tree : all.trees)
        if (tree.m_root) PhysicsParts::countTriggers(tree.m_root, triggers);
    return {all.bodies, int(all.awake.size()), all.colliders, triggers};
}
}  // namespace physics
