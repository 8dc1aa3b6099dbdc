// A person's posture, and the input that moves the player.
#pragma once
#include "engine/base/maths.h"

struct Posture {
    bool isSitdown = false, isCrouch = false, isSleep = false, isBath = false;  ///< see character/poses.h
    bool isPoseDanceAnime = false;                                              ///< in another pose, or dancing
    bool isJump = false, isJump2 = false;                                       ///< flying, and jumping
    int sitType = 0;  ///< the player's way of sitting on the ground; 0: none

    // Only for the player:
    float ax = 0, ay = 0;  ///< the left stick, -1..1
    vec3 input{0};         ///< horizontal direction of the left stick in the world
    /// Ignores the stick until it was released, so that a player who sits down on the run stays seated.
    bool stickWaits = false;
    float ax2 = 0;                 ///< the right stick, sideways
    float cameraRotateSpeed = 90;  ///< degrees a second by which a stick turns the camera
    vec3 going{0};                 ///< velocity on foot in metres a second
    bool isGround = false;
    float upspeed = 0;       ///< upward speed in metres a second
    float heldR = 0;         ///< seconds for which (R) has been held
    bool hasLifted = false;  ///< holding (R) has started a flight, so it doesn't count as a press
};
