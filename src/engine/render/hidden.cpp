#include "engine/render/hidden.h"

#include "engine/scene/scene.h"

namespace {
constexpr long hiddenAgain = 3, visibleAgain = 20;  // frames until a box is tested again

GLuint program = 0, array = 0;
GLint lowPlace = 0, highPlace = 0;
vec3 lastEye(1e9f), lastAhead(0);
bool leapt = true;

constexpr Glsl boxText = R"glsl(
    uniform vec3 low, high;
    void main() {
        const int corners[36] = int[36](0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7, 0, 4, 2,
                                        2, 4, 6, 1, 3, 5, 3, 7, 5);
        int c = corners[gl_VertexID];
        gl_Position = view * vec4(mix(low, high, vec3(c & 1, c >> 1 & 1, c >> 2)), 1);
    }
)glsl";
constexpr Glsl nothing = "void main() {}";
}  // namespace

void hidden::start() {
    program = gl::program("boxes", {boxText}, {nothing});
    lowPlace = glGetUniformLocation(program, "low");
    highPlace = glGetUniformLocation(program, "high");
    glGenVertexArrays(1, &array);
}

void hidden::look(const View& view) {
    leapt = glm::distance(view.eye, lastEye) > 1.5f || glm::dot(view.ahead, lastAhead) < 0.9f;
    lastEye = view.eye;
    lastAhead = view.ahead;
}

bool hidden::isHidden(Sight& sight) {
    const long frame = frameNumber();
    if (sight.asked) {
        GLuint ready = 0, any = 0;
        glGetQueryObjectuiv(sight.query, GL_QUERY_RESULT_AVAILABLE, &ready);
        if (ready) {
            glGetQueryObjectuiv(sight.query, GL_QUERY_RESULT, &any);
            sight.hidden = !any;
            sight.asked = false;
        }
    }
    // Whoever was not in the picture a moment ago, or after a leap, has yet to be tested.
    if (leapt || frame - sight.seenAt > 2) sight.hidden = false, sight.askedAt = 0;
    sight.seenAt = frame;
    return sight.hidden;
}

void hidden::forget(Sight& sight) {
    glDeleteQueries(1, &sight.query);
    sight = {};
}

void hidden::ask(std::span<const Box> boxes) {
    const long frame = frameNumber();
    glUseProgram(program);
    glBindVertexArray(array);
    glColorMask(0, 0, 0, 0);
    glDepthMask(GL_FALSE);
    glDisable(GL_CULL_FACE);
    for (const Box& box : boxes) {
        Sight& s = *box.sight;
        if (s.asked || frame - s.askedAt < (s.hidden ? hiddenAgain : visibleAgain)) continue;
        if (!s.query) glGenQueries(1, &s.query);
        // Those tested first are spread over the next frames.
        s.askedAt = s.askedAt ? frame : frame - long(s.query % 16);
        s.asked = true;
        glUniform3fv(lowPlace, 1, &box.low[0]);
        glUniform3fv(highPlace, 1, &box.high[0]);
        glBeginQuery(GL_ANY_SAMPLES_PASSED, s.query);
        glDrawArrays(GL_TRIANGLES, 0, 36);
        glEndQuery(GL_ANY_SAMPLES_PASSED);
    }
    glEnable(GL_CULL_FACE);
    glDepthMask(GL_TRUE);
    glColorMask(1, 1, 1, 1);
}
