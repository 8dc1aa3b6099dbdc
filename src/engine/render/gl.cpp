/*
 * Builds shader programs and textures and sends changing data to buffers, for the rest of the
 * renderer. A program is compiled from the shared text and its own parts, linked, and then tied to
 * the "Frame" block at binding 0 and to fixed texture units. Compile and link faults go to the log
 * with file and line, and the caller gets 0. Calls leave their program, texture or buffer bound,
 * and some code here relies on that. Everything that talks to OpenGL needs a current context.
 */
#include "engine/render/gl.h"

#include <cctype>
#include <cstddef>
#include <cstring>
#include <map>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/render/painting.h"
#include "engine/render/shared_glsl.h"

namespace {
// Cuts a path down to the part from the first "src/" on, or keeps it whole if there is none.
std::string fileName(const char* path) {
    const char* found = std::strstr(path, "src/");
    return found ? found : path;
}

/// The lines of each shader text are counted from a multiple of this, so that a line number also tells which text it is
/// in.
constexpr unsigned linesOfText = 10000;

/// Writes file and line into the messages of a driver. It says "0:20014(5): error: ..." for line 14 of the second text.
std::string withFiles(const std::string& log, const std::vector<Glsl>& texts) {
    std::string out;
    for (size_t i = 0; i < log.size(); i++) {
        unsigned line = 0;
        size_t end = i;
        // Only the start of a message line can hold a place. Elsewhere `end` stays at `i`, `line`
        // stays 0 and the character is copied.
        if (i == 0 || log[i - 1] == '\n') end = log.find(':', i);
        if (end != i && end != std::string::npos)
            for (end++; end < log.size() && std::isdigit(uint8_t(log[end])); end++)
                line = line * 10 + unsigned(log[end] - '0');
        size_t text = line / linesOfText;
        if (text && text <= texts.size()) {
            out += fileName(texts[text - 1].file) + ":" + std::to_string(line % linesOfText);
            i = end - 1;
        } else {
            out += log[i];
        }
    }
    return out;
}

GLuint compile(GLenum kind, const char* name, std::initializer_list<Glsl> parts, const std::string& constants) {
    std::vector<Glsl> texts{glsl::common};
    texts.insert(texts.end(), parts);
    // GLSL wants the version before all else. The constants follow it so that every text can use
    // them.
    std::string whole = "#version 330 core\n" + constants + "\n";
    // Counting from `i + 1` keeps 0 free for the lines above. The shared text is number 1, so the
    // first of `parts` starts from 20000.
    for (size_t i = 0; i < texts.size(); i++)
        whole += "#line " + std::to_string((i + 1) * linesOfText + texts[i].line) + "\n" + texts[i].text + "\n";
    const char* source = whole.c_str();
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char log[4000] = {};
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    logFault("shader \"" + std::string(name) + "\" does not compile:\n" + withFiles(log, texts));
    glDeleteShader(shader);
    return 0;
}

/// Checks that the uniform block of the shaders has the same layout as `painting::Frame`.
void compareFrame(GLuint program) {
#define MEMBER(name) {#name, GLint(offsetof(painting::Frame, name))}
    // A member that a shader block has but this list lacks is reported as misplaced too, so a new
    // one must be added here. `std::less<>` lets `find` take a `string_view`.
    static const std::map<std::string, GLint, std::less<>> members{
        MEMBER(view),     MEMBER(unview),  MEMBER(sunView), MEMBER(sunViewNear),  MEMBER(eye),
        MEMBER(time),     MEMBER(sun),     MEMBER(wet),     MEMBER(sunLight),     MEMBER(lampsOn),
        MEMBER(skyLight), MEMBER(clouds),  MEMBER(bounce),  MEMBER(fog),          MEMBER(zenith),
        MEMBER(snow),     MEMBER(horizon), MEMBER(thin),    MEMBER(glowLight),    MEMBER(mirroring),
        MEMBER(right),    MEMBER(drift),   MEMBER(up),      MEMBER(mirrorHeight), MEMBER(map),
        MEMBER(screen),   MEMBER(top),     MEMBER(bottom),  MEMBER(shore),        MEMBER(shine),
        MEMBER(snowfall), MEMBER(detail),  MEMBER(subject), MEMBER(cuts),         MEMBER(pieces),
        MEMBER(sunLayers)};
#undef MEMBER
    GLint count = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (GLuint i = 0; i < GLuint(count); i++) {
        GLint place = -1;
        glGetActiveUniformsiv(program, 1, &i, GL_UNIFORM_OFFSET, &place);
        if (place < 0) continue;  // a uniform outside of any block
        char text[64] = {};
        glGetActiveUniformName(program, i, sizeof text, nullptr, text);
        // OpenGL reports an array as "name[0]", so the bracket is cut off before the search.
        const std::string_view whole = text, name = whole.substr(0, whole.find('['));
        const auto member = members.find(name);
        if (member == members.end() || member->second != place)
            logFault("painting::Frame has \"" + std::string(name) + "\" elsewhere than the shaders");
    }
}
}  // namespace

GLuint gl::program(const char* name, std::initializer_list<Glsl> vertex, std::initializer_list<Glsl> fragment,
                   const std::string& constants) {
    GLuint v = compile(GL_VERTEX_SHADER, name, vertex, constants),
           f = compile(GL_FRAGMENT_SHADER, name, fragment, constants);
    if (!v || !f) return 0;
    GLuint made = glCreateProgram();
    glAttachShader(made, v);
    glAttachShader(made, f);
    glLinkProgram(made);
    for (GLuint shader : {v, f}) {  // while they are attached, a program keeps its shaders in memory
        glDetachShader(made, shader);
        glDeleteShader(shader);
    }
    GLint good = 0;
    glGetProgramiv(made, GL_LINK_STATUS, &good);
    if (!good) {
        char log[4000] = {};
        glGetProgramInfoLog(made, sizeof log, nullptr, log);
        logFault("shader \"" + std::string(name) + "\" does not link:\n" + log);
        glDeleteProgram(made);
        return 0;
    }
    // `glUniform1i` writes to the program in use, so this must come before the samplers are set.
    glUseProgram(made);
    if (const GLuint block = glGetUniformBlockIndex(made, "Frame"); block != GL_INVALID_INDEX) {
        static bool isCompared = false;  // all programs have the same text for it
        if (!std::exchange(isCompared, true)) compareFrame(made);
        glUniformBlockBinding(made, block, 0);
    }
    // A sampler that the program doesn't use has location -1, which `glUniform1i` ignores.
    for (int unit = 0; unit < painting::unitCount; unit++)
        glUniform1i(glGetUniformLocation(made, painting::samplers[unit]), unit);
    return made;
}

// The same filter serves for shrinking and enlarging. OpenGL's default for shrinking needs
// mipmaps, and there are none yet.
GLuint gl::texture(GLint inside, int width, int height, GLenum format, GLenum type, const void* pixels, GLint filter,
                   GLint wrap) {
    GLuint made;
    glGenTextures(1, &made);
    // This unit lies just past those of the samplers, so making a texture doesn't push out one
    // that is in use for drawing.
    glActiveTexture(GL_TEXTURE0 + painting::unitCount);
    glBindTexture(GL_TEXTURE_2D, made);
    // Rows come without padding. With the default of 4, a row of 5 two-byte pixels would be read
    // as 12 bytes instead of 10.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, inside, width, height, 0, format, type, pixels);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    return made;
}

// True if the processor does the drawing. The name is asked for once and kept.
bool gl::isProcessor() {
    static const std::string name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name.starts_with("llvmpipe") || name.starts_with("softpipe") || name.find("SwiftShader") < name.size();
}

// Makes a texture with mipmaps. It relies on `texture` leaving the new one bound, and changes the
// shrinking filter only afterwards, since `texture` sets one without mipmaps.
GLuint gl::picture(GLint inside, int width, int height, GLenum format, const void* pixels, GLint wrap) {
    GLuint made = texture(inside, width, height, format, GL_UNSIGNED_BYTE, pixels, GL_LINEAR, wrap);
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    return made;
}

// Draws three vertices without any data, so the vertex shader must work out their places itself,
// as from `gl_VertexID`. The core profile still demands a vertex array, hence the empty one.
void gl::cover(GLuint program) {
    static GLuint empty = 0;
    if (!empty) glGenVertexArrays(1, &empty);
    glUseProgram(program);
    glBindVertexArray(empty);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

// Leaves the buffer bound to `target`, so that the caller can describe its attributes next.
void gl::Stream::send(GLenum target, const void* data, size_t bytes) {
    if (!name_) glGenBuffers(1, &name_);
    glBindBuffer(target, name_);
    const bool grows = bytes > room_;
    // Half as much again is kept spare: 1000 bytes make room for 1500, so 1200 later fit without
    // growing. The room never shrinks.
    if (grows) room_ = bytes + bytes / 2;
    // A graphics card may still read the old content, so it gets new memory. If the processor draws, it has read the
    // content already, and new memory would cost it more.
    if (grows || !isProcessor()) glBufferData(target, GLsizeiptr(room_), nullptr, GL_STREAM_DRAW);
    glBufferSubData(target, 0, GLsizeiptr(bytes), data);
}
