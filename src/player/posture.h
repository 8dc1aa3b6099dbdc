// How the body is held, and the input that moves it.
#pragma once
#include "engine/base/maths.h"

struct Posture {
    bool isSitdown = false, isCrouch = false, isSleep = false, isBath = false;  ///< see character/poses.h
    bool isPoseDanceAnime = false;                                              ///< any other pose, or a dance
    bool isJump = false, isJump2 = false;                                       ///< flies; leaps
    int sitType = 0;  ///< of the player's ways to sit on the ground; 0 for none

    // The player
    float ax = 0, ay = 0;          ///< the left stick, -1..1
    vec3 input{0};                 ///< where the left stick points, on the ground
    bool stickWaits = false;       ///< it doesn't count until it has rested: who sat down on the move stays there
    float ax2 = 0;                 ///< the right stick, to the side
    float cameraRotateSpeed = 90;  ///< degrees a second by which a stick turns
    vec3 going{0};                 ///< metres a second by which the own feet carry it
    bool isGround = false;
    float upspeed = 0;       ///< metres a second
    float heldR = 0;         ///< seconds for which (R) has been held
    bool hasLifted = false;  ///< (R) has lifted the player off: no press any more
};
