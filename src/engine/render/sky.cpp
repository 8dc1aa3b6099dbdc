#include "engine/render/sky.h"

#include "engine/render/colours.h"
#include "engine/render/painting.h"

namespace {
sky::State state;

void prepare() {
    painting::Frame& f = painting::frame();
    f.sun = sky::sunDirection();
    f.sunLight = linear(0xFFDFB0, 1.75f);
    f.skyLight = linear(0xAFC4F4, .72f);
    f.bounce = linear(0xE6CBA8, .34f);
    f.zenith = linear(0x3F8FE0);
    f.horizon = linear(0xBFE4F8);
    f.glow = linear(0xFFEFC8);
    f.fog = 480;
    static const GLuint none = [] {
        const uint8_t empty[4] = {0, 0, 0, 0};
        return gl::texture(GL_RGBA8, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, empty);
    }();
    static const GLuint noShadow = [] {
        const float far = 1;
        GLuint made = gl::texture(GL_DEPTH_COMPONENT24, 1, 1, GL_DEPTH_COMPONENT, GL_FLOAT, &far);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        return made;
    }();
    painting::use(painting::sunDepth, noShadow);
    painting::use(painting::nearby, none);
    painting::use(painting::roofs, none);
}
const Painter light{{.name = "light", .order = -20, .prepare = prepare}};
}  // namespace

sky::State& sky::now() { return state; }
float sky::brightness() { return 1; }
vec3 sky::sunDirection() { return normalized(vec3(0.5f, 0.6f, -0.5f)); }
