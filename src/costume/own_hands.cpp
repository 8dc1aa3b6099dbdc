/*
 * Gathers what a person wears below one elbow into a single mesh that can be shown without the
 * rest of the body. `drawHandOf` lists the renderers, `addForeArm` copies the matching vertices
 * and triangles of each, and `RaisedHand` turns them so that the wrist becomes the origin.
 * Material slots are renumbered on the way, so meshes and materials have to be appended in the
 * same order.
 */
#include "costume/own_hands.h"

#include "character/character.h"
#include "engine/render/figures/fingers.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"

namespace {
/// Turns what was modelled on an arm that hangs down into a hand that points up.
struct RaisedHand {
    vec3 wrist;
    glm::mat3 turn;
    RaisedHand(const Measures& measures, float side) {
        const HandFrame frame(measures, side);
        // The cross product is (-1, 0, 0), so the thumb points to x = 1 for the right hand and to
        // x = -1 for the left.
        const vec3 up(0, 1, 0), back(0, 0, -1), thumb = glm::cross(up, back) * -side;
        wrist = frame.wrist;
        // The transpose serves as the inverse, which holds while the frame's axes are
        // perpendicular and of unit length.
        turn = glm::mat3(up, back, thumb) * glm::transpose(glm::mat3(frame.along, frame.inward, {0, 0, 1}));
    }
};

bool isBelowElbow(const Vertex& v, float side) {
    // Relies on the order of the bones: the hand comes right after the forearm.
    const auto foreArm = uint8_t(side < 0 ? Bone::leftForeArm : Bone::rightForeArm), hand = uint8_t(foreArm + 1);
    const uint8_t knuckles = side < 0 ? leftKnuckles : rightKnuckles, tips = knuckles + 1;
    return v.boneA == foreArm || v.boneA == hand || v.boneA == knuckles || v.boneA == tips;
}

/// Adds the part of a body or a garment that is below the elbow. Its materials begin at `slot`.
void addForeArm(Mesh& mesh, const Mesh& worn, float side, int slot) {
    constexpr uint32_t none = ~0u;
    const RaisedHand raised(*worn.wornBy, side);
    std::vector<uint32_t> numbers(worn.vertices.size(), none);
    for (size_t i = 0; i < worn.vertices.size(); i++) {
        Vertex v = worn.vertices[i];
        if (!isBelowElbow(v, side)) continue;
        numbers[i] = uint32_t(mesh.vertices.size());
        v.position = raised.turn * (v.position - raised.wrist);
        v.normal = raised.turn * v.normal;
        // With two slots already taken, slot 0 of the next garment becomes 2.
        v.slot = uint8_t(v.slot + slot);
        mesh.vertices.push_back(v);
    }
    for (size_t i = 0; i + 2 < worn.indices.size(); i += 3) {
        const std::array corners{numbers[worn.indices[i]], numbers[worn.indices[i + 1]], numbers[worn.indices[i + 2]]};
        // A triangle with any corner above the elbow is dropped whole.
        if (std::ranges::find(corners, none) == corners.end())
            mesh.indices.insert(mesh.indices.end(), corners.begin(), corners.end());
    }
}
}  // namespace

void drawHandOf(const Character& who, float side, Renderer& to) {
    if (!who.skinRender || !who.modelObject) return;
    std::vector<Ref<Renderer>> worn{who.skinRender};
    for (Object& part : who.modelObject->children())  // on some bodies each garment is a part of its own
        if (Ref<Renderer> cloth = part.get<Renderer>(); cloth && cloth != who.skinRender && cloth->visible())
            worn.push_back(cloth);
    Mesh mesh;
    std::vector<MaterialRef> materials;
    for (const Ref<Renderer>& one : worn) {
        // `RaisedHand` needs the measures. The materials of a skipped mesh are left out too, or
        // later slots wouldn't match.
        if (!one->mesh() || !one->mesh()->wornBy) continue;
        if (!mesh.wornBy) mesh.wornBy = one->mesh()->wornBy;
        addForeArm(mesh, *one->mesh(), side, int(materials.size()));
        for (int slot = 0; slot < one->slots(); slot++) materials.push_back(one->material(slot));
    }
    to.setMesh(meshes::keep(std::move(mesh)));
    for (size_t slot = 0; slot < materials.size(); slot++) to.setMaterial(int(slot), materials[slot]);
}
