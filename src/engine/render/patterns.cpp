// The pictures that shaders read so that they need not compute them: noise, and a sprig of leaves.
#include "engine/render/painting.h"

namespace {
/// Tiles. Red: four layers of soft noise, green: one layer, blue: billows for clouds and tree tops.
GLuint noiseTexture() {
    constexpr int n = 512;
    std::vector<uint8_t> pixels(size_t(n * n * 4));
    auto chance = [](int x, int y, int cells, uint32_t salt) {
        uint32_t h = uint32_t((x + cells) % cells) * 374761393u + uint32_t((y + cells) % cells) * 668265263u +
                     salt * 2246822519u;
        h = (h ^ h >> 13) * 1274126177u;
        return float((h ^ h >> 16) & 0xFFFF) / 65535.f;
    };
    auto soft = [&](vec2 p, int cells) {
        p *= float(cells);
        int x = int(p.x), y = int(p.y);
        vec2 f = p - vec2(x, y), s = f * f * (3.f - 2.f * f);
        return glm::mix(glm::mix(chance(x, y, cells, 1), chance(x + 1, y, cells, 1), s.x),
                        glm::mix(chance(x, y + 1, cells, 1), chance(x + 1, y + 1, cells, 1), s.x), s.y);
    };
    auto billow = [&](vec2 p, int cells) {  // nearness of the nearest of scattered points
        p *= float(cells);
        int x = int(p.x), y = int(p.y);
        float best = 1;
        for (int j = -1; j < 2; j++)
            for (int i = -1; i < 2; i++) {
                vec2 d = vec2(x + i, y + j) + vec2(chance(x + i, y + j, cells, 2), chance(x + i, y + j, cells, 3)) - p;
                best = std::min(best, glm::dot(d, d));
            }
        return 1 - std::sqrt(best);
    };
    for (int y = 0; y < n; y++)
        for (int x = 0; x < n; x++) {
            vec2 p = vec2(x, y) / float(n);
            uint8_t* q = &pixels[size_t((y * n + x) * 4)];
            q[0] = uint8_t(255 * (soft(p, 16) * .5f + soft(p, 32) * .27f + soft(p, 64) * .15f + soft(p, 128) * .08f));
            q[1] = uint8_t(255 * soft(p, 16));
            q[2] = uint8_t(255 * (billow(p, 14) * .58f + billow(p, 30) * .28f + billow(p, 62) * .14f));
        }
    return gl::picture(GL_RGBA8, n, n, GL_RGBA, pixels.data(), GL_REPEAT);
}

/// Red: where there is leaf. Green: how light each leaf is.
GLuint leafTexture() {
    constexpr int n = 512;
    std::vector<uint8_t> pixels(size_t(n * n * 2));
    uint32_t seed = 5;
    auto chance = [&](float low, float high) {
        seed = seed * 1664525u + 1013904223u;
        return low + (high - low) * float(seed >> 8) / 16777216.f;
    };
    for (int k = 0; k < 430; k++) {
        float t = chance(0, 6.28f), r = std::sqrt(chance(0, 1)) * .86f, turn = chance(0, 3.14f), light = chance(0, 1);
        vec2 c(std::cos(t) * r, std::sin(t) * r), d(std::cos(turn), std::sin(turn));
        glm::ivec2 low = glm::ivec2((c - .09f + 1.f) * float(n / 2)),
                   high = glm::ivec2((c + .09f + 1.f) * float(n / 2));
        for (int y = std::max(low.y, 0); y < std::min(high.y, n); y++)
            for (int x = std::max(low.x, 0); x < std::min(high.x, n); x++) {
                vec2 q = vec2(x, y) / float(n / 2) - 1.f - c;
                float u = glm::dot(q, d) / .082f, v = (q.x * d.y - q.y * d.x) / .048f, e = u * u + v * v;
                if (e >= 1) continue;
                pixels[size_t((y * n + x) * 2)] = 255;
                pixels[size_t((y * n + x) * 2 + 1)] = uint8_t(255 * std::clamp(light * .8f + (1 - e) * .2f, 0.f, 1.f));
            }
    }
    return gl::picture(GL_RG8, n, n, GL_RG, pixels.data());
}

void start() {
    painting::use(painting::noises, noiseTexture());
    painting::use(painting::leaves, leafTexture());
}
const Painter patterns{{.name = "patterns", .order = -30, .start = start}};
}  // namespace
