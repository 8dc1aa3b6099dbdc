// A way and how far along it one is: for whatever walks or swims by itself.
#pragma once
#include "engine/nav/navigation.h"

class Object;

class Trail {
public:
    /// Where people walk; false when no way leads there.
    bool seek(vec3 from, vec3 to);
    void straight(vec3 to);  ///< as the fish swims
    void stop() { way_.corners.clear(), next_ = 0; }
    bool ended() const { return next_ >= way_.corners.size(); }
    vec3 goal() const { return ended() ? vec3(0) : way_.corners.back(); }

    /// One frame at so many metres a second, never past the goal. It turns first and goes then; whoever swims looks up
    /// and down, too.
    void follow(Object& who, float pace, bool swims = false);

private:
    nav::Path way_;
    size_t next_ = 0;
};
