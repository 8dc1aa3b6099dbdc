// People and things that block the player's view: they thin out or aren't drawn.
#pragma once
#include <vector>

#include "engine/scene/object.h"

class Character;
struct Shot;

/// Works on the last frame's picture, before the camera moves on.
class Fader {
public:
    /// Once a frame.
    void fade(const Shot& now);

private:
    void fadePeople(const Shot& now, std::vector<ObjectRef>& hidden);
    void findThings(vec3 eye, vec3 face);
    void hide(std::vector<ObjectRef> things);

    struct Blocker {
        Ref<Character> who;
        bool isThin = false;
        float waited = 0;  ///< seconds since that should be otherwise
    };
    std::vector<Blocker> blockers_;     ///< people who block the view, or did so until now
    std::vector<ObjectRef> undrawn_;    ///< what people hold who are too far away to be drawn
    std::vector<ObjectRef> things_;     ///< things at the camera, and open doors before the player's face
    std::vector<ObjectRef> hidden_;     ///< everything that isn't drawn now
    vec3 lookedFrom_{0}, lookedTo_{0};  ///< camera and face when `things_` was looked for
};
