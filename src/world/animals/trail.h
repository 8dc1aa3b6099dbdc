// The path of an animal, and how far it has come along it.
#pragma once
#include "engine/nav/navigation.h"

class Object;

class Trail {
public:
    /// Finds a path where people can walk. False if there is none.
    bool seek(vec3 from, vec3 to);
    void straight(vec3 to);  ///< goes in a straight line, for animals that swim
    void stop() { way_.corners.clear(), next_ = 0; }
    bool ended() const { return next_ >= way_.corners.size(); }
    vec3 goal() const { return ended() ? vec3(0) : way_.corners.back(); }

    /// Moves along the path for one frame, at `pace` metres a second, and never past the goal. The animal turns before
    /// it moves; a swimming one pitches, too.
    void follow(Object& who, float pace, bool swims = false);

private:
    nav::Path way_;
    size_t next_ = 0;
};
