// Between walls: where the camera finds room, and how it gets there without a jump.
#pragma once
#include "engine/base/maths.h"

class CameraRoom {
public:
    /// What the camera would do in the open.
    struct Wish {
        vec3 feet, look;  ///< of the player: where it stands, and what is looked at
        vec3 orbit;       ///< where the eye would like to be
        quat view;
        float turning;         ///< of the view: degrees a second
        float size = 1;        ///< of the player: 1 is usual
        bool carried = false;  ///< by a floor that moves, with the walls on it
        bool aims = false;     ///< along the view, which has to stay as it is
    };
    /// Where it is instead: on the player's side of every wall, past a shoulder where there is little room.
    vec3 eyeFor(const Wish& wish);
    /// 0 with enough room, 1 right behind the player.
    float closeness() const { return close_; }
    /// 0..1: how far it had to rise over the player's head, and looks down.
    float above() const { return above_; }
    /// How much of the player may be seen, 0..1: from very near it would fill the picture.
    float solid() const { return solid_; }
    /// The player was taken elsewhere.
    void forget() { *this = {}; }

private:
    float foresee(vec3 head, vec3 back, float turning);
    vec3 hurry(vec3 eye, float leap);

    float room_ = 1;   ///< share of the way back that is used
    float aside_ = 0;  ///< 1 when it looks past the player's right shoulder, -1 past the left one
    bool left_ = false;
    float foreseen_[4] = {1, 1, 1, 1};
    vec3 pace_{0};  ///< of the player: metres a second
    vec3 feet_{0};
    long used_ = -1;  ///< the last frame that asked
    bool hurries_ = false;
    vec3 eye_{0}, head_{0}, corner_{0};  ///< of the last frame; and where the player was last seen from the eye
    float close_ = 0, above_ = 0, solid_ = 1;
    float rise_ = 0;  ///< 1 when it would like to be above
};
