// Turns a body after its person, who may face another way from one frame to the next. The body turns at a natural
// speed, and its feet take steps.
#pragma once
#include "engine/animation/clips.h"
#include "engine/scene/object.h"

class Footwork {
public:
    /// The person turned by `turned` degrees, and the body moved by `moved`, as seen from the person (x, z). `stands`:
    /// both feet stay on the ground until they step. `haste`: how many times faster than usual the person moves.
    void advance(float seconds, float turned, vec2 moved, bool stands, float haste = 1);
    /// Puts the feet in place at once, after a teleport or when the person lies.
    void stop() { *this = {}; }
    /// Turns a pose, but leaves its feet where they stand. `size` compares the body with the one for which the clips
    /// are written.
    void place(Moment& moment, bool animal, float size) const;

    /// The foot that was set down in the last frame: 0 left, 1 right, -1 none.
    int landed() const { return landed_; }
    float behind() const { return behind_; }  ///< degrees that the body still has to turn
    bool busy() const { return behind_ != 0 || feet_[0].isAside() || feet_[1].isAside(); }

private:
    /// How far a foot is from its place below the body.
    struct Place {
        float turn = 0;  ///< degrees
        vec2 by{0};      ///< metres, x and z
        void follow(float turned, vec2 moved);
    };
    struct Foot {
        Place now, from, to;
        float left = 0;  ///< seconds until a foot that steps stands again
        bool isAside() const { return now.turn != 0 || now.by != vec2(0) || left > 0; }
    };
    void step(float seconds, float bodyTurned, vec2 moved);

    float behind_ = 0;
    float quiet_ = 0;  ///< seconds since the body last turned
    Foot feet_[2];
    int landed_ = -1;
};

/// Keeps a foot that bears weight where it was set down, while the body above it moves on or turns. Only for bodies in
/// view; a body that comes into view begins anew.
class Foothold {
public:
    /// `body` is the object that has this pose. `scale` compares its skeleton with the one for which the clips are
    /// written. `walks`: it walks, or stands at ease. `rests`: both feet have arrived.
    void keep(Moment& moment, const Object& body, float scale, float seconds, bool walks, bool rests);

private:
    struct Foot {
        vec3 at{0};         ///< where the foot touches the ground
        float heading = 0;  ///< degrees
        vec3 by{0};         ///< metres from where the clip has it to where it stands
        float turn = 0;     ///< the same in degrees
        float left = 0;     ///< seconds left of a step that sets the foot right
        bool holds = false;
    };
    Foot feet_[2];
};

/// Turns the legs to the right by these degrees, while the chest goes on facing ahead.
void goAside(Moment& m, float degrees);
