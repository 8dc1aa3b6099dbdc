// Where there is no room for the camera, it stands behind a wall, and that wall is cut out of the picture.
#pragma once
#include <optional>

#include "engine/render/camera.h"
#include "player/camera/collision/eye_ways.h"

class Cutaway {
public:
    /// Where the camera gets to if it may pass walls, but not floors and ceilings. In a corner it passes two walls.
    vec3 standBehind(vec3 head, vec3 way, float reach, const EyeWish& wish);
    struct Aside {
        float turn = 0;   ///< degrees that the camera goes round the player
        float along = 0;  ///< degrees that the view has to turn too, or the status board would cover the player's head
        /// True if the view turns enough less to be worth another place.
        bool isBetterThan(const std::optional<Aside>& other) const;
    };
    /// How far the camera has to go round the player, so that the picture shows only the room and the player: by `kept`
    /// degrees if that still does, else by as few as possible. A step aside hides the street past the end of a wall.
    /// In a corner, between two walls, the view has to turn with the camera (`goesAlong`). No answer if the camera
    /// would be no farther away than `least`. A camera that stands behind the wall already (`looksIn`) is less strict.
    std::optional<Aside> findTurn(vec3 head, vec3 way, float reach, float least, float kept, bool looksIn,
                                  bool goesAlong, const EyeWish& wish);
    /// True if the same wall is still behind the player at a place farther on.
    bool isLasting(vec3 head, vec3 way, float reach, const ObjectRef& own) const;
    /// The fewest degrees that the camera has to go round the player to show the room. For a player who lies down it
    /// rather stays inside the room.
    float restingTurn(vec3 head, vec3 back, float reach, float most, const EyeWish& wish);
    /// What is cut out of the picture: see Camera. A wall that no longer has to be cut stays away for a moment, so that
    /// nothing flickers past posts and corners. It comes back at once if the view runs along it, past its end.
    const std::array<vec4, 2>& cuts() const { return shown_; }
    void settle(vec3 player, vec3 eye, bool atOnce);
    bool isWhole() const { return cuts_ == Camera::uncut; }
    void leaveNothingOut() { cuts_ = Camera::uncut; }

private:
    std::optional<vec3> entryOf(vec3 eye, vec3 side, float height) const;
    bool endsInRoom(vec3 head, vec3 eye, float heading, float halfWidth, const EyeWish& wish) const;
    bool showsRoom(vec3 head, vec3 eye, float heading, float halfWidth, const EyeWish& wish) const;
    bool isHidden(vec3 head, vec3 eye) const;

    std::array<vec4, 2> cuts_ = Camera::uncut;   ///< what the last call of `standBehind` cuts
    std::array<vec4, 2> shown_ = Camera::uncut;  ///< what the picture leaves out
    std::array<float, 2> stale_{};               ///< seconds since the two differ
    float changed_ = 0;                          ///< seconds since `shown_` has changed
};

/// True if the feet are in a pool, below the ground round it.
bool isSunk(vec3 feet);
