// Between walls: where the camera finds room, and how it gets there without a jump. From behind the player's shoulders
//   - it comes nearer, and sooner than a post is there, as it knows how far back it could be all around (FreeWays);
//   - rather than near, it goes aside, to the open side of a wall. The view stays as the hand left it, as long as that
//     has the player near the picture's middle, and turns along with the eye for the rest;
//   - rather than into the hair, it stands behind the wall, which is left out of the picture (Cutaway), if one sees
//     nothing but the room from there; in a corner the view goes along, until it looks out of that;
//   - and only where nothing of that helps, it rises over the player's head and looks down.
// What it decides it keeps for a moment, and it glides from one to the other.
#pragma once
#include "player/camera/collision/cutaway.h"

class CameraRoom {
public:
    /// Where the eye is instead of where it would like to be: in front of whatever is between it and the player, or,
    /// where that leaves no room, behind a wall that is left out of the picture.
    vec3 eyeFor(const EyeWish& wish);
    /// 0 with enough room, 1 right behind the player.
    float closeness() const { return close_; }
    float field() const;                     ///< of view, degrees: wider from nearby
    bool stands() const { return stands_; }  ///< the player
    /// Degrees by which it goes round the player in this frame, and the view with it, see `goRound`.
    float turn() const { return turn_; }
    /// Degrees that the view goes along with the eye, for as long as that stands aside of a wall or looks round a post.
    float peeks() const { return peeks_; }
    /// How much of the player may be seen, 0..1: from very near it would fill the picture.
    float solid() const { return solid_; }
    const Cutaway& cutaway() const { return cutaway_; }
    /// The player was taken elsewhere.
    void forget() { *this = {}; }

private:
    struct Frame {
        vec3 head, back;              ///< of the player; and from there to where the eye would like to be
        vec3 way{0};                  ///< that direction
        float length = 0, reach = 0;  ///< metres of that way; and how many are enough
        float step = 0;               ///< metres that the player has gone
        bool fresh = false;           ///< it takes its place at once
        bool walks() const { return step >= 0.01f; }
    };
    void keepAway(float free, const Frame& now, const EyeWish& wish);
    bool findOutside(const Frame& now, float room, const EyeWish& wish);
    vec3 standOutside(const Frame& now, const EyeWish& wish);
    void widen(float near, bool fresh);
    /// Metres a second at which the player walks towards an eye that can't make way.
    float meet(const Frame& now, const EyeWish& wish) const;
    float passOver(vec3 head, bool fresh, const EyeWish& wish);
    float findAside(const Frame& now, const EyeWish& wish) const;
    void keepInMiddle(const Frame& now, const EyeWish& wish);
    void swing(const Frame& now, const EyeWish& wish);
    bool goesAlong(const EyeWish& wish) const;  ///< the view, with an eye behind a wall
    void goRound(vec3 head, vec3 back, float reach, const EyeWish& wish);
    void lookIn(bool wants, bool stays, bool fresh);
    void fade(const EyeWish& wish, bool fresh);  ///< the player, from very near

    FreeWays ways_;
    Cutaway cutaway_;
    vec2 edges_{0};                       ///< see `keepInMiddle`: degrees
    float swung_ = 0;                     ///< degrees that the eye stands aside, while the view stays as it is
    float peeks_ = 0;                     ///< of them, how many are too many for that: the view goes along
    float along_ = 0;                     ///< the degrees that it goes along with an eye behind a wall ...
    float joins_ = 0;                     ///< ... and 0..1: how far only those count
    float away_ = 0;                      ///< metres that are used
    float comes_ = 0;                     ///< see `meet`
    float lifts_ = 0, lifted_ = 0;        ///< see `passOver`: metres that it should, and does
    vec3 liftedAt_{0}, liftedTo_{0};      ///< head and orbit when that was asked
    bool isNews_ = false;                 ///< something has moved in this frame, see `FreeWays::look`
    vec3 eye_{0}, feet_{0};               ///< in the last frame
    float heading_ = 0;                   ///< of the way back, in the last frame
    bool stands_ = false;                 ///< the player, in the last frame
    bool came_ = false;                   ///< here on foot, and no hand has turned the view since
    float goes_ = 0;                      ///< degrees that it still goes round the player
    float rested_ = 0;                    ///< seconds that the player has lain there
    float missed_ = 0;                    ///< seconds that it hasn't been in the picture
    bool wanted_ = false, sees_ = false;  ///< a look from behind a wall; and does it show the room?
    bool looksIn_ = false;                ///< from behind a wall
    bool turned_ = false;                 ///< by hand, in the last frame
    float waited_ = 0;                    ///< seconds since that should be otherwise
    struct Outside : Cutaway::Aside {
        float share = 1;  ///< of the usual way back
    } outside_;           ///< the place behind the wall from where it shows the room
    float share_ = 1;     ///< and how far back it is now
    vec3 stood_{0};       ///< the last answer of `standOutside`, from the head ...
    vec4 stoodBy_{-1};    ///< ... and what it went by, besides what stands around
    float behind_ = 0;    ///< 0..1: how far it has come there
    long used_ = -1;      ///< the last frame that asked
    float turn_ = 0, close_ = 0, solid_ = 1;
};
