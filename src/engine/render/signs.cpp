/*
 * Draws texts into one shared grey picture and makes boards that show their part of it. `addSign`
 * asks `place` for a rectangle, which is reserved and lettered at the first use of a text and
 * found again later, and then writes its coordinates into the board's vertices. `send` uploads the
 * picture before a frame if something was added. Rectangles never move, so vertices made earlier
 * remain right.
 */
#include "engine/render/signs.h"

#include <ft2build.h>

#include <map>
#include FT_FREETYPE_H

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/render/painting.h"
#include "engine/text/layout.h"
#include "engine/text/outlines.h"

namespace {
// The gap keeps smooth sampling at the edge of one board from picking up its neighbour's letters.
constexpr int edge = 2048, tall = 3072, lineHeight = 64, gap = 2;

struct Placed {
    int x, y, width, height;
};

/// One grey picture with all boards, filled row by row.
struct Atlas {
    std::vector<uint8_t> pixels;
    // The key is the text and the width of its box in pixels.
    std::map<std::pair<std::string, int>, Placed> known;
    // The next free spot, and the height of the tallest box in the current row.
    int x = 0, y = 0, row = 0;
    bool changed = false;
    FT_Face face = nullptr;
};
// Made at first use and never destroyed, so it doesn't depend on the order in which static objects
// begin and end.
Atlas& atlas() {
    static auto* one = new Atlas;
    return *one;
}

/// Writes lines into the box, as large as they fit, each in the middle.
void write(Atlas& a, const std::string& text, Placed box) {
    if (!a.face) a.face = letters::openFont(true);
    if (!a.face) return logFault("the font of the signs is missing; boards stay empty");
    std::vector<std::u32string> lines(1);
    const bool upright = box.height > box.width * 2;
    // On an upright board a letter opens a new line unless the last one is still empty, so "ABC"
    // gives three lines, not four.
    for (char32_t letter : letters::decode(text))
        if (letter == '\n')
            lines.emplace_back();
        else if (upright && !lines.back().empty())
            lines.push_back({letter});
        else
            lines.back().push_back(letter);
    // The height allows 1.12 sizes for a line plus a small margin: one line in 64 pixels gives 52.
    // Wide lines lower this further down.
    float size = float(box.height) / (float(lines.size()) * 1.12f + 0.1f);
    FT_Set_Pixel_Sizes(a.face, 0, 64);
    auto width = [&](const std::u32string& line) {
        float sum = 0;
        for (char32_t letter : line)
            if (!FT_Load_Char(a.face, letter, FT_LOAD_DEFAULT)) sum += float(a.face->glyph->advance.x) / 64 / 64;
        return sum;
    };
    std::vector<float> widths;  // of the lines, for letters of size 1
    for (const auto& line : lines) {
        widths.push_back(width(line));
        size = std::min(size, float(box.width) * 0.9f / std::max(widths.back(), 0.1f));
    }
    // Rounded down because sizes are set in whole pixels. At the minimum of 6, a long text may
    // exceed its box; the test in the innermost loop cuts it off there.
    size = std::max(std::floor(size), 6.f);
    FT_Set_Pixel_Sizes(a.face, 0, FT_UInt(size));
    for (size_t i = 0; i < lines.size(); i++) {
        float x = float(box.x) + (float(box.width) - widths[i] * size) / 2;
        const float middle = float(box.y) + float(box.height) / 2;
        // A single line has its base 0.36 sizes below the middle: -0.56 for half a line, +0.92
        // down to the base.
        const int base = int(middle + size * (float(i) - float(lines.size()) / 2) * 1.12f + size * 0.92f);
        for (char32_t letter : lines[i]) {
            if (FT_Load_Char(a.face, letter, FT_LOAD_RENDER)) continue;
            const FT_GlyphSlot glyph = a.face->glyph;
            for (int r = 0; r < int(glyph->bitmap.rows); r++)
                for (int c = 0; c < int(glyph->bitmap.width); c++) {
                    int px = int(x) + glyph->bitmap_left + c, py = base - glyph->bitmap_top + r;
                    if (px >= box.x && px < box.x + box.width && py >= box.y && py < box.y + box.height)
                        a.pixels[size_t(py * edge + px)] = glyph->bitmap.buffer[r * glyph->bitmap.pitch + c];
                }
            x += float(glyph->advance.x) / 64;
        }
    }
}

Placed place(const std::string& text, float aspect) {
    Atlas& a = atlas();
    Placed box{0, 0, int(lineHeight * aspect), lineHeight * int(1 + std::count(text.begin(), text.end(), '\n'))};
    // Two lines at an aspect of 3 give 384 x 128. The limits below keep the shape: an aspect of 20
    // becomes 1024 x 51 instead of 1280 x 64.
    box.width = int(float(box.height) * aspect);
    if (aspect < 0.5f) box = {0, 0, 48, int(48 / aspect)};
    if (box.width > 1024) box = {0, 0, 1024, int(1024 / aspect)};
    if (box.height > 512) box = {0, 0, int(512 * aspect), 512};
    auto [found, fresh] = a.known.try_emplace({text, box.width}, box);
    if (!fresh) return found->second;
    if (a.x + box.width > edge) a.x = 0, a.y += a.row + gap, a.row = 0;
    if (a.y + box.height > tall) {
        logFault("no room for another sign: " + text);
        // The entry stays in `known`, so the fault is logged once for this text and width.
        return found->second = {edge - 1, tall - 1, 1, 1};
    }
    box.x = a.x;
    box.y = a.y;
    a.x += box.width + gap;
    a.row = std::max(a.row, box.height);
    a.changed = true;
    // The rectangle is reserved even if nothing is drawn, so the meshes get the same coordinates.
    if (!drawsNothing()) {
        a.pixels.resize(size_t(edge * tall));
        write(a, text, box);
    }
    return found->second = box;
}

/// Sends the picture to the graphics card after new texts were written, before the frame that shows them.
void send() {
    static GLuint texture = 0;
    Atlas& a = atlas();
    // The first call goes on even without any text, so that there is a texture to bind.
    if (!a.changed && texture) return;
    a.pixels.resize(size_t(edge * tall));
    if (texture) glDeleteTextures(1, &texture);
    texture = gl::picture(GL_R8, edge, tall, GL_RED, a.pixels.data());
    painting::use(painting::signs, texture);
    a.changed = false;
}
const Painter signPainter{{.name = "signs", .order = -10, .prepare = send}};
}  // namespace

void addSign(Mesh& mesh, vec3 middle, vec3 normal, float width, float height, const std::string& text, Paint paint) {
    Placed box = place(text, width / std::max(height, 0.01f));
    if (paint.surface != Surface::marking) paint.surface = Surface::sign;
    // `board` appends to the mesh, so its four corners begin at this index.
    size_t first = mesh.vertices.size();
    mesh.board(middle, normal, std::abs(normal.y) > 0.9f ? vec3(0, 0, 1) : vec3(0, 1, 0), width, height, paint);
    const float u = float(box.x) / edge, v = float(box.y) / tall, w = float(box.width) / edge,
                h = float(box.height) / tall;
    // Starts at the lower left and goes anticlockwise. Rows of the picture run downwards, so the
    // lower corners have the larger `v`.
    const vec2 corners[] = {{u, v + h}, {u + w, v + h}, {u + w, v}, {u, v}};
    for (size_t k = 0; k < 4; k++) mesh.vertices[first + k].paint = vec4(corners[k], width, height);
}
