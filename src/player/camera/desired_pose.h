// Where the player's camera would be without walls.
#pragma once
#include "engine/base/maths.h"

struct Shot;
class Character;

constexpr float standing = 1.65f;    ///< metres up to the eyes of people who stand
constexpr float phoneHeight = 1.5f;  ///< metres at which people of the usual size hold a phone

/// True for people on their back, on the floor or in bed.
bool isFlat(const Character& who);
bool looksThroughScope(const Character& player);

class DesiredPose {
public:
    quat view{1, 0, 0, 0};    ///< as the sticks turn it
    quat facing{1, 0, 0, 0};  ///< as the camera looks: with the turn of the device
    vec3 orbit{0};            ///< the place behind the player
    vec3 eyes{0};             ///< the player's own
    float rises = 0;          ///< metres over the player's feet, to look over the hips of people who stand there
    float overGiants = 0;     ///< metres that a phone is held higher, to show the faces of larger people

    void update(const Shot& now);
    /// Where a phone or scope is that the player holds at this place: before the eyes, but not through a wall.
    vec3 held(vec3 place) const;

private:
    void riseOverHips(const Shot& now);
    void hold(const Shot& now);
    void comeAlong(const Shot& now);

    bool holdsPhone_ = false, takesSelfie_ = false, looksFar_ = false;  ///< in the last frame
    float armsWay_ = 0;  ///< yaw of the body that takes a selfie, in the last frame
    float armLags_ = 0;  ///< degrees that the arm is behind the body
};
