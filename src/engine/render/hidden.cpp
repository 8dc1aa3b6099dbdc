#include "engine/render/hidden.h"

#include "engine/scene/scene.h"

namespace {
constexpr long hiddenAgain = 3, visibleAgain = 20;  // frames until a box is tested again

/// A query that asks the graphics card whether any of some boxes is visible. One query can test several neighbours that
/// are hidden or new, because most of them stay hidden. Where the processor draws, a query takes far longer than a box,
/// and 64 kB.
struct Question {
    GLuint query = 0;
    int about = 0, waiting = 0;  ///< how many boxes it tests, and how many haven't read the answer
    bool answered = false, any = false;
};
constexpr int together = 8;
std::vector<Question> questions;
std::vector<int> unused;

GLuint program = 0, array = 0;
GLint lowPlace = 0, highPlace = 0;
vec3 lastEye(1e9f), lastAhead(0);
bool leapt = true;

constexpr Glsl boxText = R"glsl(
    uniform vec3 low, high;
    void main() {
        const int corners[36] = int[36](0, 1, 2, 1, 3, 2, 4, 6, 5, 5, 6, 7, 0, 4, 1, 1, 4, 5, 2, 3, 6, 3, 7, 6, 0, 2, 4,
                                        2, 6, 4, 1, 5, 3, 3, 5, 7);
        int c = corners[gl_VertexID];
        gl_Position = view * vec4(mix(low, high, vec3(c & 1, c >> 1 & 1, c >> 2)), 1);
    }
)glsl";
constexpr Glsl nothing = "void main() {}";

int newQuestion() {
    if (unused.empty()) {
        unused.push_back(int(questions.size()));
        glGenQueries(1, &questions.emplace_back().query);
    }
    const int number = unused.back();
    unused.pop_back();
    questions[size_t(number)] = {.query = questions[size_t(number)].query};
    return number;
}

bool isAnswered(Question& question) {
    if (question.answered) return true;
    GLuint ready = 0, any = 0;
    glGetQueryObjectuiv(question.query, GL_QUERY_RESULT_AVAILABLE, &ready);
    if (!ready) return false;
    glGetQueryObjectuiv(question.query, GL_QUERY_RESULT, &any);
    question.any = any;
    return question.answered = true;
}

void leave(Sight& sight) {
    const int number = std::exchange(sight.question, -1);
    if (number >= 0 && !--questions[size_t(number)].waiting) unused.push_back(number);
}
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
    if (sight.question >= 0 && isAnswered(questions[size_t(sight.question)])) {
        const Question& asked = questions[size_t(sight.question)];
        sight.hidden = !asked.any;
        sight.doubtful = asked.any && asked.about > 1;
        leave(sight);
    }
    // What wasn't in view a moment ago has yet to be tested, like everything after a jump of the camera.
    if (leapt || frame - sight.seenAt > 2) sight.hidden = sight.doubtful = false, sight.askedAt = 0;
    sight.seenAt = frame;
    return sight.hidden;
}

void hidden::forget(Sight& sight) {
    leave(sight);
    sight = {};
}

void hidden::ask(std::span<const Box> boxes) {
    const long frame = frameNumber();
    glUseProgram(program);
    glBindVertexArray(array);
    glColorMask(0, 0, 0, 0);
    glDepthMask(GL_FALSE);
    auto isDue = [&](const Sight& s, bool alone) {
        const long wait = s.hidden ? hiddenAgain : s.doubtful ? 0 : visibleAgain;
        return s.question < 0 && frame - s.askedAt >= wait && alone == (s.doubtful || (!s.hidden && s.askedAt));
    };
    for (bool alone : {true, false}) {
        int open = -1;
        for (const Box& box : boxes) {
            Sight& s = *box.sight;
            if (!isDue(s, alone)) continue;
            if (open < 0) glBeginQuery(GL_ANY_SAMPLES_PASSED, questions[size_t(open = newQuestion())].query);
            Question& question = questions[size_t(open)];
            question.about++;
            question.waiting++;
            s.question = open;
            // After the first test, the next ones are spread over several frames.
            s.askedAt = s.askedAt ? frame : frame - long(open % 16);
            glUniform3fv(lowPlace, 1, &box.low[0]);
            glUniform3fv(highPlace, 1, &box.high[0]);
            glDrawArrays(GL_TRIANGLES, 0, 36);
            if (question.about < (alone ? 1 : together)) continue;
            glEndQuery(GL_ANY_SAMPLES_PASSED);
            open = -1;
        }
        if (open >= 0) glEndQuery(GL_ANY_SAMPLES_PASSED);
    }
    glDepthMask(GL_TRUE);
    glColorMask(1, 1, 1, 1);
}
