#include "engine/render/painting.h"

#include "engine/render/painters.h"

std::vector<PainterSteps>& painters() {
    static std::vector<PainterSteps> all;
    return all;
}

Painter::Painter(const PainterSteps& steps) {
    auto& all = painters();
    auto place = std::upper_bound(all.begin(), all.end(), steps.order, [](int o, auto& p) { return o < p.order; });
    all.insert(place, steps);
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
    glActiveTexture(GL_TEXTURE0 + unitCount);
}
