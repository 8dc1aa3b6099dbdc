// Finds all touches and reports them. The physics library can't do that: it reports neither two triggers nor things
// that code moves. A pair is tested only after one side has moved.
#include "engine/physics/parts.h"

namespace {
/// Metres within which solid things count as touching, so that things that lie on one another do.
constexpr float skin = 0.02f;
/// Metres in one step: a longer move is a teleport, a shorter one passes through what lies between.
constexpr float leap = 4;

/// True if `a` allows a touch with `b`, by the table at the top of physics.h. Asked for both sides.
bool layersMeet(const ColliderPart& a, const ColliderPart& b) {
    if (a.layer == Layer::zone) return b.collider.sensor && b.layer != Layer::zone;
    if (a.layer == Layer::effect) return b.layer == Layer::standard && b.solid();
    if (a.layer == Layer::ignoreRaycast) {
        // Doors, houses and shops touch one collider of a person, the sensor. Hands and feet touch what they hit.
        if (b.layer == Layer::standard && !b.solid()) return a.collider.sensor;
        if (b.layer == Layer::ignoreRaycast && a.solid() && b.solid()) return a.falls() || b.falls();
    }
    return true;
}
bool mayTouch(const ColliderPart& a, const ColliderPart& b) {
    if (&a.object == &b.object || (a.owner && a.owner == b.owner)) return false;
    if (!a.moves() && !b.moves()) return false;
    return layersMeet(a, b) && layersMeet(b, a);
}
uint32_t layersMetBy(const ColliderPart& part) {
    if (part.layer == Layer::effect) return seesStandard;
    uint32_t all = seesStandard | seesPeople | seesItems | seesEffects;
    if (part.layer == Layer::zone) return all & ~seesEffects;
    return part.collider.sensor ? all | seesZones : all;
}
}  // namespace

bool PhysicsParts::ignored(const ColliderPart& a, const ColliderPart& b) const {
    for (auto& [one, other] : strangers)
        if ((one == &a.collider && other == &b.collider) || (one == &b.collider && other == &a.collider)) return true;
    return false;
}

PairPart* PhysicsParts::pairOf(ColliderPart& a, ColliderPart& b) {
    const ColliderPart& shorter = a.pairs.size() < b.pairs.size() ? a : b;
    const ColliderPart* other = &shorter == &a ? &b : &a;
    for (PairPart* pair : shorter.pairs)
        if (pair->a == other || pair->b == other) return pair;
    return nullptr;
}

/// Works out why a pair has to be watched. False if there is no reason.
bool PhysicsParts::judge(PairPart& pair) const {
    const ColliderPart &a = *pair.a, &b = *pair.b;
    const bool toA = a.hearsOf(b), toB = b.hearsOf(a);
    pair.reports = toA || toB;
    pair.stays = (toA && a.hears.stays) || (toB && b.hears.stays);
    pair.pushes = a.solid() && b.solid() && ((a.falls() && b.pushes()) || (b.falls() && a.pushes()));
    return (pair.reports || pair.pushes) && mayTouch(a, b) && !ignored(a, b);
}

PairPart* PhysicsParts::makePair(ColliderPart& a, ColliderPart& b) {
    PairPart judged{&a, &b};
    if (!judge(judged)) return nullptr;
    auto* pair = new PairPart(judged);
    a.pairs.push_back(pair);
    b.pairs.push_back(pair);
    return pair;
}

void PhysicsParts::drop(PairPart& pair) {
    std::erase(pair.a->pairs, &pair);
    std::erase(pair.b->pairs, &pair);
    if (pair.touching && pair.stays) std::erase(staying, &pair);
    delete &pair;
}

void PhysicsParts::endPairs(ColliderPart& part) {
    while (!part.pairs.empty()) {
        PairPart& pair = *part.pairs.back();
        if (pair.touching && pair.told) report(What::ends, pair);
        drop(pair);
    }
}

/// Finds the colliders that are near enough to be watched, and drops the pairs that aren't any more.
void PhysicsParts::searchPairs(ColliderPart& part) {
    part.search = false;
    Bounds room = boundsOf(*part.leaf);
    for (size_t i = part.pairs.size(); i-- > 0;) {
        PairPart& pair = *part.pairs[i];
        ColliderPart& other = *(pair.a == &part ? pair.b : pair.a);
        if (pair.touching && pair.stays) std::erase(staying, &pair);
        bool still = judge(pair);
        if (pair.touching && pair.stays) staying.push_back(&pair);
        if (still && (pair.touching || boundsOf(*other.leaf).meets(room))) continue;
        if (pair.touching && pair.told) report(What::ends, pair);
        drop(pair);
    }
    auto watch = [&](ColliderPart& other) {
        if (&other != &part && other.started && !pairOf(part, other)) makePair(part, other);
    };
    const uint32_t met = layersMetBy(part);
    const bool all = part.layer == Layer::zone || part.pushes() || (part.falls() && part.solid());
    // In the other layers it finds only colliders that listen.
    near(room, all ? met : met & part.hears.layers, watch, met);
}

vec3 PhysicsParts::speedOf(const ColliderPart& part) const {
    if (part.falls()) return part.owner->speedBefore;
    return (part.form.centre - part.before) / physicsTime;
}

void PhysicsParts::test(PairPart& pair) {
    if (pair.checked == steps) return;
    pair.checked = steps;
    ColliderPart &a = *pair.a, &b = *pair.b;
    exact(a), exact(b);
    bool solid = a.solid() && b.solid();
    Gap gap;
    float slack = solid ? skin : 0;
    bool touches = a.bounds.grown(slack).meets(b.bounds) && formsMeet(a.form, b.form, slack, &gap);
    if (pair.pushes && (touches || pair.touching)) {
        ColliderPart &sleeper = a.falls() ? a : b, &pusher = a.falls() ? b : a;
        if (pusher.changedAt >= steps - 1) wake(*sleeper.owner);
    }
    if (touches == pair.touching) return;
    pair.touching = touches;
    if (touches) {
        report(What::begins, pair, gap);
        if (pair.stays) staying.push_back(&pair);
    } else {
        if (pair.told) report(What::ends, pair);
        pair.told = false;
        if (pair.stays) std::erase(staying, &pair);
    }
}

/// Finds what a fast thing passed since the last step: a bullet is in front of the pane, then behind it.
void PhysicsParts::flight(ColliderPart& part) {
    vec3 way = part.form.centre - part.before;
    float length = glm::length(way), radius = part.form.innerRadius();
    if (length <= radius || length > leap || part.collider.sensor) return;
    if (part.owner)
        for (ColliderPart* c : part.owner->colliders)
            if (c->collider.sensor) return;  // it belongs to a person, and people don't fly
    Round ball{part.before, part.before, radius};
    Bounds room = ball.bounds().joined(ball.moved(way).bounds());
    std::vector<std::pair<Strike, ColliderPart*>> passed;
    auto fly = [&](ColliderPart& other) {
        Strike strike;
        if (&other == &part || !other.started || !mayTouch(part, other)) return;
        if (!flightMeets(exact(other), ball, way / length, length, strike)) return;
        if (PairPart* pair = pairOf(part, other); !pair || !pair->touching) passed.emplace_back(strike, &other);
    };
    near(room, layersMetBy(part) & part.hears.layers, fly, layersMetBy(part));
    std::sort(passed.begin(), passed.end(), [](auto& a, auto& b) { return a.first.distance < b.first.distance; });
    for (auto& [strike, other] : passed) {
        PairPart* pair = pairOf(part, *other);
        if (!pair) pair = makePair(part, *other);
        if (!pair || pair->touching) continue;
        pair->touching = pair->flown = true;
        pair->checked = steps;  // the touch ends in the next step, unless they still touch then
        if (pair->stays) staying.push_back(pair);
        report(What::begins, *pair, {0, pair->a == &part ? strike.normal : -strike.normal, strike.point});
    }
}

void PhysicsParts::findTouches() {
    std::vector<ColliderPart*>& now = lookedAt;
    now.clear();
    std::swap(now, changed);
    for (ColliderPart* part : now) part->changed = false;
    auto waits = [&](ColliderPart* part) {
        if (!part->leaf) return true;
        if (part->started) return false;
        change(*part);  // its object hasn't started yet and can't handle a touch
        return true;
    };
    std::erase_if(now, waits);
    for (ColliderPart* part : now)
        if (part->search) searchPairs(*part);
    std::erase_if(now, [&](ColliderPart* part) { return part->wearer && part->pairs.empty() && (part->lost = true); });
    for (ColliderPart* part : now) exact(*part);
    for (ColliderPart* part : now) flight(*part);
    for (ColliderPart* part : now) {
        bool flown = false;
        for (size_t i = 0; i < part->pairs.size(); i++) {
            test(*part->pairs[i]);
            flown |= part->pairs[i]->flown;
        }
        if (flown) {  // test it again in the next step, even if it lies still by then
            for (PairPart* pair : part->pairs) pair->flown = false;
            change(*part);
        }
    }
    for (PairPart* pair : staying)
        if (pair->told) report(What::stays, *pair);
    for (ColliderPart* part : now) part->before = part->form.centre;
}

void PhysicsParts::report(What what, PairPart& pair, const Gap& gap) {
    if (what == What::begins) pair.told = pair.reports, pair.number = ++meetings;
    if (!pair.reports) return;
    ColliderPart &a = *pair.a, &b = *pair.b;
    News n{what, pair.number, a.collider, b.collider, a.object, b.object};
    // Switched-off objects aren't told, even if they are switched on again before the message is delivered.
    auto hears = [](Object& object) { return object.isActive() ? ObjectRef(object) : nullptr; };
    n.hearsA[0] = hears(a.object), n.hearsB[0] = hears(b.object);
    if (a.owner && &a.owner->object != &a.object) n.hearsA[1] = hears(a.owner->object);
    if (b.owner && &b.owner->object != &b.object) n.hearsB[1] = hears(b.owner->object);
    n.point = gap.point, n.normal = gap.normal;
    n.trigger = !a.solid() || !b.solid();
    n.layerA = a.layer, n.layerB = b.layer;
    if (what == What::begins) n.speed = glm::length(speedOf(a) - speedOf(b));
    news.push_back(n);
}

void PhysicsParts::tell(const News& n, bool first) {
    Touch touch{
        first ? n.a : n.b, first ? n.b : n.a, first ? n.objectB : n.objectA, n.point, first ? n.normal : -n.normal,
        n.speed,           n.trigger};
    const Layer layer = first ? n.layerB : n.layerA;
    for (ObjectRef object : first ? n.hearsA : n.hearsB) {
        for (size_t i = 0; object && i < object->components().size(); i++) {
            Component* c = object->components()[i];
            if (!c || c->perished() || !c->runs() || !(c->heard() >> uint32_t(layer) & 1)) continue;
            // An earlier callback may have destroyed one of the two.
            if (n.what != What::ends && (!touch.mine || !touch.other)) return;
            if (n.what == What::stays && !(c->steps() & Component::touchStay)) continue;
            c->stir();
            Scene::guarded(*c, [&] {
                if (n.what == What::begins)
                    c->onTouch(touch);
                else if (n.what == What::stays)
                    c->onTouchStay(touch);
                else
                    c->onTouchEnd(touch);
            });
        }
    }
}

void PhysicsParts::deliver() {
    std::swap(news, telling);  // touches that end during these callbacks are reported after the next step
    for (const News& n : telling) {
        // One side was destroyed before the touch was reported: don't report its end either.
        if (n.what == What::begins && (!n.a || !n.b)) {
            std::erase_if(news, [&](const News& end) { return end.number == n.number; });
            continue;
        }
        tell(n, true);
        tell(n, false);
    }
    telling.clear();
}
