// Animation clips (assets/animation/clips.json): poses at certain times, and the body between them.
#pragma once
#include <string>
#include <vector>

#include "engine/animation/skeleton.h"

/// The clips are written for a body of this height, in metres. All other bodies use them, too.
inline constexpr float authoredHeight = 1.60f;

/// The pose of a body at one moment. Feet have positions of their own, so that they stand still while the hips move.
struct Moment {
    std::array<quat, boneCount> turn;  ///< rotation of each bone relative to its parent
    vec3 shift{0};                     ///< of the hips, from their place in the pose in which the body was modelled
    std::array<vec3, 2> ankle{};       ///< left and right, relative to the root
    std::array<quat, 2> sole{};
    quat thing{1, 0, 0, 0};      ///< how the right hand turns what it holds, from the usual grip
    float grip = 0.22f;          ///< how far the fingers are closed, 0..1; those of a relaxed hand are closed a little
    float seat = 0, seated = 0;  ///< height of the chair in real metres, and how much of the body sits on it, 0..1

    quat& operator[](Bone bone) { return turn[size_t(bone)]; }
    const quat& operator[](Bone bone) const { return turn[size_t(bone)]; }
};

/// Interpolates between two rotations, the shorter way round. For small and medium angles this is as good as the exact
/// formula, and much cheaper.
quat between(const quat& a, const quat& b, float t);
Moment blend(const Moment& a, const Moment& b, float t);
/// Blends from one movement to another. Feet that have to go somewhere else step there, one after the other.
Moment stepOver(const Moment& from, const Moment& to, float t);
/// The turn that the spine of one pose has on the hips of another: the back keeps its direction.
quat spineOn(const Moment& below, const Moment& above);
/// Puts the upper body of one pose onto the legs of another: a wave while walking. The chest keeps its direction.
Moment layered(const Moment& below, const Moment& above, float weight);
/// Moves and turns a whole pose about the root.
void carry(Moment& m, vec3 by, const quat& turn);
/// Tilts the body over its feet, which stay where they are.
void lean(Moment& m, const quat& turn);
/// Exchanges left and right.
Moment mirrored(const Moment& m);

class Clip {
public:
    std::string name;
    float length = 1;
    float stride = 0;  ///< metres covered by each cycle of the clip; 0: the clip runs by time
    bool loop = false;
    bool upper = false;  ///< written for the upper body only
    bool holds = false;  ///< the clip stays in its last pose
    bool travels = false;

    /// The pose at a time. With `travelling`, the clip's own movement isn't part of it: the caller moves the person by
    /// `way`.
    Moment at(float time, bool travelling = false) const;
    /// How the person has moved since the clip began: x and z in metres, y in degrees of turn.
    vec3 way(float time) const;

    /// Null if there is no such clip. Animals have clips of their own.
    static const Clip* find(std::string_view name, bool animal = false);
    static std::vector<const Clip*> all(bool animals = false);
    /// The pose of standing at ease. Keys only say how they differ from it.
    static const Moment& stand();

private:
    friend struct ClipReader;
    enum class Ease : uint8_t { soft, even, hit, settle, flow };
    struct Key : Moment {
        float at = 0;
        vec3 way{0};
        Ease ease = Ease::soft;
    };
    struct Span {
        const Key *from, *to;
        size_t index;
        float even, eased;  ///< 0..1 between the two keys: in time, and after easing
    };
    Span span(float time) const;
    std::vector<Key> keys_;
};

/// One leg of a posed body, in the body's own space.
struct Leg {
    vec3 hip, knee, ankle;
    quat sole;
};
using Joints = std::array<vec3, skinBoneCount>;
Leg legOf(const Joints& rest, const Moment& m, vec3 shift, int side);
/// Bends hip and knee so that the ankle comes to a position. The knee keeps its direction.
void placeFoot(const Joints& rest, Moment& m, vec3 shift, int side, vec3 ankle, const quat& sole);
