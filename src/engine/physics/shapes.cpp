/*
 * Measures distances between collision forms, and finds where rays and flying round forms strike
 * them. A round form is a line segment with a radius: it is brought into the other form's space,
 * its bare segment is measured there, and the radius comes off at the end. Pairs in which neither
 * form is round go to Bullet's GJK solver, and a mesh is handled triangle by triangle, with its
 * Bullet tree picking those near a box or ray. Flights reuse the same gap functions and advance by
 * the gaps that these report. A gap's normal points from the obstacle to the measured form, and
 * its distance is negative where they overlap.
 */
#include "engine/physics/shapes.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <btBulletCollisionCommon.h>

#include "engine/base/lines.h"
#include "engine/physics/convert.h"

namespace {
using Shape = Collider::Shape;
// A flight whose gap is smaller than this counts as a strike. Steps towards a curved surface get
// ever shorter and might not reach exactly zero.
constexpr float touching = 1e-4f;

/// Nearest points of two line segments.
void closestOnLines(vec3 a, vec3 b, vec3 c, vec3 d, vec3& onFirst, vec3& onSecond) {
    // Solves for the nearest points of the endless lines first, then corrects for the ends of the
    // segments by projecting back and forth.
    vec3 u = b - a, v = d - c, w = a - c;
    float uu = glm::dot(u, u), vv = glm::dot(v, v), uv = glm::dot(u, v), uw = glm::dot(u, w), vw = glm::dot(v, w);
    float spread = uu * vv - uv * uv;
    // For parallel lines, and for a segment of length zero, `spread` is about zero and the
    // division would fail. The middle then serves as the start, since the projections below find a
    // matching pair from there. The limit is relative to the lengths, so it works for short
    // segments, too.
    float s = spread > 1e-9f * uu * vv ? std::clamp((uv * vw - vv * uw) / spread, 0.f, 1.f) : 0.5f;
    onSecond = nearestOnLine(a + u * s, c, d);
    // If the point on the second segment was held at an end, the one on the first has to move as
    // well. The last projection makes the two fit each other again.
    onFirst = nearestOnLine(onSecond, a, b);
    onSecond = nearestOnLine(onFirst, c, d);
}

// `otherwise` is the normal for points that coincide, where the difference has no direction. The
// distance is not signed here; callers subtract radii themselves.
Gap gapOf(vec3 ours, vec3 theirs, vec3 otherwise) {
    vec3 away = ours - theirs;
    float distance = glm::length(away);
    return {distance, distance > 1e-6f ? away / distance : otherwise, theirs};
}

/// Gap between the segment from a to b and a box round the origin.
Gap gapToBox(vec3 a, vec3 b, vec3 half) {
    // Finds the place `t` on the segment, from 0 to 1, that is nearest to the box. `outside` is
    // the vector from the box to a point of the segment, and zero inside the box.
    vec3 d = b - a;
    auto outside = [&](float t) {
        vec3 p = a + d * t;
        return p - glm::clamp(p, -half, half);
    };
    // The squared distance along the segment is convex. Its slope is linear between the planes of the faces, and has
    // one zero.
    auto slope = [&](float t) { return glm::dot(outside(t), d); };
    // A slope of zero or more at the start means that the segment leads away from the box or along
    // it, so its start is nearest. Likewise the end is nearest if the slope there is still not
    // positive.
    float t = 0, atStart = slope(0);
    if (atStart < 0) {
        float from = 0, to = 1, slopeFrom = atStart, slopeTo = slope(1);
        if (slopeTo <= 0) {
            t = 1;
        } else {
            // Narrows the range round the zero of the slope at each face plane that the segment
            // crosses. For a box with halves of 1 and a segment from (-3, 2, 0) to (3, 2, 0), the
            // slope is -12 at the start and 0 at x = -1, so `to` becomes 1/3, and the gap there is
            // 1.
            for (int i = 0; i < 6; i++) {
                float step = d[i / 2];
                if (std::abs(step) < 1e-9f) continue;
                float at = ((i & 1 ? half[i / 2] : -half[i / 2]) - a[i / 2]) / step;
                if (at <= from || at >= to) continue;
                float s = slope(at);
                (s < 0 ? from : to) = at;
                (s < 0 ? slopeFrom : slopeTo) = s;
            }
            // No plane is left between `from` and `to`, so a straight line between the two slopes
            // hits the zero exactly. `slopeFrom` is below zero and `slopeTo` is not, so the
            // divisor can't be zero.
            t = from + (to - from) * slopeFrom / (slopeFrom - slopeTo);
        }
    }
    vec3 p = a + d * t, away = outside(t);
    float distance = glm::length(away);
    if (distance > 1e-6f) return {distance, away / distance, p - away};

    Gap gap{-1e9f};  // the segment is inside: find the shortest way out
    for (int i = 0; i < 6; i++) {
        int axis = i / 2;
        float sign = i & 1 ? 1.f : -1.f;
        // The end that lies deeper decides, because the whole segment has to get past the face.
        // With halves of 1 and ends at x = 0.8 and x = 0.5, the way out through the +x face is
        // -0.5; the greatest of these negative numbers is the shortest way.
        float out = std::min(sign * a[axis], sign * b[axis]) - half[axis];
        if (out <= gap.distance) continue;
        gap.distance = out;
        gap.normal = vec3(0);
        gap.normal[axis] = sign;
        gap.point = p;
        gap.point[axis] = sign * half[axis];
    }
    return gap;
}

// Here `half.x` is the radius and `half.y` half the height, along y. `signedGap` measures from a
// single point: to the rim if the point is beyond both side and end, otherwise to whichever of the
// two it is farther beyond or less deep behind. On the axis, any sideways direction would do as
// `outward`.
Gap gapToCylinder(vec3 a, vec3 b, vec3 half) {
    auto signedGap = [&](vec3 p) {
        float side = glm::length(vec2(p.x, p.z));
        vec3 outward = side > 1e-6f ? vec3(p.x / side, 0, p.z / side) : vec3(1, 0, 0);
        float beyondSide = side - half.x, beyondEnd = std::abs(p.y) - half.y;
        vec3 end(0, p.y < 0 ? -1.f : 1.f, 0);
        if (beyondSide > 0 && beyondEnd > 0) {
            float distance = glm::length(vec2(beyondSide, beyondEnd));
            vec3 normal = (outward * beyondSide + end * beyondEnd) / distance;
            return Gap{distance, normal, p - normal * distance};
        }
        if (beyondSide > beyondEnd) return Gap{beyondSide, outward, p - outward * beyondSide};
        return Gap{beyondEnd, end, p - end * beyondEnd};
    };
    // Each round keeps two thirds of the range, so 32 rounds leave about two millionths of the
    // segment. A ball has a single point and needs no search.
    float from = 0, to = 1;
    if (a != b)
        for (int i = 0; i < 32; i++) {  // the distance is convex along the segment, so a ternary search finds the least
            float third = (to - from) / 3, t1 = from + third, t2 = to - third;
            if (signedGap(a + (b - a) * t1).distance <= signedGap(a + (b - a) * t2).distance)
                to = t2;
            else
                from = t1;
        }
    return signedGap(a + (b - a) * (a != b ? (from + to) / 2 : 0));
}

// Expects a point in the triangle's plane, and a normal that fits the order of the corners; its
// length doesn't matter. A point on an edge counts as inside, so a ray can't slip through between
// two neighbouring triangles merely by meeting their common edge exactly.
bool insideTriangle(vec3 p, const vec3* t, vec3 normal) {
    for (int i = 0; i < 3; i++)
        if (glm::dot(glm::cross(t[(i + 1) % 3] - t[i], p - t[i]), normal) < 0) return false;
    return true;
}

Gap gapToTriangle(vec3 a, vec3 b, const vec3* t) {
    vec3 normal = glm::cross(t[1] - t[0], t[2] - t[0]);
    float area = glm::length(normal);
    // A triangle without area has no usable plane, so just its edges are measured.
    if (area > 1e-12f) {
        normal /= area;
        float overA = glm::dot(a - t[0], normal), overB = glm::dot(b - t[0], normal);
        if (overA * overB < 0) {
            vec3 through = a + (b - a) * (overA / (overA - overB));
            // The segment pierces the triangle: move it out towards its longer part.
            if (insideTriangle(through, t, normal)) {
                // Heights of 3 and -1 over the plane give a crossing at 3/4 of the segment, a
                // depth of 1 and a normal towards the side of `a`. Both sides of a triangle are
                // solid in this sense.
                float deep = std::min(std::abs(overA), std::abs(overB));
                return {-deep, overA + overB < 0 ? -normal : normal, through};
            }
        }
    }
    Gap best;
    auto consider = [&](vec3 ours, vec3 theirs) {
        Gap gap = gapOf(ours, theirs, normal);
        if (gap.distance < best.distance) best = gap;
    };
    // A segment that doesn't pierce the triangle is nearest to it either at one of its ends,
    // straight above the face, or at one of the three edges.
    if (area > 1e-12f)
        for (vec3 end : {a, b}) {
            vec3 foot = end - normal * glm::dot(end - t[0], normal);
            if (insideTriangle(foot, t, normal)) consider(end, foot);
        }
    for (int i = 0; i < 3; i++) {
        vec3 ours, theirs;
        closestOnLines(a, b, t[i], t[(i + 1) % 3], ours, theirs);
        consider(ours, theirs);
    }
    return best;
}

template <class F>
void forTriangles(const Triangles& triangles, const Bounds& near, F&& body) {
    // Bullet calls this back for the triangles near the box, which must be given in the mesh's
    // space. The corners live only during the call, so `body` must not keep the pointer.
    struct Callback : btTriangleCallback {
        F& body;
        explicit Callback(F& b) : body(b) {}
        void processTriangle(btVector3* t, int, int) override {
            vec3 corners[3] = {fromBullet(t[0]), fromBullet(t[1]), fromBullet(t[2])};
            body(corners);
        }
    } callback(body);
    triangles.tree->processAllTriangles(&callback, toBullet(near.low), toBullet(near.high));
}

/// The physics library's own shape, for the rare case that neither of two forms is round.
struct Convex {
    // The shape is built in place, without the heap, which matters because a mesh makes one for
    // each triangle tested. Bullet's vectors need the alignment of 16, and the assertions stop the
    // build if a shape outgrows the room.
    alignas(16) unsigned char room[256];
    btConvexShape* shape;
    btTransform at;
    // Places are relative to `origin`, so the solver works with small numbers and keeps its
    // precision far from the world's origin. Both shapes of a pair need the same origin.
    Convex(const Form& f, vec3 origin) : at(toBullet(f.axes), toBullet(f.centre - origin)) {
        static_assert(sizeof(btBoxShape) <= sizeof(room) && sizeof(btCylinderShape) <= sizeof(room));
        if (f.shape == Shape::cylinder)
            shape = new (room) btCylinderShape(btVector3(f.half.x, f.half.y, f.half.x));
        else
            shape = new (room) btBoxShape(toBullet(f.half));
    }
    Convex(const vec3* t, vec3 origin) : at(btTransform::getIdentity()) {
        static_assert(sizeof(btTriangleShape) <= sizeof(room));
        shape = new (room) btTriangleShape(toBullet(t[0] - origin), toBullet(t[1] - origin), toBullet(t[2] - origin));
        shape->setMargin(0);
    }
    // A shape built in place has to be destroyed by hand. Copies are forbidden because `shape`
    // would still point into the room of the first object.
    ~Convex() { shape->~btConvexShape(); }
    Convex(const Convex&) = delete;
    Convex& operator=(const Convex&) = delete;
};

Gap gapBetween(const Convex& a, const Convex& b, vec3 origin) {
    btGjkEpaSolver2::sResults result;
    // The guess starts the solver and also gives the normal for an overlap, so it must not be
    // zero. Against a triangle both origins are zero, and up in the mesh's space takes its place.
    btVector3 guess = a.at.getOrigin() - b.at.getOrigin();
    if (guess.fuzzyZero()) guess.setValue(0, 1, 0);
    // The solver measures between the shapes without their margins, so the margins come off its
    // distance.
    float margins = a.shape->getMarginNonVirtual() + b.shape->getMarginNonVirtual();
    if (btGjkEpaSolver2::Distance(a.shape, a.at, b.shape, b.at, guess, result))
        return {result.distance - margins, normalized(fromBullet(result.witnesses[0] - result.witnesses[1])),
                fromBullet(result.witnesses[1]) + origin};
    // They overlap: nobody asks how deeply.
    return {-0.01f, normalized(fromBullet(guess)), fromBullet(b.at.getOrigin()) + origin};
}

template <class F>
bool advance(F&& gapAt, float radius, vec3 direction, float reach, Strike& strike) {
    // Both shapes are convex. The obstacle lies wholly behind the plane through its nearest point, so it is safe to
    // move up to that plane.
    float flown = 0;
    // `direction` must have length 1. At a gap of 2 and an angle of 60 degrees to the normal,
    // `closing` is 0.5 and the form may fly 4 metres before it reaches the plane. The last round
    // counts as a strike even if the gap hasn't quite closed.
    for (int i = 0; i < 40; i++) {
        Gap gap = gapAt(direction * flown);
        // Here the middle line itself touches the obstacle, and the flight is let go so that the
        // form can get out. A shallower overlap still strikes at distance 0, if the form moves
        // further in.
        if (i == 0 && gap.distance <= -radius && radius > 0) return false;  // starts inside
        float closing = -glm::dot(gap.normal, direction);
        // The form moves along the plane or away from it, so it can't reach what lies behind.
        if (closing < 1e-4f) return false;
        if (gap.distance < touching || i == 39) {
            strike = {flown, gap.point, gap.normal};
            return true;
        }
        flown += gap.distance / closing;
        if (flown > reach) return false;
    }
    return false;
}

/// Where a ray enters a form, in the form's own space.
bool rayMeetsLocal(const Form& form, vec3 from, vec3 along, float reach, float& at, vec3& normal) {
    vec3 half = form.half;
    // The ray is inside the form between `enter` and `leave`. Each test narrows this range, and
    // the one that moves `enter` last sets the normal. `along` must have length 1, and `normal`
    // may change even if the ray misses.
    float enter = -1e9f, leave = 1e9f;
    auto slab = [&](int axis) {
        // A ray parallel to the two faces is between them along its whole length or nowhere, so
        // the range stays as it is.
        if (std::abs(along[axis]) < 1e-9f) return std::abs(from[axis]) <= half[axis];
        float sign = along[axis] > 0 ? -1.f : 1.f;
        float in = (sign * half[axis] - from[axis]) / along[axis],
              out = (-sign * half[axis] - from[axis]) / along[axis];
        if (in > enter) {
            enter = in;
            normal = vec3(0);
            normal[axis] = sign;
        }
        leave = std::min(leave, out);
        return enter <= leave;
    };
    // Unlike the other two tests, this one replaces the range, so that a capsule's cap can take
    // over from its tube.
    auto ball = [&](vec3 centre) {  // a ray against a sphere
        vec3 m = from - centre;
        float b = glm::dot(m, along), c = glm::dot(m, m) - half.x * half.x, root = b * b - c;
        if (root < 0) return false;
        enter = -b - std::sqrt(root), leave = -b + std::sqrt(root);
        normal = (m + along * enter) / half.x;
        return true;
    };
    auto tube = [&] {  // an endless cylinder along y
        float a = along.x * along.x + along.z * along.z, b = from.x * along.x + from.z * along.z,
              c = from.x * from.x + from.z * from.z - half.x * half.x;
        // A ray along the axis doesn't cross the side. `enter` keeps its start value, by which the
        // capsule recognizes this case.
        if (a < 1e-12f) return c <= 0;
        float root = b * b - a * c;
        if (root < 0) return false;
        root = std::sqrt(root);
        if (float in = (-b - root) / a; in > enter) {
            enter = in;
            vec3 p = from + along * in;
            normal = vec3(p.x, 0, p.z) / half.x;
        }
        leave = std::min(leave, (-b + root) / a);
        return enter <= leave;
    };
    bool hit = false;
    switch (form.shape) {
        case Shape::box:
            hit = slab(0) && slab(1) && slab(2);
            break;
        case Shape::cylinder:
            hit = slab(1) && tube();
            break;
        case Shape::sphere:
            hit = ball(vec3(0));
            break;
        case Shape::capsule: {
            vec3 middle(0, std::clamp(from.y, -half.y, half.y), 0);
            if (glm::dot(from - middle, from - middle) <= half.x * half.x) return false;  // starts inside
            hit = tube();
            // The tube has no ends, so an entry above or below the middle part really belongs to a
            // cap. With `half.y` = 1, an entry at y = 1.3 is tested again against the upper ball.
            // A ray along the axis meets the upper cap if it goes down.
            float y = from.y + along.y * enter;
            if (hit && (enter < -1e8f || std::abs(y) > half.y)) {
                bool upper = enter < -1e8f ? along.y < 0 : y > 0;
                hit = ball(vec3(0, upper ? half.y : -half.y, 0));
            }
            break;
        }
        case Shape::mesh:
            return false;
    }
    at = enter;
    // A ray that starts inside has its entry behind it and so hits nothing.
    return hit && enter >= 0 && enter <= reach;
}
}  // namespace

Triangles::Triangles(const std::vector<vec3>& from, const std::vector<uint32_t>& order, vec3 size) {
    points.reserve(from.size());
    for (vec3 p : from) points.push_back(p * size);
    // Skips triangles with an index beyond the points, which would make Bullet read foreign
    // memory, and ignores one or two indices left over at the end.
    for (size_t i = 0; i + 2 < order.size(); i += 3)
        if (std::max({order[i], order[i + 1], order[i + 2]}) < points.size())
            for (size_t k = 0; k < 3; k++) corners.push_back(int(order[i + k]));
    if (corners.empty()) {  // a mesh without a triangle touches nothing
        points.assign(3, vec3(0));
        corners = {0, 1, 2};
    }
    bounds = {points[0], points[0]};
    for (vec3 p : points) bounds = bounds.joined({p, p});
    // Bullet keeps pointers to `corners` and `points` and copies neither, so both must stay
    // unchanged as long as the tree is in use.
    arrays = std::make_unique<btTriangleIndexVertexArray>(int(corners.size() / 3), corners.data(), 3 * sizeof(int),
                                                          int(points.size()), &points[0].x, sizeof(vec3));
    tree = std::make_unique<btBvhTriangleMeshShape>(arrays.get(), true);
    tree->setMargin(0.01f);
}
Triangles::~Triangles() = default;

Bounds Form::bounds() const {
    if (isRound()) return round().bounds();
    vec3 extent = shape == Shape::cylinder ? vec3(half.x, half.y, half.x) : half, middle = centre;
    if (shape == Shape::mesh) {
        extent = (triangles->bounds.high - triangles->bounds.low) / 2.f;
        middle = toWorld((triangles->bounds.high + triangles->bounds.low) / 2.f);
    }
    // Adds up how far each turned axis reaches along the world's axes. A box with halves of 1,
    // turned by 45 degrees about y, reaches 0.71 + 0.71 = 1.41 along x. A cylinder is treated as
    // the box round it, so its bounds can be somewhat too large.
    vec3 reach = glm::abs(axes[0]) * extent.x + glm::abs(axes[1]) * extent.y + glm::abs(axes[2]) * extent.z;
    return {middle - reach, middle + reach};
}

float Form::innerRadius() const {
    if (shape == Shape::box) return std::min({half.x, half.y, half.z});
    return shape == Shape::cylinder ? std::min(half.x, half.y) : half.x;
}

// `care` matters for meshes alone: triangles farther away than this may be left out. The point
// returned lies on the form, not on the round one.
Gap gapBetween(const Round& round, const Form& form, float care) {
    vec3 a = form.toLocal(round.a), b = round.a == round.b ? a : form.toLocal(round.b);
    Gap gap;
    switch (form.shape) {
        case Shape::box:
            gap = gapToBox(a, b, form.half);
            break;
        case Shape::cylinder:
            gap = gapToCylinder(a, b, form.half);
            break;
        case Shape::sphere:
        case Shape::capsule: {
            vec3 end(0, form.half.y, 0), ours, theirs;
            closestOnLines(a, b, -end, end, ours, theirs);
            gap = gapOf(ours, theirs, vec3(1, 0, 0));
            gap.distance -= form.half.x;
            gap.point += gap.normal * form.half.x;
            break;
        }
        case Shape::mesh:
            forTriangles(*form.triangles, Round{a, b, round.radius}.bounds().grown(care), [&](const vec3* t) {
                Gap one = gapToTriangle(a, b, t);
                if (one.distance < gap.distance) gap = one;
            });
            break;
    }
    return {gap.distance - round.radius, form.axes * gap.normal, form.toWorld(gap.point)};
}

// Forms meet if their gap is at most `skin`. `found` is filled in even if they don't, with a
// normal that points from `b` to `a`. Two meshes are not measured against each other.
bool formsMeet(const Form& a, const Form& b, float skin, Gap* found) {
    Gap gap;
    if (a.isRound()) {
        gap = gapBetween(a.round(), b, skin);
    } else if (b.isRound()) {
        gap = gapBetween(b.round(), a, skin);
        gap.normal = -gap.normal;
    } else if (a.shape != Shape::mesh && b.shape != Shape::mesh) {
        gap = gapBetween(Convex(a, b.centre), Convex(b, b.centre), b.centre);
    } else if (a.shape != b.shape) {
        const Form &mesh = a.shape == Shape::mesh ? a : b, &other = a.shape == Shape::mesh ? b : a;
        Form local = other;
        local.centre = mesh.toLocal(other.centre);
        // The transposed axes of a rotation are its inverse, so this turns the other form into the
        // mesh's space.
        local.axes = glm::transpose(mesh.axes) * other.axes;
        Convex ours(local, local.centre);
        forTriangles(*mesh.triangles, local.bounds().grown(skin), [&](const vec3* t) {
            // One overlap settles the answer, so the remaining triangles are skipped.
            if (gap.distance < 0) return;
            Gap one = gapBetween(ours, Convex(t, local.centre), local.centre);
            if (one.distance < gap.distance) gap = one;
        });
        // The gap was measured from the triangle to the other form. If the mesh is `a`, that is
        // the wrong way round for the caller.
        gap.normal = mesh.axes * gap.normal * (&mesh == &a ? -1.f : 1.f);
        gap.point = mesh.toWorld(gap.point);
    }
    if (found) *found = gap;
    return gap.distance <= skin;
}

bool rayMeets(const Form& form, vec3 from, vec3 direction, float reach, Strike& strike) {
    // A vector times the axes is turned into the form's space. Lengths stay the same, so distances
    // found there hold in the world as well.
    vec3 start = form.toLocal(from), along = direction * form.axes, normal(0);
    float at = reach;
    if (form.shape != Shape::mesh) {
        if (!rayMeetsLocal(form, start, along, reach, at, normal)) return false;
    } else {
        struct Callback : btTriangleCallback {
            vec3 from, along, normal{0};
            float nearest;
            bool hit = false;
            void processTriangle(btVector3* t, int, int) override {
                vec3 a = fromBullet(t[0]), n = glm::cross(fromBullet(t[1]) - a, fromBullet(t[2]) - a);
                float facing = glm::dot(n, along);
                if (std::abs(facing) < 1e-12f) return;
                float at = glm::dot(a - from, n) / facing;
                vec3 corners[3] = {a, fromBullet(t[1]), fromBullet(t[2])};
                // `nearest` begins at the full reach and shrinks with each hit, so the order in
                // which triangles arrive doesn't matter.
                if (at < 0 || at > nearest || !insideTriangle(from + along * at, corners, n)) return;
                nearest = at;
                // Triangles can be hit from both sides; the normal is turned against the ray.
                normal = facing > 0 ? -n : n;
                hit = true;
            }
        } callback;
        callback.from = start, callback.along = along, callback.nearest = reach;
        form.triangles->tree->performRaycast(&callback, toBullet(start), toBullet(start + along * reach));
        if (!callback.hit) return false;
        at = callback.nearest;
        normal = normalized(callback.normal);
    }
    strike = {at, from + direction * at, form.axes * normal};
    return true;
}

bool flightMeets(const Form& form, const Round& round, vec3 direction, float reach, Strike& strike) {
    if (form.shape != Shape::mesh)
        return advance([&](vec3 by) { return gapBetween(round.moved(by), form); }, round.radius, direction, reach,
                       strike);
    Round local{form.toLocal(round.a), form.toLocal(round.b), round.radius};
    vec3 along = direction * form.axes;
    bool hit = false;
    // The box covers the whole flight from start to end. Each strike shortens `reach`, so a later
    // triangle replaces it only if it is met no farther away.
    forTriangles(*form.triangles, local.bounds().joined(local.moved(along * reach).bounds()), [&](const vec3* t) {
        auto gapAt = [&](vec3 by) {
            Gap gap = gapToTriangle(local.a + by, local.b + by, t);
            gap.distance -= local.radius;
            return gap;
        };
        Strike one;
        if (!advance(gapAt, local.radius, along, reach, one)) return;
        reach = one.distance;
        strike = {one.distance, form.toWorld(one.point), form.axes * one.normal};
        hit = true;
    });
    return hit;
}

// Returns a place from 0 to 1 on the side that the normal faces most. On a box with halves of 1,
// the point (0.5, 0, 1) with normal +z gives (0.25, 0.5), as x is mirrored there. The least size
// of 1e-6 keeps a flat mesh from dividing by zero.
vec2 placeOnFace(const Form& form, vec3 point, vec3 normal) {
    vec3 p = form.toLocal(point), out = normal * form.axes, low = -form.half, high = form.half;
    if (form.shape == Shape::mesh) low = form.triangles->bounds.low, high = form.triangles->bounds.high;
    vec3 size = glm::max(high - low, vec3(1e-6f));
    vec3 part = glm::clamp((p - low) / size, 0.f, 1.f), steep = glm::abs(out);
    if (steep.y > std::max(steep.x, steep.z)) return {part.x, out.y > 0 ? part.z : 1 - part.z};
    if (steep.x > steep.z) return {out.x > 0 ? part.z : 1 - part.z, part.y};
    return {out.z > 0 ? 1 - part.x : part.x, part.y};
}
