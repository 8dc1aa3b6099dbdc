// Where the third-person camera finds room between walls, and how it gets there without a jump:
// - It comes nearer to the player before a post is in the way, as it knows how far back it could be all around
//   (FreeWays).
// - Rather than come very near, it goes aside, to the open side of a wall. The view keeps its direction as long as the
//   player is near the picture's middle, and turns along for the rest.
// - Rather than go into the player's hair, it stands behind the wall, which is cut out of the picture (Cutaway),
//   but only if the picture shows nothing but the room. In a corner the view turns until it looks out of that.
// The camera keeps each decision for a moment, and glides from one to the next.
#pragma once
#include "player/camera/collision/cutaway.h"

class CameraRoom {
public:
    /// The camera's place in this frame: before the walls, or behind one that is cut out of the picture.
    vec3 eyeFor(const EyeWish& wish);
    /// 0 with enough room, 1 right behind the player's head.
    float closeness() const { return close_; }
    float field() const;                     ///< field of view in degrees: wider from nearby
    bool stands() const { return stands_; }  ///< true if the player does
    /// Degrees that the camera and its view go round the player in this frame, see `goRound`.
    float turn() const { return turn_; }
    /// Degrees that the view turns for as long as the camera stands aside, at a wall or a post.
    float peeks() const { return peeks_; }
    /// 0..1: how much of the player is drawn. From very near the player would fill the picture.
    float solid() const { return solid_; }
    const Cutaway& cutaway() const { return cutaway_; }
    /// Starts anew after the player was moved elsewhere.
    void forget() { *this = {}; }

private:
    struct Frame {
        vec3 head{0};        ///< where the way back begins: at the player's head or over it
        vec3 back{0};        ///< from there to the camera's place without walls
        vec3 way{0};         ///< the direction of `back`
        float length = 0;    ///< metres of `back`
        float reach = 0;     ///< metres of it that are enough
        float step = 0;      ///< metres that the player has walked
        bool fresh = false;  ///< the camera takes its place at once
        bool walks() const { return step >= 0.01f; }
    };
    void keepAway(float free, const Frame& now, const EyeWish& wish);
    bool findOutside(const Frame& now, float room, const EyeWish& wish);
    vec3 standOutside(const Frame& now, const EyeWish& wish);
    void widen(float near, bool fresh);
    /// Metres a second at which the player walks towards a camera that has no room to go back.
    float meet(const Frame& now, const EyeWish& wish) const;
    float passOver(vec3 head, bool fresh, const EyeWish& wish);
    float findAside(const Frame& now, const EyeWish& wish) const;
    void keepInMiddle(const Frame& now, const EyeWish& wish);
    void swing(const Frame& now, const EyeWish& wish);
    bool goesAlong(const EyeWish& wish) const;
    void goRound(vec3 head, vec3 back, float reach, const EyeWish& wish);
    void lookIn(bool wants, bool stays, bool fresh);
    void fade(const EyeWish& wish, bool fresh);

    FreeWays ways_;
    Cutaway cutaway_;
    vec2 edges_{0};                   ///< degrees that the player may be left and right of the picture's middle
    float swung_ = 0;                 ///< degrees that the camera has gone round the player, with the view as it is
    float peeks_ = 0;                 ///< degrees that the view turns along, as the player would be too far aside
    float along_ = 0;                 ///< degrees that the view turns along with a camera behind a wall ...
    float joins_ = 0;                 ///< ... and how far these replace the others: 0..1
    float away_ = 0;                  ///< metres from the player's head to the camera
    float comes_ = 0;                 ///< see `meet`
    float lifts_ = 0, lifted_ = 0;    ///< metres of `passOver`: wanted, and reached
    vec3 liftedAt_{0}, liftedTo_{0};  ///< head and orbit when `lifts_` was found
    bool isNews_ = false;             ///< something has moved in this frame, see `FreeWays::look`
    vec3 eye_{0}, feet_{0};           ///< camera and player in the last frame
    float heading_ = 0;               ///< yaw of the way back in the last frame
    bool stands_ = false;             ///< the player stood in the last frame
    bool came_ = false;               ///< the player has walked here, and no hand has turned the view since
    float goes_ = 0;                  ///< degrees that the camera still has to go round the player
    float rested_ = 0;                ///< seconds that the player has lain there
    float missed_ = 0;                ///< seconds that the player hasn't been in the picture
    bool wanted_ = false;             ///< there is too little room before the wall ...
    bool sees_ = false;               ///< ... and from behind it the picture shows only the room
    bool looksIn_ = false;            ///< the camera stands behind a wall, or goes there
    bool turned_ = false;             ///< a hand turned the view in the last frame
    float waited_ = 0;                ///< seconds since `looksIn_` should change
    struct Outside : Cutaway::Aside {
        float share = 1;  ///< share of the usual distance
    } outside_;           ///< the place behind the wall
    float share_ = 1;     ///< the share that the camera has reached
    vec3 stood_{0};       ///< the last answer of `standOutside`, from the head ...
    vec4 stoodBy_{-1};    ///< ... and the values that it depends on
    float behind_ = 0;    ///< 0..1: how far the camera has come from the room to that place
    long used_ = -1;      ///< the last frame that called `eyeFor`
    float turn_ = 0, close_ = 0, solid_ = 1;
};
