// The point that the player's camera follows, and how far behind it the camera stays.
#pragma once
#include "engine/scene/object.h"
#include "player/camera/look_input.h"

class Character;
class FightView;

constexpr float usualDistance = 3.6f;  ///< metres behind the player: shows the whole figure and what lies ahead

/// From the head down to the point that the camera looks at, in metres.
float belowEyes(const Character& player);
/// The person who carries the player, or else the player. A head over somebody's shoulder may go through walls.
const Character& bearerOrSelf(const Character& player);
/// How fast the game moves the player: the game speed of the settings on autopilot or in somebody's arms, else 1.
float hasteOf(const Character& player);
bool ridesWheel(const Character& player);

class FollowTarget {
public:
    vec3 feet{0};        ///< the player's feet, followed softly
    vec3 Offset{0};      ///< from the feet up to the point that the camera looks at; calm while the head bobs
    float distance = 3;  ///< from that point back to the camera, in metres
    vec3 carried{0};     ///< how far a bus or the like has taken the player in this frame
    vec3 point() const { return feet + Offset; }

    /// What the player's activity asks of the camera.
    struct Wish {
        float speed;  ///< at which the sticks turn the view, in degrees a second
        float distance;
        vec3 offset;
    };
    Wish wish(const Character& player, const FightView& fight, vec3 right);
    /// Comes along with a bus, tram, ropeway, wheel or animal.
    void rideAlong(const Character& player, LookInput& look);
    /// Follows the player's steps.
    void follow(const Character& player, const Wish& wish, LookInput& look);
    /// How often the player was moved elsewhere: what a view remembers of the surroundings is out of date then.
    int moves() const { return moves_; }
    /// The next frame takes its place at once.
    void forget() { isNew_ = true; }

private:
    float roomAbove(vec3 place, float reach);

    bool isNew_ = true;
    int moves_ = 0;
    vec3 before_{0};          ///< the player's feet in the last frame
    bool inHull_ = false;     ///< in a car, a boat or a helicopter
    ObjectRef carrier_;       ///< the bus or animal that carries the player ...
    float carrierFaces_ = 0;  ///< ... its yaw in the last frame ...
    bool satAboard_ = false;  ///< ... whether the player sat there then ...
    vec3 placeAboard_{0};     ///< ... and the player's place on it
    vec3 measuredAt_{0};      ///< the point whose ceiling was looked for
    float ceiling_ = 0;       ///< metres from there up to that
};
