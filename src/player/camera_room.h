// Between walls: where the camera finds room, and how it gets there without a jump.
#pragma once
#include <array>
#include <vector>

#include "engine/render/camera.h"

class CameraRoom {
public:
    /// What the camera would do in the open.
    struct Wish {
        vec3 feet, look;        ///< of the player: where it stands, and what is looked at
        vec3 orbit;             ///< where the eye would like to be
        float halfWidth = 33;   ///< of the picture, degrees
        float tilt = 0;         ///< of the view: degrees that it looks down
        float size = 1;         ///< of the player: 1 is usual
        float tub = 0;          ///< metres round the player that stay in the picture with it
        bool aims = false;      ///< along the view, which has to stay as it is
        bool isTurned = false;  ///< by hand, in this frame
        bool isAboard = false;  ///< bus or tram: the street belongs to what one sees
        ObjectRef own;          ///< vehicle: no wall for whoever drives it
        /// Who lies in a bed or a tub has time, and sees the room rather from within, however far the eye goes round.
        bool rests() const { return tub > 0; }
        /// No wall is left out for it.
        bool staysInside() const { return aims || own; }
    };
    /// Where it is instead: in front of whatever is between it and the player, or, where that leaves no room, behind a
    /// wall that is left out of the picture.
    vec3 eyeFor(const Wish& wish);
    /// 0 with enough room, 1 right behind the player.
    float closeness() const { return close_; }
    /// 0..1: how far it had to rise over the player's head, and looks down.
    float above() const { return above_; }
    /// Degrees by which it goes round the player in this frame, and the view with it: once, as the player lies down.
    float turn() const { return turn_; }
    /// How much of the player may be seen, 0..1: from very near it would fill the picture.
    float solid() const { return solid_; }
    /// What is left out of the picture, because it stands behind a wall: see Camera.
    const std::array<vec4, 2>& cuts() const { return cuts_; }
    /// Furniture round the player that would be cut through by that; first what the player sits or lies on.
    std::array<vec4, 8> cutPieces(vec3 feet, bool rests) const;
    /// The player was taken elsewhere.
    void forget() { *this = {}; }

private:
    void feel(vec3 head, vec3 back, const ObjectRef& own, bool all);
    float freeWay(float heading) const;
    void swing(float heading, float length, const Wish& wish, bool fresh);
    vec3 standBehind(vec3 head, vec3 way, float reach, const Wish& wish);
    bool endsInRoom(vec3 head, vec3 eye, float heading, float share, const Wish& wish) const;
    bool seesRoom(vec3 head, vec3 eye, float heading, float share, const Wish& wish) const;
    bool isHidden(vec3 head, vec3 eye) const;
    bool findSide(vec3 head, vec3 eye, float heading, const Wish& wish);
    float restingTurn(vec3 head, vec3 back, float reach, const Wish& wish);
    void goRound(vec3 head, vec3 back, float reach, const Wish& wish);
    bool lookAgain(vec3 head, vec3 back, bool fresh);
    bool isWallLasting(vec3 head, vec3 way, const Wish& wish) const;
    void lookIn(bool wants, bool stays, bool fresh);
    void fade(const Wish& wish, bool fresh);  ///< the player, from very near
    vec3 hurry(vec3 goal, float step, const ObjectRef& own) const;

    // It knows how far it could go back all around, so that it makes way for a post before the post is there.
    static constexpr int ways = 60;
    static constexpr int aside = 14;      ///< of them on either side of the view matter
    std::array<float, ways> free_{};      ///< metres from the head, by heading
    int unfelt_ = 0;                      ///< of those that matter: looked at before the last change
    int next_ = 0;                        ///< of those around the view: the one that is looked at next
    float swung_ = 0;                     ///< degrees that the eye stands aside, while the view stays as it is
    float away_ = 0;                      ///< metres that are used
    vec3 eye_{0}, feet_{0};               ///< in the last frame
    vec3 felt_{0};                        ///< the head, when it last looked around
    float feltTo_ = 0;                    ///< and the heading
    vec3 seenFrom_{0}, seenTo_{0};        ///< head and way back, when it last looked again
    long stirred_ = 0;                    ///< see `hasStirred`
    float goes_ = 0;                      ///< degrees that it still goes round the player
    float rested_ = 0;                    ///< seconds that the player has lain there
    bool wanted_ = false, sees_ = false;  ///< a look from behind a wall; and does it show the room?
    bool looksIn_ = false;                ///< from behind a wall
    float waited_ = 0;                    ///< seconds since that should be otherwise
    float aside_ = 0, stepped_ = 0;       ///< metres to the right that it is to go there, and has gone
    float behind_ = 0;                    ///< 0..1: how far it has come there
    long used_ = -1;                      ///< the last frame that asked
    float turn_ = 0, close_ = 0, above_ = 0, risen_ = 0, solid_ = 1;
    std::array<vec4, 2> cuts_ = Camera::uncut;
};

/// In a pool, lower than the ground round it.
bool isSunk(vec3 feet);
/// As far as the eye can go on a straight way; the object named is no wall.
vec3 glideEye(vec3 from, vec3 by, const ObjectRef& own = nullptr);
