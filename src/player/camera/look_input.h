// Yaw and pitch of the player's camera, as the right stick, the mouse and the game turn them.
#pragma once
#include <optional>
#include <utility>

#include "engine/base/maths.h"

class Character;

/// The compass from where new games begin, up the way to the school's entrance.
constexpr float towardsSchool = 270;
/// Pitch at the start, in degrees: the camera looks at what lies ahead, not at the floor.
constexpr float usualTilt = 5;

class LookInput {
public:
    float horizontalAngle = 0;        ///< yaw as a compass, in degrees
    float verticalAngle = usualTilt;  ///< pitch in degrees: above 0 the camera looks down
    float kick = 0;                   ///< recoil: degrees by which a shot has lifted the view
    vec2 stick{0};                    ///< the right stick or the mouse in this frame; above 1 it turns faster
    std::optional<float> keepsAhead;  ///< yaw that "forward" on the left stick means while the camera swings round
    float peeks = 0;                  ///< degrees that the camera looks past a corner; "forward" leaves them out

    /// Turns the view that way, also if the player is moved elsewhere in the same frame.
    void face(float compass) { horizontalAngle = compass, isFaced_ = true; }
    /// Answers once for each call of `face`.
    bool takeFaced() { return std::exchange(isFaced_, false); }
    /// True while a hand turns the view.
    bool looksRound() const { return stick != vec2(0); }

    /// True while a hand uses either stick: nobody watches any longer how something ends.
    bool usesSticks(const Character& player) const;

    /// Reads the stick and the mouse, and turns by that: once a frame, by so many degrees a second.
    void turn(const Character& player, float speed);
    /// The left stick goes on meaning the present direction until it points elsewhere.
    void keepAhead(const Character& player);

private:
    void forgetAhead(const Character& player);
    void comeRound(const Character& driver);
    void turnBehind(const Character& player);

    bool isFaced_ = false;
    float haste_ = 0;          ///< 0..1: how long the right stick has been at its rim
    float pushed_ = 0;         ///< where the left stick pointed when `keepsAhead` was set, in degrees
    float blind_ = 0;          ///< seconds that a vehicle has driven towards the camera
    bool comesRound_ = false;  ///< the camera swings to the back of the vehicle
};
