// How the body is held, and the input that moves it.
#pragma once
#include "engine/base/maths.h"

struct Posture {
    /// The player's seated-pose variant (0 none, cycled up to 5); the balloon, the umbrella and the IK pass consult
    /// it
    int sitType = 0;
    bool isSitdown = false, isCrouch = false;  ///< Crouching, seated
    bool isSleep = false, isBath = false;      ///< Lying-down pose, bathing pose
    bool isPoseDanceAnime = false;             ///< A pose or dance animation with root motion plays; moving ends it
    /// Jumping, second jump stage, standing on ground (the player)
    bool isJump = false, isJump2 = false, isGround = false;
    float upspeed = 0;     ///< The player's vertical speed
    vec3 going{0};         ///< Metres a second by which the player's own feet carry it
    float ax = 0, ay = 0;  ///< Movement input of the player, -1..1
    float ax2 = 0;         ///< The right stick, sideways
    vec3 input{0};         ///< Input vector of the player's movement code
    /// Turning rate in degrees per second with which the player's movement code turns the player or the ridden
    /// vehicle from stick input
    float cameraRotateSpeed = 90;
    float heldR = 0;  ///< seconds for which (R) has been held
};
