#include "engine/nav/straighten.h"

#include "engine/base/lines.h"

namespace nav {
namespace {
/// Above 0 when b lies to the left of a, seen from `eye`.
float turn(vec3 eye, vec3 a, vec3 b) { return (a.x - eye.x) * (b.z - eye.z) - (b.x - eye.x) * (a.z - eye.z); }

/// Adds corners between two points, so that the heights in between are right to a few centimetres.
class Slope {
public:
    Slope(std::vector<vec3>& corners, vec3 start) : corners_(corners), anchor_(start), last_(start) {}
    void pass(vec3 point) {
        float way = flatDistance(anchor_, point);
        if (way < 0.02f) return;
        float rise = (point.y - anchor_.y) / way;
        if (rise < low_ || rise > high_) {
            corners_.push_back(last_);
            anchor_ = last_;
            low_ = -1e9f, high_ = 1e9f;
            way = std::max(0.02f, flatDistance(anchor_, point));
            rise = (point.y - anchor_.y) / way;
        }
        low_ = std::max(low_, rise - tolerance / way);
        high_ = std::min(high_, rise + tolerance / way);
        last_ = point;
    }

private:
    static constexpr float tolerance = 0.08f;
    std::vector<vec3>& corners_;
    vec3 anchor_, last_;
    float low_ = -1e9f, high_ = 1e9f;
};

/// Levels corners that lie far above or below the ground around them. The mesh has such points beside steps, and where
/// tiles meet on a hill, and people would hop or dive there.
void level(std::vector<vec3>& corners) {
    constexpr float steepest = 1.3f, narrow = 0.7f, aHop = 0.12f;
    for (size_t i = 1; i + 1 < corners.size(); i++) {
        const vec3 from = corners[i - 1], to = corners[i + 1];
        vec3& corner = corners[i];
        const float before = flatDistance(from, corner), after = flatDistance(corner, to);
        const float up = corner.y - from.y, down = corner.y - to.y;
        if (up * down <= 0) continue;
        const bool isSteep = std::abs(up) >= steepest * before && std::abs(down) >= steepest * after;
        const bool isHop = before + after < narrow && std::min(std::abs(up), std::abs(down)) > aHop;
        if (!isSteep && !isHop) continue;
        corner.y = glm::mix(from.y, to.y, before / (before + after));
    }
}

/// True if somebody stands right in a gate. Its ends are then on both sides of them, and neither is on their way.
bool standsIn(const Gate& gate, vec3 at) {
    constexpr float exactly = 0.001f;
    return flatDistance(nearestOnLine(flat(at), flat(gate.left), flat(gate.right)), at) < exactly;
}

/// Where the line from a to b crosses a gate. If the line runs along the gate, or starts at its end, that is the gate's
/// nearest point to a: its middle would lead there and back.
vec3 crossing(vec3 a, vec3 b, const Gate& gate) {
    vec3 line = b - a, bar = gate.right - gate.left, away = gate.left - a;
    float across = line.x * bar.z - line.z * bar.x;
    float t = std::abs(across) < 1e-6f
                  ? -(away.x * bar.x + away.z * bar.z) / std::max(1e-6f, bar.x * bar.x + bar.z * bar.z)
                  : (line.z * away.x - line.x * away.z) / across;
    return gate.left + bar * std::clamp(t, 0.f, 1.f);
}
}  // namespace

void straighten(const dtNavMeshQuery& query, const Graph& graph, uint32_t from, vec3 start, vec3 goal,
                const std::vector<uint32_t>& way, std::vector<vec3>& corners) {
    corners.clear();
    corners.push_back(start);
    int count = int(way.size());
    uint32_t here = from;  // the place in which the last corner lies, and the gates passed so far
    int passed = 0;

    auto leg = [&](vec3 end, int gates) {
        vec3 begin = corners.back();
        Slope slope(corners, begin);
        vec3 last = begin;
        auto cross = [&](vec3 next, bool isGate) {
            if (graph.places[here].uneven) {
                dtPolyRef ref = graph.refOf(*query.getAttachedNavMesh(), here);
                // Many paths run along an edge. Right on it, the height may be that of a point farther along, so
                // measure beside it.
                constexpr float within = 0.03f;
                const vec3 aside = normalized({next.z - last.z, 0, last.x - next.x}) * within;
                auto groundAt = [&](vec3 at) {
                    bool isOver = false;
                    vec3 ground = at;
                    for (float side : {1.f, -1.f}) {
                        const vec3 beside = at + aside * side;
                        if (!isOver) query.closestPointOnPoly(ref, &beside.x, &ground.x, &isOver);
                    }
                    return ground.y;
                };
                float way = flatDistance(last, next);
                int samples = int(way / 0.3f);
                for (int i = 1; i <= samples; i++) {
                    vec3 at = last + (next - last) * (float(i) / float(samples + 1));
                    slope.pass({at.x, groundAt(at), at.z});
                }
                // At a wide gate, the ground needn't be as high as the gate's ends.
                if (isGate && way > within) next.y = groundAt(next + (last - next) * (within / way));
            }
            slope.pass(next);
            last = next;
        };
        for (; passed < gates; passed++) {
            const Gate& gate = graph.gates[way[size_t(passed)]];
            cross(crossing(begin, end, gate), true);
            here = gate.from == here ? gate.to : gate.from;
        }
        cross(end, false);
        if (flatDistance(corners.back(), end) > 0.01f) corners.push_back(end);
    };

    vec3 eye = start, left = start, right = start;
    int leftAt = 0, rightAt = 0;
    static std::vector<char> turned;  // gates that are passed backwards; static, so that a path allocates no memory
    turned.clear();
    for (uint32_t place = from; uint32_t gate : way) {
        bool back = graph.gates[gate].from != place;
        turned.push_back(back);
        place = back ? graph.gates[gate].from : graph.gates[gate].to;
    }
    int first = 0;
    while (first < count && standsIn(graph.gates[way[size_t(first)]], start)) first++;
    for (int i = first; i <= count; i++) {
        vec3 l = goal, r = goal;
        if (i < count) {
            const Gate& gate = graph.gates[way[size_t(i)]];
            l = turned[size_t(i)] ? gate.right : gate.left;
            r = turned[size_t(i)] ? gate.left : gate.right;
        }
        auto corner = [&](vec3 at, int gate) {
            leg(at, gate);
            eye = left = right = at;
            leftAt = rightAt = i = gate;
        };
        if (turn(eye, right, r) >= 0) {
            if (right == eye || turn(eye, left, r) < 0) {
                right = r, rightAt = i;
            } else {
                corner(left, leftAt);
                continue;
            }
        }
        if (turn(eye, left, l) <= 0) {
            if (left == eye || turn(eye, right, l) > 0)
                left = l, leftAt = i;
            else
                corner(right, rightAt);
        }
    }
    leg(goal, count);
    level(corners);
}
}  // namespace nav
