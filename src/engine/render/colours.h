// Colours by name. They are defined in assets/palette.json, and nowhere else.
#pragma once
#include <cstdint>
#include <string_view>

#include "engine/base/maths.h"

class Data;

/// 0xRRGGBB. An unknown name is reported and gives a bright pink.
uint32_t colour(std::string_view name);
/// Reads a colour, which is given by its name or as "C99762".
uint32_t readColour(const Data& data, uint32_t otherwise);

/// Converts a hex colour to linear light, which can be added up. It squares the values instead of using the exact
/// curve, because shaders can undo that with a cheap root.
inline vec3 linear(uint32_t rgb, float strength = 1) {
    vec3 c(float(rgb >> 16 & 255), float(rgb >> 8 & 255), float(rgb & 255));
    return c * c / 65025.f * strength;
}
