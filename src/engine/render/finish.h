// From the drawn world to the finished picture: softer edges, outlines round people, rain and snow before the lens.
#pragma once
#include "engine/render/target.h"

struct Finish {
    bool smoothing = true, outline = true;
};
namespace finishing {
void start();
/// Finds corners in the depth buffer of `world`. `draw` then darkens them: under desks, along walls and between leaves.
/// `nearest` is the camera's near plane.
void findCorners(const Target& world, float nearest);
/// Draws `world` into `window`, enlarged if need be. `window` is the current target from then on.
void draw(const Target& world, const Target& window, const Finish& how);
/// Draws rain and snow in front of what a camera sees, blended into the current target.
void weather(float rain, float snow);
}  // namespace finishing
