// Moves a capsule that walks. It keeps 5 mm away from everything: a capsule that touches a wall, and is pushed out of
// it again and again, trembles.
#include "engine/files/data.h"
#include "engine/physics/parts.h"

namespace {
ComponentType<Mover> moverType("Mover");
constexpr float hair = 0.005f;
constexpr float outOfSeat = 1.5f;  ///< metres a second when leaving a seat

struct Obstacle {
    Strike strike;
    const ColliderPart* part = nullptr;
    explicit operator bool() const { return part; }
};

/// The capsule and the obstacles round it, during one move.
struct Walk {
    Round body;
    float flattest;  ///< least `normal.y` of ground that people can stand on
    std::vector<const ColliderPart*>& around = room_;

    Walk(const Mover& mover, Round start, const Bounds& room) : body(start) {
        flattest = std::cos(glm::radians(mover.steepest));
        around.clear();
        PhysicsParts& parts = PhysicsParts::get();
        constexpr uint32_t solid = seesStandard | seesItems;
        parts.sync(solid);
        parts.near(room, solid, [&](const ColliderPart& part) {
            if (!part.solid() || part.falls() || part.object.isBelow(mover.object())) return;
            around.push_back(&part);
        });
    }

    /// Moves the capsule as far as possible and returns the obstacle that stopped it.
    Obstacle fly(vec3 way) {
        float length = glm::length(way);
        Obstacle first;
        if (length < 1e-7f) return first;
        vec3 direction = way / length;
        Round room{body.a, body.b, body.radius + hair};
        for (const ColliderPart* part : around) {
            Strike strike;
            if (!flightMeets(part->form, room, direction, length, strike)) continue;
            length = strike.distance;
            first = {strike, part};
        }
        body = body.moved(direction * length);
        return first;
    }

    /// Frees the capsule from obstacles that moved into it. It goes sideways if the ground is in the way, and never
    /// through a wall.
    void free() {
        for (int i = 0; i < 6; i++) {
            Gap deepest;
            const ColliderPart* intruder = nullptr;
            for (const ColliderPart* part : around)
                if (Gap gap = gapBetween(body, part->form); gap.distance < deepest.distance)
                    deepest = gap, intruder = part;
            if (deepest.distance > -1e-4f) return;
            const vec3 before = body.a, out = deepest.normal * (hair - deepest.distance);
            fly(out);
            if (out.y >= 0 || glm::distance(before, body.a) > glm::length(out) / 2) continue;
            vec3 aside = body.a - intruder->form.centre;
            aside.y = 0;
            fly(normalized(aside) * body.radius);
        }
    }

    /// True if the capsule has room there, and no wall stands in between.
    bool hasRoom(vec3 aside) const {
        const Round there = body.moved(aside);
        const float far = glm::length(aside);
        return std::none_of(around.begin(), around.end(), [&](const ColliderPart* part) {
            Strike wall;
            return gapBetween(there, part->form).distance < 0 ||
                   (far > 0 && rayMeets(part->form, body.b, aside / far, far, wall));
        });
    }

    /// The normal of the floor's surface. At the edge of a step, the capsule's round end would give a slanted one.
    vec3 floorNormal(const Obstacle& floor, vec3 ahead) const {
        constexpr float tiptoe = 0.3f;  // least `normal.y` at an edge: touched further out, it holds nobody
        if (floor.strike.normal.y >= flattest || floor.strike.normal.y < tiptoe) return floor.strike.normal;
        vec3 inward = vec3(-floor.strike.normal.x, 0, -floor.strike.normal.z);
        for (vec3 aside : {normalized(inward) * 0.02f, normalized(ahead) * 0.02f}) {
            Strike strike;
            if (rayMeets(floor.part->form, floor.strike.point + aside + vec3(0, 0.1f, 0), vec3(0, -1, 0), 0.15f,
                         strike))
                return strike.normal;
        }
        return floor.strike.normal;
    }
    bool canStandOn(const Obstacle& floor, vec3 ahead = vec3(0)) const {
        constexpr float halfAFoot = 0.87f;  // `normal.y` at an edge: with less of the foot on it, one slips off
        const bool hangs = floor && ahead == vec3(0) && floor.strike.normal.y < halfAFoot && isOverDrop();
        return floor && !hangs && floorNormal(floor, ahead).y >= flattest;
    }

    /// True if nothing is below the middle of the foot, not even the next stair. Nobody can stand like that.
    bool isOverDrop() const {
        constexpr float stair = 0.2f;
        Strike ground;
        return std::none_of(around.begin(), around.end(), [&](const ColliderPart* part) {
            return rayMeets(part->form, body.a, vec3(0, -1, 0), body.radius + stair, ground);
        });
    }

private:
    static inline std::vector<const ColliderPart*> room_;  ///< shared by all moves, which run one after another
};

Round capsuleOf(const Mover& mover, float height) {
    vec3 size = glm::abs(mover.object().size());
    float radius = std::max(mover.radius * std::max(size.x, size.z), 0.01f);
    float half = std::max(height * size.y / 2 - radius, 0.f);
    // The feet stay where they are, whatever the height.
    vec3 middle = mover.object().toWorld(mover.centre) + vec3(0, (height - mover.height) * size.y / 2, 0);
    return {middle - vec3(0, half, 0), middle + vec3(0, half, 0), radius};
}

/// Offset from a seat to the nearest place with room to stand, preferably in the direction `wish`.
vec3 besideSeat(const Mover& mover, Round seated, vec3 wish) {
    constexpr float reach = 1.2f, lift = 0.1f;
    const Walk walk(mover, seated.moved({0, lift, 0}), seated.bounds().grown(reach + lift));
    wish = normalized(vec3(wish.x, 0, wish.z));
    if (wish == vec3(0)) wish = mover.object().forward();
    for (float far = 0; far <= reach; far += 0.1f)
        for (float turn : {0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180})
            if (vec3 way = yaw(turn) * wish * far; walk.hasRoom(way)) return way;
    return vec3(0);
}

/// Climbs a step: up, forward and down again. Subtracts the distance covered from `left`. False if there is no step.
bool climb(Walk& walk, vec3& left, float step) {
    const Round below = walk.body;
    const vec3 flat(left.x, 0, left.z);
    // Away from the wall, in which a seam could stop the head, and up, as the floor may rise in that direction.
    walk.fly(normalized(flat) * -hair + vec3(0, hair, 0));
    const float back = flatDistance(walk.body.a, below.a);
    walk.fly({0, step, 0});
    const vec3 high = walk.body.a;
    walk.fly(flat + normalized(flat) * back);
    const float gone = glm::length(walk.body.a - high) - back;
    const Obstacle floor = walk.fly({0, below.a.y - high.y, 0});
    // Without this limit, the round end of the capsule would roll up over the edge of a chair.
    const bool tooHigh = floor && floor.strike.point.y > below.a.y - below.radius + step + 2 * hair;
    if (gone > 1e-4f && !tooHigh && walk.canStandOn(floor, flat)) {
        left = flat * std::max(0.f, 1 - gone / std::max(glm::length(flat), 1e-6f));
        return true;
    }
    walk.body = below;
    return false;
}

/// Moves up slopes and steps, and slides along walls. True if a wall was in the way.
bool goAlong(Walk& walk, vec3 wish, float step) {
    bool hitsWall = false;
    vec3 left = wish, lastWall(0), slope(0, 1, 0);
    for (int i = 0; i < 5 && glm::length(left) > 1e-5f; i++) {
        const vec3 before = walk.body.a;
        const Obstacle hit = walk.fly(left);
        if (!hit) break;
        left -= walk.body.a - before;
        const vec3 normal = hit.strike.normal;
        if (normal.y >= walk.flattest) {  // uphill: as fast as on the level
            const vec3 flat(left.x, 0, left.z);
            left = flat - vec3(0, glm::dot(flat, normal) / normal.y, 0);
            slope = normal;
            continue;
        }
        if (step > 0 && climb(walk, left, step)) continue;
        hitsWall = true;
        // Going up a slope brings the capsule nearer to a wall that leans over, such as the end of a rail.
        const vec3 foot = normal - slope * (normal.y / slope.y), wall = normalized(vec3(foot.x, 0, foot.z));
        left.y = 0;
        left -= wall * std::min(glm::dot(left, wall), 0.f);
        // In a corner, each wall would send the capsule back into the other.
        if (glm::dot(left, wish) <= 0 || (lastWall != vec3(0) && glm::dot(left, lastWall) < -1e-5f)) break;
        lastWall = wall;
    }
    return hitsWall;
}

/// Moves down by `fall`, and on stairs and slopes by up to one step. Returns what the capsule stands on, if anything.
Obstacle comeDown(Walk& walk, vec3 wish, float fall, float step) {
    const Round high = walk.body;
    Obstacle floor = walk.fly({0, -std::max(fall, step) - 2 * hair, 0});
    if (walk.canStandOn(floor, wish)) return floor;
    walk.body = high;
    floor = walk.fly({0, -fall, 0});
    if (!floor || walk.canStandOn(floor, wish)) return floor;
    // Too steep to stand on, so the capsule slides. If it is wedged in, it counts as standing and can jump out.
    const float rest = fall - (high.a.y - walk.body.a.y);
    const vec3 n = floor.strike.normal;
    walk.fly(vec3(0, -rest, 0) + n * (n.y * rest));
    return high.a.y - walk.body.a.y > 0.2f * fall ? Obstacle() : floor;
}

/// Remembers the last capsule that stood still on a floor. The same move isn't tried again until something moves near
/// it. Remembering one is enough: only the player's capsule is moved in every frame.
struct Stander {
    Ref<Mover> who;
    Round body;
    vec3 by{0};
    long stirred = 0;  ///< see `hasStirred`

    bool stays(const Mover& mover, const Round& now, vec3 wish) {
        if (who != &mover || now.a != body.a || now.b != body.b || now.radius != body.radius || wish != by)
            return false;
        constexpr long often = 3;  // frames between checks; in that time nothing covers the distance `around`
        if (frameNumber() % often != 0) return true;
        constexpr float around = 0.5f;
        const float reach = glm::distance(now.a, now.b) / 2 + now.radius + mover.stepHeight + glm::length(wish);
        return !hasStirred((now.a + now.b) / 2.f, reach + around, seesStandard | seesItems, stirred);
    }
} stander;

/// True if a floor that moves carries the person on it. False if both hang below the same object, which has moved them
/// already, or if the floor is a thing that was picked up from under their feet.
bool carries(const Object& floor, const Object& rider) {
    const ObjectRef carrier = rider.parent();
    if (floor.isBelow(rider) || rider.isBelow(floor) || (carrier && floor.isBelow(*carrier))) return false;
    const auto parts = floor.components();
    return std::any_of(parts.begin(), parts.end(), [](Component* part) {
        const auto* shape = dynamic_cast<const Collider*>(part);
        return shape && !shape->trigger;
    });
}
}  // namespace

vec3 Mover::move(vec3 by) {
    Round start = capsuleOf(*this, height);
    constexpr float same = 1e-4f;  // metres; if the foothold is further off, the floor has moved
    const bool isFloorThere =
        !rests_ && leaves_ == vec3(0) && ground_ && glm::distance(ground_->toWorld(foothold_), footholdThen_) < same;
    if (isFloorThere && stander.stays(*this, start, by)) return vec3(0);
    if (std::exchange(rests_, false)) leaves_ = besideSeat(*this, start, by);
    if (leaves_ != vec3(0)) {
        const vec3 rest = moveTowards(leaves_, vec3(0), outOfSeat * frameTime), step = leaves_ - rest;
        leaves_ = rest;
        object().setPosition(object().position() + step);
        return step;
    }
    vec3 carried(0);
    // First follow the floor, then move by `by`.
    if (ground_ && grounded_ && carries(*ground_, object())) {
        carried = ground_->toWorld(foothold_) - footholdThen_;
        if (glm::length(carried) > 3) carried = vec3(0);  // the floor was teleported
        float turned = angleBetween(groundYaw_, yawOf(ground_->forward()));
        if (std::abs(turned) > 1e-3f && std::abs(turned) < 60) object().setRotation(yaw(turned) * object().rotation());
    }
    float step = stepHeight * std::abs(object().size().y);
    Bounds room = start.bounds().joined(start.moved(by + carried).bounds()).grown(step + 0.1f);
    Walk walk(*this, start.moved(carried), room);
    walk.free();
    vec3 begin = walk.body.a;
    bool stood = grounded_ && by.y <= 0;

    if (by.y > 0) walk.fly({0, by.y, 0});
    const vec3 wish(by.x, 0, by.z);
    hitSide_ = goAlong(walk, wish, stood ? step : 0);
    const Obstacle floor = by.y <= 0 ? comeDown(walk, wish, -by.y, stood ? step : 0) : Obstacle();
    grounded_ = bool(floor);
    ground_ = floor ? ObjectRef(floor.part->object) : nullptr;
    vec3 moved = walk.body.a - start.a;
    constexpr float nothing = 1e-5f;
    if (floor && wish == vec3(0) && glm::length(moved) < nothing && glm::distance(begin, start.a) < nothing) {
        moved = vec3(0);
        stander = {this, start, by, stander.who == this ? stander.stirred : 0};
    }
    if (moved != vec3(0)) object().setPosition(object().position() + moved);
    if (ground_) {
        footholdThen_ = object().position();
        foothold_ = ground_->toLocal(footholdThen_);
        groundYaw_ = yawOf(ground_->forward());
    }
    return walk.body.a - begin;
}

bool Mover::fits(float tall) const {
    constexpr float aside = 0.2f;  // metres it may be pushed aside, as off a window sill; the next move goes there
    const Round room = capsuleOf(*this, tall);
    Walk walk(*this, room, room.bounds().grown(aside));
    walk.free();
    return glm::distance(walk.body.a, room.a) < aside &&
           std::none_of(
               walk.around.begin(), walk.around.end(),
               [&](const ColliderPart* part) { return gapBetween(walk.body, part->form).distance < -hair; });
}

void Mover::read(const Data& data) {
    radius = data.number("radius", radius);
    height = data.number("height", height);
    centre = data.triple("at", vec3(0, height / 2, 0));
    stepHeight = data.number("step", stepHeight);
    steepest = data.number("steepest", steepest);
}
