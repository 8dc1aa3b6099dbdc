// Keeps furniture whole where the wall behind it is cut out of the picture.
#pragma once
#include "engine/render/camera.h"

class FurnitureAtWalls {
public:
    /// The furniture near the player at these walls, as `Camera::pieces`. The walls are given as in `Camera::cuts`.
    /// Looks again when the player moves or a wall changes, and else four times a second.
    const std::array<vec4, 8>& look(const std::array<vec4, 2>& cuts, vec3 feet, bool rests);

private:
    std::array<vec4, 8> found_ = Camera::noPieces;
    std::array<vec4, 2> cuts_ = Camera::uncut;  ///< this and the next two: what `look` was given last
    vec3 feet_{0};
    bool rests_ = false;
};
