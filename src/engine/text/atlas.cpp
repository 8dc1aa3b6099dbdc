/*
 * Draws letters with FreeType and packs them into one square image, from left to right on shelves
 * that follow each other downwards. `letter` looks into its font's own store first; on a miss it
 * renders the glyph and hands it to `keep`, which copies it to the next free place. When nothing
 * more fits, the image is emptied together with these stores, and `round` goes up: a Spot holds
 * only for the round it was made in.
 */
#include "engine/text/atlas.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H

#include <array>
#include <filesystem>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/scene/scene.h"
#include "engine/text/outlines.h"

namespace letters {
namespace {
struct Font {
    FT_Face face = nullptr;
    std::unordered_map<char32_t, float> advances;
    std::unordered_map<uint64_t, Spot> spots;
    int pixels = 0;
};
std::array<Font, 4> fonts;
bool looked = false;
int shelfY = 1, shelfX = 1, shelfHeight = 0;

std::string fontFile(const char* name) {
    for (const char* folder :
         {"/usr/share/fonts/opentype/noto/", "/usr/share/fonts/noto-cjk/", "/usr/share/fonts/google-noto-cjk/",
          "/usr/share/fonts/truetype/noto/", "/usr/local/share/fonts/", "/System/Library/Fonts/", "fonts/"}) {
        std::string path = std::string(folder) + name;
        std::error_code none;
        if (std::filesystem::exists(path, none)) return path;
    }
    return {};
}

void openFonts() {
    // Set before the search, whatever it finds, so a missing font is looked for and reported once,
    // not with each letter.
    looked = true;
    for (bool bold : {false, true})
        for (bool chinese : {false, true}) fonts[size_t(Face{bold, chinese}.index())].face = openFont(bold, chinese);
    if (!fonts[0].face || !fonts[2].face)
        logFault("the font Noto Sans CJK is missing (package fonts-noto-cjk): there is no text to see");
}

Font& font(Face face) {
    if (!looked) openFonts();
    return fonts[size_t(face.index())];
}

constexpr int largest = 8192;  ///< pixels; every graphics card that can draw the game takes a texture of this size

/// Empties the atlas. Mostly the text that filled it is long gone. But if it was full a moment ago, too, it is too
/// small for what is on show now, and grows.
void beginAnew(int widest) {
    constexpr long moment = 60;  // frames
    static long fullAt = -moment;
    Atlas& all = atlas();
    // The first call only makes the image and doesn't count as full. Later, filling up at frames
    // 100 and 130 is 30 apart, less than 60, so the side doubles.
    const bool isTooSmall = !all.pixels.empty() && std::abs(frameNumber() - fullAt) < moment;
    if (!all.pixels.empty()) fullAt = frameNumber();
    if (isTooSmall && all.size < largest) all.size *= 2;
    while (all.size < widest) all.size *= 2;
    all.pixels.assign(size_t(all.size) * size_t(all.size), 0);
    all.changedFrom = 0, all.changedTo = all.size;
    all.round++;
    // These places belong to the old image. The advances stay, as they don't depend on it.
    for (Font& one : fonts) one.spots.clear();
    forgetIcons();
    shelfX = shelfY = 1, shelfHeight = 0;
}
}  // namespace

FT_Library freetype() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) logFault("FreeType does not start: there is no text to see");
        return made;
    }();
    return library;
}

FT_Face openFont(bool bold, bool chinese) {
    std::string path = fontFile(bold ? "NotoSansCJK-Bold.ttc" : "NotoSansCJK-Regular.ttc");
    FT_Face face = nullptr;
    return path.empty() || FT_New_Face(freetype(), path.c_str(), chinese ? 2 : 0, &face) ? nullptr : face;
}

Atlas& atlas() {
    static Atlas all;
    return all;
}

Spot keep(const uint8_t* pixels, int width, int height, int pitch) {
    Atlas& all = atlas();
    // One empty pixel on either side, which keeps neighbours apart.
    const int widest = std::max(width, height) + 2;
    if (width <= 0 || height <= 0 || widest > largest) return {};
    if (all.pixels.empty() || widest > all.size) beginAnew(widest);
    if (shelfX + width + 1 > all.size) shelfY += shelfHeight + 1, shelfX = 1, shelfHeight = 0;
    // Starting anew puts the shelf back at 1, 1, and the side is then at least `widest`, so the
    // picture fits without another test.
    if (shelfY + height + 1 > all.size) beginAnew(widest);
    Spot spot{uint16_t(shelfX), uint16_t(shelfY), uint16_t(width), uint16_t(height)};
    for (int row = 0; row < height; row++)
        std::copy_n(pixels + row * pitch, width, &all.pixels[size_t((shelfY + row) * all.size + shelfX)]);
    all.changedFrom = std::min(all.changedFrom, shelfY);
    all.changedTo = std::max(all.changedTo, shelfY + height);
    shelfX += width + 1;
    shelfHeight = std::max(shelfHeight, height);
    return spot;
}

bool isWritten(char32_t letter) {
    const Font& from = font({});
    // Glyph 0 stands for letters the font lacks. Without a font every letter counts as written.
    return !from.face || (FT_Get_Char_Index(from.face, letter) && advance({}, letter) > 0);
}

float advance(Face face, char32_t letter) {
    Font& from = font(face);
    // Half an em stands if there is no face or FreeType fails, and is kept like a real width.
    auto [place, added] = from.advances.try_emplace(letter, 0.5f);
    if (added && from.face) {
        FT_Fixed wide = 0;
        // Unscaled widths come in font units: 500 of 1000 units give .5 em, whatever size `letter`
        // has set on the face.
        if (!FT_Get_Advance(from.face, FT_Get_Char_Index(from.face, letter), FT_LOAD_NO_SCALE, &wide))
            place->second = float(wide) / float(from.face->units_per_EM);
    }
    return place->second;
}

Spot letter(Face face, char32_t letter, int pixels) {
    Font& from = font(face);
    uint64_t key = uint64_t(pixels) << 32 | letter;
    if (auto found = from.spots.find(key); found != from.spots.end()) return found->second;
    Spot spot;
    if (from.face) {
        if (from.pixels != pixels) FT_Set_Pixel_Sizes(from.face, 0, FT_UInt(pixels));
        from.pixels = pixels;
        if (!FT_Load_Char(from.face, letter, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT)) {
            FT_GlyphSlot glyph = from.face->glyph;
            spot = keep(glyph->bitmap.buffer, int(glyph->bitmap.width), int(glyph->bitmap.rows), glyph->bitmap.pitch);
            spot.left = int16_t(glyph->bitmap_left), spot.top = int16_t(glyph->bitmap_top);
        }
    }
    // Stored only now, because `keep` may have emptied `spots`. A letter that failed is stored
    // too, as a default Spot, and isn't tried again before the next clearing.
    from.spots[key] = spot;
    return spot;
}
}  // namespace letters
