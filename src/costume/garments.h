// The meshes of bodies and their clothes. Each garment has a name, and an outfit is a list of such names
// (assets/costume/meshes.json).
#pragma once
#include <span>

#include "costume/tubes.h"

/// What the mesh of a body consists of.
struct BodyMesh {
    std::vector<std::string> garments;
    std::vector<std::string> dress;      ///< further garments in colours of their own, in material slot 3
    uint8_t faceSlot = 0, wearSlot = 1;  ///< material slots of the skin and of the garments
    bool head = true, rest = true;       ///< are the head and the rest of the body there? Zombies can lose theirs
};
/// The mesh of a dressed body, in three levels of detail.
MeshRef makeBody(const BodyShape& shape, const BodyMesh& body);
/// The mesh of garments without a body, to be worn over one.
MeshRef makeClothes(const BodyShape& shape, const std::vector<std::string>& garments);

/// Builds all three levels of detail with one function.
template <class Build>
MeshRef inThreeLevels(const Measures& measures, Build build) {
    auto whom = std::make_shared<const Measures>(measures);
    std::shared_ptr<Mesh> level;
    for (int detail = 2; detail >= 0; detail--) {
        Making making(measures, detail);
        making.mesh.vertices.reserve(2000);  // enough for most meshes; letting the vectors grow took half of the time
        making.mesh.indices.reserve(8000);
        build(making);
        making.mesh.vertices.shrink_to_fit();
        making.mesh.indices.shrink_to_fit();
        making.mesh.coarser = level;
        making.mesh.wornBy = whom;
        level = std::make_shared<Mesh>(std::move(making.mesh));
    }
    return level;
}

// --- parts of bodies, used only in this folder
struct LegPoint {
    float height, radius;  ///< height: 0 ankle, 1 knee, 2 hip
    float deep = 0;        ///< metres by which it reaches farther to the front and to the back
};
void addHead(Making& o);
/// A point just above the skin of the head. Lengths are in head heights from the chin; 0 degrees is in front, 90 at the
/// right ear.
vec3 onFace(float degrees, float y, float above);
void addNeck(Making& o);
void addEars(Making& o);
void addHand(Making& o, float side);
void addLeg(Making& o, float side, const std::vector<LegPoint>& points, Paint paint, int sides = 7, float style = 0);
void addShoe(Making& o, float side, Paint paint, float ankle = 0);
/// A sandal: a flat sole under a bare foot, and a strap over it.
void addSandal(Making& o, float side, Paint sole, Paint strap);

/// The size of the trunk at some height: its half width, and how far it reaches to the front and to the back.
struct Girth {
    float side, front, back;
};
Girth girth(const Measures& m, float y, float loose = 0);
/// A point on the trunk at the height `y`. Seen from above, 0 degrees is in front and 90 towards the right hand.
vec3 onTrunk(const Measures& m, float y, float degrees, float loose);
Grip trunkGrip(const Measures& m, float y);
