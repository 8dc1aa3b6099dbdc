// How a body comes round after its person, who may face another way from one frame to the next: at the pace of a body,
// and on feet that step.
#pragma once
#include "engine/animation/clips.h"
#include "engine/scene/object.h"

class Footwork {
public:
    /// The person was turned by so many degrees, and its body shifted, as seen from the person (x, z). `stands`: on two
    /// feet that stay where they are until they step.
    /// `haste`: how much faster than others it lives.
    void advance(float seconds, float turned, vec2 moved, bool stands, float haste = 1);
    /// The feet are in place at once: the person is somewhere else, or lies.
    void stop() { *this = {}; }
    /// Turns a body, and leaves its feet where they stand. `size`: of the body beside the one movements are written for
    void place(Moment& moment, bool animal, float size) const;

    /// 0 left, 1 right: the foot that was set down in the last frame; -1 none.
    int landed() const { return landed_; }
    float behind() const { return behind_; }  ///< degrees by which the body has yet to follow
    bool busy() const { return behind_ != 0 || feet_[0].isAside() || feet_[1].isAside(); }

private:
    /// Where a foot stands against where the body would have it.
    struct Place {
        float turn = 0;  ///< degrees
        vec2 by{0};      ///< metres, x and z
        void follow(float turned, vec2 moved);
    };
    struct Foot {
        Place now, from, to;
        float left = 0;  ///< seconds until it stands again
        bool isAside() const { return now.turn != 0 || now.by != vec2(0) || left > 0; }
    };
    void step(float seconds, float bodyTurned, vec2 moved);

    float behind_ = 0;
    float quiet_ = 0;  ///< seconds since the body last turned
    Foot feet_[2];
    int landed_ = -1;
};

/// A foot that carries stays where it was set down, while the body above it goes on, turns, or sets off. Only for
/// bodies that somebody looks at; whoever was out of sight begins anew.
class Foothold {
public:
    /// `body`: whose moment it is; `scale`: of its skeleton beside the one movements are written for. `walks`: on two
    /// feet that go somewhere; `rests`: on two feet that have arrived.
    void keep(Moment& moment, const Object& body, float scale, float seconds, bool walks, bool rests);

private:
    struct Foot {
        vec3 at{0};         ///< where it touches the ground
        float heading = 0;  ///< degrees
        vec3 by{0};         ///< metres between that and where the movement has it
        float turn = 0;     ///< the same in degrees
        float left = 0;     ///< seconds of a step that sets it right
        bool holds = false;
    };
    Foot feet_[2];
};

/// The legs stride so many degrees to the right of where the chest goes on facing.
void goAside(Moment& m, float degrees);
