// From the drawn world to the finished picture: softer edges, outlines round people, rain and snow before the lens.
#pragma once
#include "engine/render/target.h"

struct Finish {
    bool smoothing = true, outline = true;
};
namespace finishing {
void start();
/// Finds where things meet in the depths of `world`; `draw` darkens under desks, along walls and between leaves.
/// `nearest` is the camera's.
void findCorners(const Target& world, float nearest);
/// Writes `world` into `window`, whatever its size, which is the current target from then on.
void draw(const Target& world, const Target& window, const Finish& how);
/// Rain and snow that fall through what a camera sees; blends into the current target.
void weather(float rain, float snow);
}  // namespace finishing
