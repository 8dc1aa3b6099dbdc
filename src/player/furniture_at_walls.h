// Where a wall is left out of the picture, the furniture that stands at it isn't cut through.
#pragma once
#include "engine/render/camera.h"

/// Walls as in `Camera::cuts`, pieces as in `Camera::pieces`: of those round the player.
std::array<vec4, 8> furnitureAtWalls(const std::array<vec4, 2>& cuts, vec3 feet, bool rests);
