// Textures with patterns, so that shaders needn't compute them: noise, and a sprig of leaves.
#include "engine/base/random.h"
#include "engine/render/painting.h"

namespace {
/// A texture of noise that tiles. Red: four layers of soft noise. Green: one layer. Blue: billows for clouds and tree
/// tops.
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
    auto billow = [&](vec2 p, int cells) {  // 1 at scattered points, less away from them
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

/// A texture of leaves. Red: where there is a leaf. Green: how light it is. From afar one sees sprigs, each of its own
/// lightness; from nearby the small leaves of which they are made.
GLuint leafTexture() {
    constexpr int n = 1024;
    struct Texel {
        uint8_t there = 0, light = 0;
    };
    std::vector<Texel> sprigs(size_t(n * n)), leaves;
    Chance chance(5);
    auto at = [&](auto& picture, vec2 p) -> Texel& {
        glm::ivec2 q = glm::clamp(glm::ivec2((p + 1.f) * float(n / 2)), 0, n - 1);
        return picture[size_t(q.y * n + q.x)];
    };
    /// Draws an ellipse. `paint` gets the place on it, along and across, from -1 to 1.
    auto egg = [&](auto& picture, vec2 c, float turn, vec2 size, auto paint) {
        const vec2 d(std::cos(turn), std::sin(turn));
        const glm::ivec2 low = glm::ivec2((c - size.x + 1.f) * float(n / 2)),
                         high = glm::ivec2((c + size.x + 1.f) * float(n / 2)) + 1;
        for (int y = std::max(low.y, 0); y < std::min(high.y, n); y++)
            for (int x = std::max(low.x, 0); x < std::min(high.x, n); x++) {
                const vec2 q = vec2(x, y) / float(n / 2) - 1.f - c;
                const vec2 on(glm::dot(q, d) / size.x, (q.x * d.y - q.y * d.x) / size.y);
                if (glm::dot(on, on) < 1)
                    picture[size_t(y * n + x)] = {255, uint8_t(255 * std::clamp(paint(on), 0.f, 1.f))};
            }
    };
    auto somewhere = [&](float radius) {
        const float t = chance(0, 6.28f), r = std::sqrt(chance(0, 1)) * radius;
        return vec2(std::cos(t), std::sin(t)) * r;
    };
    for (int k = 0; k < 430; k++) {
        const vec2 c = somewhere(.86f);
        const float turn = chance(0, 3.14f), light = chance(0, 1);
        egg(sprigs, c, turn, {.082f, .048f}, [&](vec2 on) { return light * .8f + (1 - glm::dot(on, on)) * .2f; });
    }
    leaves = sprigs;
    // The gaps between small leaves lie deeper and are darker.
    for (Texel& t : leaves) t.light = uint8_t(t.light * 3 / 4);
    for (int k = 0; k < 5200; k++) {
        const vec2 c = somewhere(.94f);
        const float turn = chance(0, 3.14f), own = chance(-.16f, .20f);
        if (!at(sprigs, c).there) continue;
        const float light = float(at(sprigs, c).light) / 255 + own;
        egg(leaves, c, turn, {.030f, .015f},
            [&](vec2 on) { return light + .10f * on.x - (std::abs(on.y) < .12f ? .07f : 0); });
    }
    return gl::picture(GL_RG8, n, n, GL_RG, leaves.data());
}

void start() {
    painting::use(painting::noises, noiseTexture());
    painting::use(painting::leaves, leafTexture());
}
const Painter patterns{{.name = "patterns", .order = -30, .start = start}};
}  // namespace
