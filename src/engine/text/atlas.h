// One texture with every letter and icon that is on show, filled on demand.
#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/maths.h"

namespace letters {
/// Where a letter lies in the atlas, and how it stands on its line; pixels.
struct Spot {
    uint16_t x = 0, y = 0, width = 0, height = 0;
    int16_t left = 0, top = 0;  ///< from the pen to its left edge, from the line up to its upper edge
};

/// Regular and bold, each with Japanese and with Chinese letter shapes.
struct Face {
    bool bold = false, chinese = false;
    int index() const { return bold * 2 + chinese; }
};

/// False for characters that the fonts lack, such as emoji, and for those that only change others.
bool isWritten(char32_t letter);
/// Width of a letter, as a share of the text's size.
float advance(Face face, char32_t letter);
Spot letter(Face face, char32_t letter, int pixels);
/// An icon on a square field (assets/ui/icons.json), drawn so many pixels high.
Spot icon(std::string_view name, int pixels);

struct Atlas {
    /// Pixels of each side. The atlas grows if all that is on show at once doesn't fit.
    int size = 2048;
    std::vector<uint8_t> pixels;         ///< row by row; there are as many rows as columns
    int changedFrom = 0, changedTo = 0;  ///< rows that the graphics card hasn't seen yet
    /// Grows when the atlas was full and began anew. Spots that were handed out before are invalid then.
    int round = 0;
};
Atlas& atlas();
/// Copies a drawn picture into the atlas.
Spot keep(const uint8_t* pixels, int width, int height, int pitch);
}  // namespace letters
