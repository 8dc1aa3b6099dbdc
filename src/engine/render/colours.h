// Colours by name (assets/palette.json): a mood is changed there, nowhere else.
#pragma once
#include <cstdint>
#include <string_view>

#include "engine/base/maths.h"

class Data;

/// 0xRRGGBB. An unknown name is reported and gives a loud pink.
uint32_t colour(std::string_view name);
/// A name, or "C99762".
uint32_t readColour(const Data& data, uint32_t otherwise);

/// Hex to light that can be added up. Squares instead of the exact curve: the shaders undo it with a cheap root.
inline vec3 linear(uint32_t rgb, float strength = 1) {
    vec3 c(float(rgb >> 16 & 255), float(rgb >> 8 & 255), float(rgb & 255));
    return c * c / 65025.f * strength;
}
