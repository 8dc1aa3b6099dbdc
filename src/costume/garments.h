// Bodies and what they wear, as meshes. A garment is a word; an outfit is a list of words (assets/costume/meshes.json).
#pragma once
#include <span>

#include "costume/tubes.h"

/// A whole body, dressed.
struct BodyMesh {
    std::vector<std::string> garments;
    std::vector<std::string> dress;      ///< further garments, in colours of their own: material slot 3
    uint8_t faceSlot = 0, wearSlot = 1;  ///< materials of everything that is skin, and of the garments
    bool head = true, rest = true;       ///< zombies lose theirs
};
/// In three levels of detail.
MeshRef makeBody(const BodyShape& shape, const BodyMesh& body);
/// Some garments alone, worn over a body.
MeshRef makeClothes(const BodyShape& shape, const std::vector<std::string>& garments);

/// Builds all three levels with one function.
template <class Build>
MeshRef inThreeLevels(const Measures& measures, Build build) {
    auto whom = std::make_shared<const Measures>(measures);
    std::shared_ptr<Mesh> level;
    for (int detail = 2; detail >= 0; detail--) {
        Making making(measures, detail);
        making.mesh.vertices.reserve(2000);  // enough for most: growing piece by piece took half of the time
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

// --- parts, for the files of this folder
struct LegPoint {
    float height, radius;  ///< height: 0 ankle, 1 knee, 2 hip
    float deep = 0;        ///< how much farther it reaches to the front and to the back
};
void addHead(Making& o);
/// A point right above the skin of the head, in head heights from the chin; 0 degrees in front, 90 at the right ear.
vec3 onFace(float degrees, float y, float above);
void addNeck(Making& o);
void addEars(Making& o);
void addHand(Making& o, float side);
void addLeg(Making& o, float side, const std::vector<LegPoint>& points, Paint paint, int sides = 7, float style = 0);
void addShoe(Making& o, float side, Paint paint, float ankle = 0);
/// A flat sole under a bare foot, and a band over it.
void addSandal(Making& o, float side, Paint sole, Paint strap);

/// The trunk at a height: half width, reach to the front and to the back.
struct Girth {
    float side, front, back;
};
Girth girth(const Measures& m, float y, float loose = 0);
/// A point on the trunk, seen from above: 0 degrees in front, 90 towards the right hand.
vec3 onTrunk(const Measures& m, float y, float degrees, float loose);
Grip trunkGrip(const Measures& m, float y);
