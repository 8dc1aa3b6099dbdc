// Where a wall is left out of the picture, the furniture that stands at it isn't cut through.
#pragma once
#include "engine/render/camera.h"

class FurnitureAtWalls {
public:
    /// Walls as in `Camera::cuts`, pieces as in `Camera::pieces`: of those round the player. It looks again when the
    /// player or a wall is another, and now and then.
    const std::array<vec4, 8>& look(const std::array<vec4, 2>& cuts, vec3 feet, bool rests);

private:
    std::array<vec4, 8> found_ = Camera::noPieces;
    std::array<vec4, 2> cuts_ = Camera::uncut;  ///< and the others: when it last looked
    vec3 feet_{0};
    bool rests_ = false;
};
