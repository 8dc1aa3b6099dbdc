// One body as the renderer sees it: bones, a face, and the skinned renderers that hang on them.
#pragma once
#include "engine/animation/skeleton.h"

/// A face is painted from a few numbers, so every mood, and every moment between two moods, is free.
struct Face {
    float open = 1;                     ///< eyes: 1 open, 0 closed
    float closedArc = -1;               ///< closed eyes curve down (-1, a blink) or up (1, laughing)
    float squint = 0;                   ///< lower lids raised
    float iris = 1;                     ///< size of the iris
    float lidTilt = 0;                  ///< outer ends of the upper lids: up when positive
    float browRaise = 0, browTilt = 0;  ///< tilt: inner ends down when positive
    float mouthCurve = 0.35f, mouthOpen = 0, mouthWidth = 0.055f;
    float blush = 0.35f;
    vec2 gaze{0};       ///< where the pupils look, -1..1: to the person's left, and up
    float talking = 0;  ///< 0..1: lips move by themselves
};

/// How a face differs from others of its age, as shares of what is usual.
struct Features {
    float eyeWide = 1, eyeTall = 1, lashes = 1, brows = 1, mouth = 1;
    float browTilt = 0;  ///< inner ends down when positive
};

/// Sits beside the Animator on a body. All meshes of the body share the order of its bones.
///     "Figure": {"female": false, "height": 1.7, "build": 0.3, "adult": true, "rig": "officer"}
///     "Figure": {"animal": "goat"}
class Figure final : public Component {
public:
    BodyShape shape;
    Face face;
    Features features;
    float solid = 1;  ///< whoever is right before the eye thins out, down to 0
    float sunk = 0;   ///< 1: below the water, through which one sees it faintly
    float wades = 0;  ///< metres of water above its feet, round which rings go out
    float shown = 1;  ///< in the last picture of the player's view: 0 for a skirt above the eye
    float pack = 0;   ///< metres that a bag on the back is thick: loose hair lies over it
    /// How far the fingers of the left and of the right hand are closed, 0..1. A hand that holds something closes by
    /// itself.
    std::array<float, 2> grip{};
    /// Makes the bone objects below this object, each under its parent, standing as modelled. Built anew, a body keeps
    /// its bones and what hangs on them.
    void build(const BodyShape& shape);
    const Measures& measures() const { return measures_; }
    /// Where each bone begins as modelled, in the space of this object.
    const std::array<vec3, skinBoneCount>& joints() const { return joints_; }
    ObjectRef bone(Bone role) const { return bones_[size_t(role)]; }
    bool isBone(const Object& thing) const { return std::find(bones_.begin(), bones_.end(), &thing) != bones_.end(); }
    /// One of another body in place of its own: clothes that have bones follow whoever wears them.
    void setBone(Bone role, ObjectRef bone) { bones_[size_t(role)] = bone; }
    /// From its parent's joint to its own; from the floor for the hips.
    vec3 offset(Bone bone) const;
    /// How large the body is beside the one that movements are written for.
    float scale() const { return scale_; }
    /// Four legs, a tail, no clothes: "goat", "cat", "dog", "drone" in assets/animation/rigs.json.
    void buildAnimal(std::string_view kind);
    bool animal() const { return animal_; }
    /// For drawing: bone by bone from the modelled body to where it is in the world.
    void skinning(std::array<mat4, skinBoneCount>& matrices) const;
    /// Other names for the same bones: "Root_M", "joint_HipMaster"... by body, in assets/animation/rigs.json.
    void nameBones(std::string_view rig);
    void read(const Data& data) override;

private:
    int parent(Bone bone) const;
    void placeBones();

    Measures measures_;
    std::array<vec3, skinBoneCount> joints_ = measures_.joints();
    std::array<ObjectRef, boneCount> bones_;
    float scale_ = 1;
    bool animal_ = false;
};

class Mesh;
/// Of something to wear, in the space of its mesh: the point that its object stands for while nobody wears it.
vec3 hookOf(const Mesh& mesh);
