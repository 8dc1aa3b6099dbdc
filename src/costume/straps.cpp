/*
 * Lays two straps over whatever a person wears, by sending rays from inside the trunk out through
 * the clothes. `Trunk` keeps the triangles that the rays can hit, `lay` turns the hits into a
 * middle line for one side, and `sew` makes a flat band along it. `strapsOver` does this once for
 * each mesh of clothes and keeps the result, which `fitStraps` hands to the things a person holds.
 * A stored model gets the same straps laid on default measures, without clothes.
 */
#include "costume/straps.h"

#include <map>

#include "character/character.h"
#include "costume/clothes.h"
#include "costume/garments.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "items/holding.h"

namespace {
/// The clothes around the trunk, without sleeves and hair. `reach` finds the outermost point that a ray from inside
/// hits.
class Trunk {
public:
    // A corner belongs to the bone with the larger weight, where 128 or more means `boneA`. All
    // three corners must be on the trunk, so triangles that lead into a sleeve are left out.
    explicit Trunk(const Mesh& clothes) {
        auto isTrunk = [&](uint32_t corner) {
            const Vertex& v = clothes.vertices[corner];
            const auto bone = Bone(v.weightOfA >= 128 ? v.boneA : v.boneB);
            return bone == Bone::spine || bone == Bone::chest || bone == Bone::neck;
        };
        for (size_t i = 0; i + 2 < clothes.indices.size(); i += 3) {
            const uint32_t* corners = &clothes.indices[i];
            if (std::all_of(corners, corners + 3, isTrunk))
                for (int k = 0; k < 3; k++) corners_.push_back(clothes.vertices[corners[k]].position);
        }
    }
    // Intersects the ray with each triangle, from whichever side, and keeps the farthest hit, so
    // that a strap lies on the outermost layer. The result is a distance only if `along` has unit
    // length. Hits behind `from` don't count, and without a hit the answer is `otherwise`.
    float reach(vec3 from, vec3 along, float otherwise) const {
        float farthest = 0;
        for (size_t i = 0; i + 2 < corners_.size(); i += 3) {
            const vec3 a = corners_[i], b = corners_[i + 1] - a, c = corners_[i + 2] - a, p = glm::cross(along, c);
            const float area = glm::dot(b, p);
            // The ray runs parallel to the triangle, or the triangle has no area; dividing would
            // give nonsense.
            if (std::abs(area) < 1e-12f) continue;
            const vec3 away = from - a, q = glm::cross(away, b);
            const float u = glm::dot(away, p) / area, v = glm::dot(along, q) / area;
            if (u >= 0 && v >= 0 && u + v <= 1) farthest = std::max(farthest, glm::dot(c, q) / area);
        }
        return farthest > 0 ? farthest : otherwise;
    }

private:
    std::vector<vec3> corners_;
};

/// A point on the middle line of a strap, and the direction in which its upper side faces.
struct Stitch {
    vec3 at, outward;
};

/// The middle line of one strap, from where it leaves the bag to where it returns to it.
std::vector<Stitch> lay(const Measures& m, const Trunk& trunk, float side) {
    // Height of the middle line above the cloth. `sew` takes 0.004 of it for half the thickness,
    // which leaves about 0.001 between strap and cloth.
    constexpr float above = 0.005f;
    const vec3 back = m.joints()[size_t(Bone::spine)] + placeOnBody("bag").at;  // the middle of the bag's inner side
    std::vector<Stitch> line{{back + vec3(side * 0.085f, 0.085f, -0.02f), {0, 0.3f, -1}}};
    auto add = [&](vec3 from, vec3 along, float otherwise) {
        along = normalized(along);
        line.push_back({from + along * (trunk.reach(from, along, otherwise) + above), along});
    };
    const float inner = 0.58f * m.shoulderHalf, s = m.shoulder;
    // Negative angles lean back and positive ones forward. Where no cloth is hit, a ray straight
    // up would end 0.085 + 0.005 - 0.07 = 0.02 above the shoulder.
    for (float turn : {-62.f, -38.f, -14.f, 10.f, 34.f, 58.f, 82.f}) {  // over the shoulder; 0 degrees is up
        const float a = glm::radians(turn);
        add({side * inner, s - 0.07f, 0}, {0, std::cos(a), std::sin(a)}, 0.085f);
    }
    // The heights between which the strap descends: a `down` of 0 is `top` and 1 is `end`. The
    // shares grow from 0.10 to 0.90 across both loops, so the line never climbs again before it
    // reaches the bag.
    const float top = s - 0.085f, end = back.y - 0.09f;
    for (auto [aside, down] : {std::pair(1.02f, 0.10f), {1.08f, 0.32f}, {1.22f, 0.54f}})  // down in front
        add({side * inner * aside, glm::mix(top, end, down), 0}, {0, 0, 1}, m.depth);
    // Below the arm; 0 degrees is in front.
    for (auto [turn, down] : {std::pair(76.f, 0.70f), {98.f, 0.80f}, {120.f, 0.90f}}) {
        const float a = glm::radians(turn), y = glm::mix(top, end, down);
        // These rays start on the body's middle axis, so the fallback is the distance from that
        // axis to the bare trunk.
        add({0, y, 0}, {side * std::sin(a), 0, std::cos(a)}, glm::length(onTrunk(m, y, turn, 0.01f) - vec3(0, y, 0)));
    }
    line.push_back({back + vec3(side * 0.14f, -0.10f, -0.03f), {side * 0.5f, 0, -1}});
    return line;
}

void sew(Making& o, const std::vector<Stitch>& line) {
    constexpr float half = 0.0125f, thick = 0.004f;
    // Coarser levels use every second stitch. `lay` gives 15 stitches, so `last` is 14 and the
    // rows are 0, 2, ... 12 and 14; the last one is added separately so that the strap reaches the
    // bag at any step.
    const int last = int(line.size()) - 1, step = o.detail ? 2 : 1;
    std::vector<int> kept;
    for (int i = 0; i < last; i += step) kept.push_back(i);
    kept.push_back(last);
    Sheet band(int(kept.size()), 4, true);
    for (int row = 0; row < band.rows; row++) {
        const int i = kept[size_t(row)];
        const Stitch& stitch = line[size_t(i)];
        // Taken from the neighbours in the full line, even if those are skipped, so that a row
        // faces the same way at each level. The two ends have one neighbour and use themselves as
        // the other.
        const vec3 along = line[size_t(std::min(i + 1, last))].at - line[size_t(std::max(i - 1, 0))].at;
        const vec3 aside = normalized(glm::cross(along, stitch.outward)) * half;
        // The order of both cross products matters: it makes `up` point to the outward side.
        const vec3 up = normalized(glm::cross(aside, along)) * thick;
        const Grip held = trunkGrip(o.m, std::min(stitch.at.y, o.m.shoulder));
        const vec3 corners[] = {aside + up, -aside + up, -aside - up, aside - up};
        // The ends follow the spine alone, because the bag's place is also measured from that
        // joint.
        for (int k = 0; k < 4; k++)
            band.at(row, k) = makePoint(stitch.at + corners[k], vec3(0), i == 0 || i == last ? grip(Bone::spine) : held,
                                        Making::paint(0, Surface::plain, 0));
    }
    band.findNormals();
    band.addTo(o.mesh);
}

/// "mesh": "straps", "colours": {"strap": "4E3324"}. They're fitted when a person puts the bag on.
const MeshBuilder straps("straps", [](Mesh& mesh, const Data&) {
    // An empty `Trunk` has nothing to hit, so each ray uses its fallback distance.
    Making making{Measures()};
    for (float side : {-1.f, 1.f}) sew(making, lay(making.m, Trunk(Mesh()), side));
    mesh = std::move(making.mesh);
    // Has to come after the move, which replaces the whole mesh.
    mesh.colours = {"strap"};
    mesh.wornBy = std::make_shared<const Measures>(making.m);
});
}  // namespace

// `clothes` and its `wornBy` must not be null. Results are kept for the rest of the program, by
// the identity of the mesh and not by its content.
MeshRef strapsOver(const MeshRef& clothes) {
    static auto* made = new std::map<MeshRef, MeshRef>;
    MeshRef& mesh = (*made)[clothes];
    if (mesh) return mesh;
    const Trunk trunk(*clothes);
    const std::vector<Stitch> left = lay(*clothes->wornBy, trunk, -1), right = lay(*clothes->wornBy, trunk, 1);
    mesh = inThreeLevels(*clothes->wornBy, [&](Making& making) {
        sew(making, left);
        sew(making, right);
    });
    return mesh;
}

void fitStraps(Character& who) {
    if (!who.skinRender || !who.skinRender->mesh() || !who.skinRender->mesh()->wornBy) return;
    // Either hand slot may hold the satchel; things without a child called "Straps" stay as they
    // are.
    for (const ObjectRef& thing : {who.holdItem, who.holdItem2})
        if (const ObjectRef worn = thing ? thing->childNamed("Straps") : nullptr)
            worn->get<Renderer>()->setMesh(strapsOver(who.skinRender->mesh()));
}
