// How a body comes round after its person, who may face another way from one frame to the next: at the pace of a body,
// and on feet that step.
#pragma once
#include "engine/animation/clips.h"

class Footwork {
public:
    /// The person was turned by so many degrees. `stands`: on two feet that stay where they are, if nothing moves them.
    /// `haste`: how much faster than others it lives.
    void advance(float seconds, float turned, bool stands, float haste = 1);
    /// There at once: the person is somewhere else, or lies.
    void stop() { *this = {}; }
    /// Turns a body, and leaves its feet where they stand.
    void place(Moment& moment, bool animal) const;

    /// 0 left, 1 right: the foot that was set down in the last frame; -1 none.
    int landed() const { return landed_; }
    bool busy() const { return behind_ != 0 || feet_[0].isAside() || feet_[1].isAside(); }

private:
    /// Degrees against the body.
    struct Foot {
        float aside = 0, from = 0, to = 0;
        float left = 0;  ///< seconds until it stands again
        bool isAside() const { return aside != 0 || left > 0; }
    };
    void step(float seconds, float bodyTurned);

    float behind_ = 0;  ///< degrees by which the body has yet to follow
    float quiet_ = 0;   ///< seconds since the body last turned
    Foot feet_[2];
    int landed_ = -1;
};
