/*
 * Keeps the sorted list of painters and what they share: the frame's values and their uniform
 * buffer, the texture units, and the count of what was drawn.
 */
#include "engine/render/painting.h"

#include "engine/render/painters.h"

// A local static, so that the list exists before the first static `Painter` of another file enters
// itself.
std::vector<PainterSteps>& painters() {
    static std::vector<PainterSteps> all;
    return all;
}

Painter::Painter(const PainterSteps& steps) {
    auto& all = painters();
    // Painters of equal order stay in the order of entry.
    auto place = std::upper_bound(all.begin(), all.end(), steps.order, [](int o, auto& p) { return o < p.order; });
    all.insert(place, steps);
}

void View::findPlanes() {
    const mat4 rows = glm::transpose(matrix);
    for (int i = 0; i < 6; i++) {
        // The pairs w + x and w - x, then y and z: positive inside.
        vec4 plane = rows[3] + (i % 2 ? -1.f : 1.f) * rows[i / 2];
        planes[size_t(i)] = plane / glm::length(vec3(plane));
    }
}

painting::Frame& painting::frame() {
    static Frame current;
    return current;
}

void painting::sendFrame() {
    static GLuint shared = 0;
    if (!shared) {
        glGenBuffers(1, &shared);
        glBindBuffer(GL_UNIFORM_BUFFER, shared);
        glBufferData(GL_UNIFORM_BUFFER, sizeof(Frame), nullptr, GL_DYNAMIC_DRAW);
        glBindBufferBase(GL_UNIFORM_BUFFER, 0, shared);
    }
    glBindBuffer(GL_UNIFORM_BUFFER, shared);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, sizeof(Frame), &frame());
}

void painting::use(Unit unit, GLuint texture) {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, texture);
    // Leaves unit 8 active, so that later binds don't replace a shared texture.
    glActiveTexture(GL_TEXTURE0 + unitCount);
}

painting::Drawn& painting::drawn() {
    static Drawn sum;
    return sum;
}
