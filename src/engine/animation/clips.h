// Movements as data (assets/animation/clips.json): keys in time, and the body between them.
#pragma once
#include <string>
#include <vector>

#include "engine/animation/skeleton.h"

/// The movements are written for a body of this height; all others share them.
inline constexpr float authoredHeight = 1.60f;

/// A body at one moment. Feet have places of their own, so that they stand still while the hips move.
struct Moment {
    std::array<quat, boneCount> turn;  ///< of each bone against its parent
    vec3 shift{0};                     ///< of the hips from where they are while standing as modelled
    std::array<vec3, 2> ankle{};       ///< left and right, above the root
    std::array<quat, 2> sole{};
    float grip = 0.22f;          ///< how far the fingers are closed, 0..1; at ease a little
    float seat = 0, seated = 0;  ///< height of the chair in real metres, and how much of the body sits on it, 0..1

    quat& operator[](Bone bone) { return turn[size_t(bone)]; }
    const quat& operator[](Bone bone) const { return turn[size_t(bone)]; }
};

/// Between two turns the shorter way, for small and middling angles as good as the exact one and much cheaper.
quat between(const quat& a, const quat& b, float t);
Moment blend(const Moment& a, const Moment& b, float t);
/// From one movement to another: feet that have to go somewhere else step there, one after the other.
Moment stepOver(const Moment& from, const Moment& to, float t);
/// The upper body of one moment on the legs of another: a wave while walking. The chest keeps its bearing.
Moment layered(const Moment& below, const Moment& above, float weight);
/// Takes a moment somewhere else, as seen from the root.
void carry(Moment& m, vec3 by, const quat& turn);
/// The body tilts over its feet, which stay where they are.
void lean(Moment& m, const quat& turn);
/// Left and right changed.
Moment mirrored(const Moment& m);

class Clip {
public:
    std::string name;
    float length = 1;
    float stride = 0;  ///< metres that one cycle covers; 0: it runs by the clock
    bool loop = false;
    bool upper = false;  ///< made for the upper body only
    bool holds = false;  ///< stays in its last pose
    bool travels = false;

    /// With `travelling` the person's own way isn't part of the pose: whoever moves the person adds `way`.
    Moment at(float time, bool travelling = false) const;
    /// The person's way since the clip began: x, z, and degrees of turn in y.
    vec3 way(float time) const;

    /// Null when there is no such movement. Animals have clips of their own.
    static const Clip* find(std::string_view name, bool animal = false);
    static std::vector<const Clip*> all(bool animals = false);
    /// Standing at ease: what every key differs from.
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
        float even, eased;  ///< how far between the two keys, by the clock and as the clip wants it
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
/// Bends hip and knee so that the ankle comes to a place; the knee keeps its direction.
void placeFoot(const Joints& rest, Moment& m, vec3 shift, int side, vec3 ankle, const quat& sole);
