/*
 * Pictures are kept in main memory and known to callers by a number, which is their place in the
 * list plus 1, with 0 for none. Creating, filling and setting pixels touch only that copy and mark
 * it as changed. `send`, which runs as the painter's prepare step, then uploads each changed
 * picture whole, so many edits between two runs cost one upload. The texture's OpenGL name
 * therefore exists only after the first `send` that follows its creation.
 */
#include "engine/render/textures.h"

#include <map>

#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/files/images.h"
#include "engine/render/painting.h"

namespace {
struct Texture {
    int width = 0, height = 0;  ///< 0: this number is free
    std::vector<uint32_t> pixels;
    // The OpenGL name; 0 until `send` has uploaded the pixels for the first time.
    GLuint name = 0;
    bool changed = false;
};
// Entries are emptied but not erased, so the numbers of the others stay valid. Growing the list
// can move it, so a pointer from `find` must not be kept across `create`.
std::vector<Texture> all;

// Number 1 is entry 0. Gives null for 0, negative numbers, numbers past the end and freed entries,
// which is why callers can pass any number.
Texture* find(int texture) {
    return texture > 0 && size_t(texture) <= all.size() && all[size_t(texture) - 1].width ? &all[size_t(texture) - 1]
                                                                                          : nullptr;
}

void send() {
    for (Texture& t : all) {
        if (!t.changed) continue;
        t.changed = false;
        std::vector<uint8_t> bytes(t.pixels.size() * 4);
        // Takes the bytes from the top down, so 0x11223344 becomes red 0x11, green 0x22, blue 0x33
        // and alpha 0x44, whatever the machine's byte order.
        for (size_t i = 0; i < t.pixels.size(); i++)
            for (size_t k = 0; k < 4; k++) bytes[i * 4 + k] = uint8_t(t.pixels[i] >> (24 - 8 * k));
        if (!t.name) {
            t.name = gl::texture(GL_RGBA8, t.width, t.height, GL_RGBA, GL_UNSIGNED_BYTE, bytes.data());
        } else {
            // Selects the unit numbered `unitCount`, so that the bindings on the units below it
            // stay as they are.
            glActiveTexture(GL_TEXTURE0 + painting::unitCount);
            glBindTexture(GL_TEXTURE_2D, t.name);
            glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, t.width, t.height, GL_RGBA, GL_UNSIGNED_BYTE, bytes.data());
        }
    }
}
const Painter texturePainter{{.name = "textures", .order = -11, .prepare = send}};
}  // namespace

int textures::create(int width, int height, uint32_t rgba) {
    if (width < 1 || height < 1 || width > 8192 || height > 8192) return 0;
    // Reuses a freed entry before the list grows, so a number can come back for another picture
    // after `destroy`.
    auto spare = std::find_if(all.begin(), all.end(), [](const Texture& t) { return !t.width; });
    if (spare == all.end()) spare = all.insert(all.end(), Texture{});
    spare->width = width;
    spare->height = height;
    spare->pixels.assign(size_t(width) * size_t(height), rgba);
    spare->changed = true;
    return int(spare - all.begin()) + 1;
}

void textures::destroy(int texture) {
    if (Texture* t = find(texture)) {
        // A picture that was never sent has no name to delete. Emptying the entry then sets its
        // width to 0, which frees the number and drops any upload still pending.
        if (t->name && !drawsNothing()) glDeleteTextures(1, &t->name);
        *t = {};
    }
}

void textures::setPixel(int texture, int x, int y, uint32_t rgba) {
    Texture* t = find(texture);
    if (!t || x < 0 || y < 0 || x >= t->width || y >= t->height) return;
    t->pixels[size_t(y * t->width + x)] = rgba;
    t->changed = true;
}

uint32_t textures::pixel(int texture, int x, int y) {
    const Texture* t = find(texture);
    return t && x >= 0 && y >= 0 && x < t->width && y < t->height ? t->pixels[size_t(y * t->width + x)] : 0;
}

void textures::fill(int texture, uint32_t rgba) {
    if (Texture* t = find(texture)) {
        std::fill(t->pixels.begin(), t->pixels.end(), rgba);
        t->changed = true;
    }
}

std::vector<uint32_t> textures::pixels(int texture) {
    const Texture* t = find(texture);
    return t ? t->pixels : std::vector<uint32_t>();
}

int textures::load(const std::string& file) {
    static auto* loaded = new std::map<std::string, int>;
    // The file is entered with 0 before it is read. If reading fails, that 0 stays, so later calls
    // return it without trying or logging again.
    auto [known, fresh] = loaded->try_emplace(file, 0);
    if (!fresh) return known->second;
    const Image image = readImage(assetFolder() + "/" + file, 4);
    if (!image.width) {
        logFault("the picture " + file + " can't be read");
        return 0;
    }
    // `create` gives 0 for a picture larger than 8192 on a side, and that is remembered too. It
    // also marks the entry as changed, so the pixels written below need no mark of their own.
    int made = known->second = create(image.width, image.height);
    if (Texture* t = find(made)) {
        const auto width = size_t(image.width), height = size_t(image.height);
        for (size_t i = 0; i < t->pixels.size(); i++) {  // rows of a texture count from below
            // Turns the rows upside down: in a picture 4 wide and 3 high, pixel 0 comes from row
            // 2, at byte (2 * 4 + 0) * 4 = 32.
            const uint8_t* rgba = &image.bytes[((height - 1 - i / width) * width + i % width) * 4];
            // Four shifts by 8 push out all 32 old bits, so the colour that `create` filled in
            // doesn't matter, and red ends up on top as `send` expects.
            for (size_t k = 0; k < 4; k++) t->pixels[i] = t->pixels[i] << 8 | rgba[k];
        }
    }
    return made;
}

int textures::width(int texture) { return find(texture) ? find(texture)->width : 0; }
int textures::height(int texture) { return find(texture) ? find(texture)->height : 0; }
// Also 0 for a live texture that `send` hasn't uploaded yet, so ask again when drawing instead of
// keeping an early answer.
unsigned textures::cardName(int texture) { return find(texture) ? find(texture)->name : 0; }
