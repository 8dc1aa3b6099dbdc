// Rays, sweeps and overlap tests, answered from the search trees.
#include <bit>

#include "engine/physics/parts.h"

namespace {
// The trees lag behind the scene until `sync` runs, so a query gets its `PhysicsParts` from here
// before it reads a tree. Passing the query's own layers spares the update of people when it
// doesn't ask for them.
PhysicsParts& parts(uint32_t layers) {
    PhysicsParts& all = PhysicsParts::get();
    all.sync(layers);
    return all;
}

// Larger than any reach, since `alongLine` caps that at 1e5, so a missed box also sorts behind one
// that is hit.
constexpr float never = 1e30f;

/// Three floats and an unused fourth, which the processor handles at once. `entry` needs that: no other code of the
/// game runs as often.
using Lanes = float __attribute__((vector_size(16)));
Lanes lanes(vec3 v) { return {v.x, v.y, v.z, 0}; }
Lanes lanes(const btVector3& v) { return std::bit_cast<Lanes>(v); }

struct Line {
    Lanes from, inverse;  ///< its start, and 1 / direction
    float radius;
};

/// Distance at which a line enters a box that is grown by the line's radius; `never` if that is beyond `reach`.
float entry(const btDbvtNode& node, const Line& line, float reach) {
    // For each axis, the distances along the line to the two planes of the grown box. With a box
    // from 4 to 6, radius 0.5, start 0 and direction 1 they are 3.5 and 6.5.
    const Lanes one = (lanes(node.volume.Mins()) - line.radius - line.from) * line.inverse,
                two = (lanes(node.volume.Maxs()) + line.radius - line.from) * line.inverse;
    // Along a negative direction the upper plane comes first, so each lane is ordered by itself.
    const Lanes in = one < two ? one : two, out = one < two ? two : one;
    // The 0 makes a line that starts inside enter at once. It also rules out boxes behind the
    // start: from -6 to -4, `out` is -4, which is less than 0.
    const float first = std::max(std::max(in[0], in[1]), std::max(in[2], 0.f));
    return first <= std::min(std::min(out[0], out[1]), std::min(out[2], reach)) ? first : never;
}

/// Calls `visit` for the colliders near a line, beginning with the box that it enters first. `visit` shortens `reach`
/// when it finds a hit.
template <class F>
void along(const btDbvtNode* node, const Line& line, float& reach, F& visit) {
    // Goes down in a loop and calls itself only where the line enters both children. The caller
    // must have tested `node` already, as a leaf is visited without another test.
    while (node->isinternal()) {
        const btDbvtNode *near = node->childs[0], *far = node->childs[1];
        float toNear = entry(*near, line, reach), toFar = entry(*far, line, reach);
        if (toFar < toNear) std::swap(near, far), std::swap(toNear, toFar);
        if (toNear == never) return;
        node = near;
        if (toFar == never) continue;
        along(near, line, reach, visit);
        // The visits to the nearer side may have shortened `reach` since `toFar` was measured.
        // After a hit at 3, a box entered at 5 can't hold a nearer one.
        if (toFar > reach) return;
        node = far;
    }
    visit(*static_cast<ColliderPart*>(node->data));
}

/// Calls `look` with every collider that may lie on the line, and with its exact form.
template <class F>
void alongLine(vec3 from, vec3& direction, float& reach, uint32_t layers, float radius, bool triggersToo, F&& look) {
    // Written back to the caller, whose `look` uses the same variable: reach and hit distances
    // then count in units of length.
    direction = normalized(direction);
    // Written as a negation so that a reach that is not a number ends here too.
    if (direction == vec3(0) || !(reach > 0)) return;
    reach = std::min(reach, 1e5f);
    vec3 inverse;
    // A component near 0 becomes 1e-12 with its sign kept, so its inverse stays finite. An
    // infinite one, times 0 for a start exactly in the plane of a face, would give no number and
    // spoil the comparisons in `entry`.
    for (int i = 0; i < 3; i++)
        inverse[i] = 1 / (std::abs(direction[i]) > 1e-12f ? direction[i] : std::copysign(1e-12f, direction[i]));
    const Line line{lanes(from), lanes(inverse), radius};
    PhysicsParts& all = parts(layers);
    // Has to come before the walk, which would otherwise look for worn triggers where they were
    // earlier.
    if (triggersToo) all.followWorn(Round{from, from + direction * reach, radius}.bounds(), layers);
    auto visit = [&](ColliderPart& part) {
        if (triggersToo || part.solid()) look(part, all.exact(part));
    };
    // Trees `i` and `i + layerCount` belong to the same layer, hence the remainder. `reach`
    // carries over, so a hit in one tree shortens the search in the next.
    for (size_t i = 0; i < all.trees.size(); i++)
        if (const btDbvtNode* root = all.trees[i].m_root; layers >> i % all.layerCount & 1 && root)
            if (entry(*root, line, reach) != never) along(root, line, reach, visit);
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
        // `along` refers to this same variable, so farther boxes are now skipped. Boxes may
        // overlap and a later visit may still find something nearer; it replaces `best` without a
        // comparison because `rayMeets` is given the shortened reach.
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
    // `reach` is never shortened here, and the trees yield hits in the order of their boxes, layer
    // by layer.
    std::sort(hits.begin(), hits.end(), [](const Hit& a, const Hit& b) { return a.distance < b.distance; });
    return hits;
}

bool lineBlocked(vec3 from, vec3 to, uint32_t layers, ObjectRef lookThrough) {
    bool blocked = false;
    vec3 direction = to - from;
    // Measured before `alongLine`, which normalizes `direction` in place. Two equal points give 0,
    // and nothing blocks them.
    float reach = glm::length(direction);
    alongLine(from, direction, reach, layers, 0, false, [&](const ColliderPart& part, const Form& form) {
        Strike strike;
        if (blocked || (lookThrough && part.object.isBelow(*lookThrough))) return;
        if (!rayMeets(form, from, direction, reach, strike)) return;
        blocked = true;
        // No box is entered at a negative distance, so `entry` returns `never` and `along` turns
        // back.
        reach = -1;  // the rest need not be looked at
    });
    return blocked;
}

Hit castSphere(vec3 from, vec3 direction, float radius, float reach, uint32_t layers, bool triggersToo,
               ObjectRef passes) {
    const ColliderPart* nearest = nullptr;
    Strike best;
    alongLine(from, direction, reach, layers, radius, triggersToo, [&](const ColliderPart& part, const Form& form) {
        Strike strike;
        // Skipped before `reach` is shortened, so that things behind it are still found.
        if (passes && part.object.isBelow(*passes)) return;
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
    PhysicsParts& all = parts(layers);
    if (triggersToo) all.followWorn(bounds, layers);
    all.near(bounds, layers, [&](ColliderPart& part) {
        if (!triggersToo && !part.solid()) return;
        // Comes before the test of `part.bounds`, because a worn collider is only placed here.
        // `near` compared just the box stored in the tree.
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
    // A form holds half the edges of a box. The minimum keeps a flat one from losing its volume: 2
    // x 0 x 1 becomes 1, 0.001, 0.5.
    Form form{Collider::Shape::box, centre, glm::mat3_cast(turn), glm::max(size / 2.f, vec3(0.001f))};
    return touching(form, layers, triggersToo);
}

bool hasStirred(vec3 centre, float radius, uint32_t layers, long& since) {
    PhysicsParts& all = parts(layers);
    bool stirred = false;
    // Includes the step of the last call itself, since something may have changed after that call
    // but before the next step. A change shortly before the call can therefore be reported twice.
    for (size_t i = 0; i < all.goneAt.size(); i++) stirred |= (layers >> i & 1) && all.goneAt[i] >= since;
    if (!stirred)
        all.near(Bounds{centre, centre}.grown(radius), layers,
                 [&](const ColliderPart& part) { stirred |= part.solid() && part.changedAt >= since; });
    since = all.steps;
    return stirred;
}

void ignoreCollision(Ref<Collider> a, Ref<Collider> b, bool ignore) {
    if (!a || !b || a == b) return;
    PhysicsParts& all = PhysicsParts::get();
    all.sync();
    // Removes the pair in either order, so that ignoring it twice leaves one entry, and also drops
    // pairs of which a collider is gone.
    std::erase_if(all.strangers, [&](auto& pair) {
        return !pair.first || !pair.second || (pair.first == a && pair.second == b) ||
               (pair.first == b && pair.second == a);
    });
    if (ignore) all.strangers.emplace_back(a, b);
    for (Ref<Collider> side : {a, b}) {  // both are tested against each other anew
        ColliderPart* part = PhysicsParts::of(*side);
        if (part->owner) all.leave(*part->owner);
        all.refresh(*part);
    }
}

namespace physics {
void start() { stop(); }

void step() {
    PhysicsParts& all = PhysicsParts::get();
    // Counted first, so that changes found during this step carry its number.
    all.steps++;
    all.sync();
    all.followWorn();
    // With nothing awake the simulation is skipped, but `carried` must still be cleared: it counts
    // from the last step and would otherwise add up over many.
    if (!all.awake.empty())
        all.simulate();
    else
        for (BodyPart* body : all.inside) body->carried = vec3(0);
    all.findTouches();
    // Listeners are told last, when all touches of the step have been found.
    all.deliver();
}

void stop() { PhysicsParts::get().restart(); }

// Visits every leaf to count triggers. Colliders that are switched off have no leaf and don't
// count as triggers.
Load load() {
    const PhysicsParts& all = PhysicsParts::get();
    int triggers = 0;
    for (const btDbvt& tree : all.trees)
        if (tree.m_root) PhysicsParts::countTriggers(tree.m_root, triggers);
    return {all.bodies, int(all.awake.size()), all.colliders, triggers};
}
}  // namespace physics
