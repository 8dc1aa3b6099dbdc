// A body as it is drawn: its bones, its face, and how visible it is.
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

/// Belongs on a body, beside its Animator. All meshes of the body share the order of its bones.
///     "Figure": {"female": false, "height": 1.7, "build": 0.3, "adult": true, "rig": "officer"}
///     "Figure": {"animal": "goat"}
class Figure final : public Component {
public:
    BodyShape shape;
    Face face;
    Features features;
    float solid = 1;  ///< opacity: people right in front of the camera fade out, down to 0
    float sunk = 0;   ///< 1: under water, where the body is drawn faintly
    float wades = 0;  ///< metres of water above the feet; draws rings on the water
    /// Opacity in the last picture of the main camera: 0 for a person in a skirt who is above the camera.
    float shown = 1;
    float pack = 0;  ///< thickness in metres of a bag on the back, over which loose hair lies
    /// How far the fingers of the left and of the right hand are closed, 0..1. A hand that holds something closes by
    /// itself.
    std::array<float, 2> grip{};
    /// Creates the bone objects below this object, each under its parent bone, in the pose in which the body was
    /// modelled. If it is called again, the body keeps its bones and what hangs on them.
    void build(const BodyShape& shape);
    const Measures& measures() const { return measures_; }
    /// Where each bone begins in the modelled pose, in the space of this object.
    const std::array<vec3, skinBoneCount>& joints() const { return joints_; }
    ObjectRef bone(Bone role) const { return bones_[size_t(role)]; }
    bool isBone(const Object& thing) const { return std::find(bones_.begin(), bones_.end(), &thing) != bones_.end(); }
    /// Replaces a bone by that of another body: clothes with bones of their own then follow the person who wears them.
    void setBone(Bone role, ObjectRef bone) { bones_[size_t(role)] = bone; }
    /// Offset from the parent's joint to the bone's own. For the hips, the offset from the floor.
    vec3 offset(Bone bone) const;
    /// Size of the body compared with the one for which the animation clips are written.
    float scale() const { return scale_; }
    /// Four legs, a tail, no clothes: "goat", "cat", "dog", "drone" in assets/animation/rigs.json.
    void buildAnimal(std::string_view kind);
    bool animal() const { return animal_; }
    /// For drawing: a matrix for each bone that takes it from the modelled pose to its place in the world.
    void skinning(std::array<mat4, skinBoneCount>& matrices) const;
    /// Gives the bones the names that another body has: "Root_M", "joint_HipMaster"..., see assets/animation/rigs.json.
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
/// For a mesh that can be worn: the point of the mesh that lies at its object's position while nobody wears it.
vec3 hookOf(const Mesh& mesh);
