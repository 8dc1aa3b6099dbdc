// Where there is no room for the eye, it stands behind a wall, and that is left out of the picture.
#pragma once
#include <optional>

#include "engine/render/camera.h"
#include "player/camera/collision/eye_ways.h"

class Cutaway {
public:
    /// Where the eye is if walls are no hindrance, but floors and ceilings are. In a corner it is behind two of them.
    vec3 standBehind(vec3 head, vec3 way, float reach, const EyeWish& wish);
    struct Aside {
        float turn = 0;   ///< degrees
        float along = 0;  ///< and those by which the view has to turn, too, or boards lie over the player's head
        /// By so much that it is worth another place.
        bool isBetterThan(const std::optional<Aside>& other) const;
    };
    /// Degrees by which the eye has to go aside of the way back, so that the picture shows the room and the player: as
    /// they are kept, or few. Past the end of a wall at the player's side one would see the street; from a step aside
    /// that wall ends the picture. In a corner, between two of them, it takes a view that goes along with the eye;
    /// where that may not, a head under a board is better than none. No answer where the eye would be no farther than
    /// the least. Who looks in already is less strict.
    std::optional<Aside> findTurn(vec3 head, vec3 way, float reach, float least, float kept, bool looksIn,
                                  bool goesAlong, const EyeWish& wish);
    /// Is the wall that would be left out still behind the player, so much farther on?
    bool isLasting(vec3 head, vec3 way, float reach, const ObjectRef& own) const;
    /// Degrees by which the eye goes round the player to see the room, as few as it takes. Who lies down sees it rather
    /// from within.
    float restingTurn(vec3 head, vec3 back, float reach, float most, const EyeWish& wish);
    /// What is left out: see Camera. On the way past posts and round corners it doesn't flicker: a wall that no longer
    /// has to go stays away for a moment, unless the view runs along it by now, past its end, to the sky.
    const std::array<vec4, 2>& cuts() const { return shown_; }
    void settle(vec3 player, vec3 eye, bool atOnce);
    bool isWhole() const { return cuts_ == Camera::uncut; }
    void leaveNothingOut() { cuts_ = Camera::uncut; }

private:
    std::optional<vec3> entryOf(vec3 eye, vec3 side, float height) const;
    bool endsInRoom(vec3 head, vec3 eye, float heading, float halfWidth, const EyeWish& wish) const;
    bool showsRoom(vec3 head, vec3 eye, float heading, float halfWidth, const EyeWish& wish) const;
    bool isHidden(vec3 head, vec3 eye) const;

    std::array<vec4, 2> cuts_ = Camera::uncut;   ///< what the last look at the walls would leave out
    std::array<vec4, 2> shown_ = Camera::uncut;  ///< and what is left out
    std::array<float, 2> stale_{};               ///< seconds that the two are no longer the same
    float changed_ = 0;                          ///< seconds since something else is left out
};

/// In a pool, lower than the ground round it.
bool isSunk(vec3 feet);
