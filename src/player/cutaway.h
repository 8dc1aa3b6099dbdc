// Where there is no room for the eye, it stands behind a wall, and that is left out of the picture.
#pragma once
#include "engine/render/camera.h"
#include "player/eye_ways.h"

class Cutaway {
public:
    /// Where the eye is if walls are no hindrance, but floors and ceilings are. In a corner it is behind two of them.
    vec3 standBehind(vec3 head, vec3 way, float reach, const EyeWish& wish);
    /// Does it show the room from there, or from a step aside? Who looks in already is less strict.
    bool findSide(vec3 head, vec3 eye, float heading, bool looksIn, const EyeWish& wish);
    float aside() const { return aside_; }  ///< metres to the right, for somebody of usual size
    /// Is the wall that would be left out still behind the player, so much farther on?
    bool isLasting(vec3 head, vec3 way, float reach, const ObjectRef& own) const;
    /// Who lies down sees the room, and rather from within: degrees by which the eye goes round for that, as few as it
    /// takes.
    float restingTurn(vec3 head, vec3 back, float reach, const EyeWish& wish);
    /// What is left out: see Camera. On the way past posts and round corners it doesn't flicker: a wall that no longer
    /// has to go stays away for a moment.
    const std::array<vec4, 2>& cuts() const { return shown_; }
    void settle(vec3 player, bool atOnce);
    bool isWhole() const { return cuts_ == Camera::uncut; }
    void leaveNothingOut() { cuts_ = Camera::uncut; }
    /// Furniture round the player that would be cut through by that; first what the player sits or lies on.
    std::array<vec4, 8> piecesRound(vec3 feet, bool rests) const;

private:
    bool endsInRoom(vec3 head, vec3 eye, float heading, float share, const EyeWish& wish) const;
    bool showsRoom(vec3 head, vec3 eye, float heading, float share, const EyeWish& wish) const;
    bool isHidden(vec3 head, vec3 eye) const;

    std::array<vec4, 2> cuts_ = Camera::uncut;   ///< what the last look at the walls would leave out
    std::array<vec4, 2> shown_ = Camera::uncut;  ///< and what is left out
    std::array<float, 2> stale_{};               ///< seconds that the two are no longer the same
    float changed_ = 0;                          ///< seconds since something else is left out
    float aside_ = 0;
};

/// In a pool, lower than the ground round it.
bool isSunk(vec3 feet);
