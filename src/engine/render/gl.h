// Programs, textures and buffers of the graphics card. Only files of this folder include it.
#pragma once
#include <epoxy/gl.h>

#include <initializer_list>
#include <source_location>
#include <span>
#include <string>

/// A piece of shader text that remembers where it stands, so that the driver's complaints name file and line.
struct Glsl {
    const char* text;
    const char* file;
    unsigned line;
    constexpr Glsl(const char* text, std::source_location from = std::source_location::current())
        : text(text), file(from.file_name()), line(from.line()) {}
};

namespace gl {
/// Compiles and links. `constants` comes first ("const int surface = 3;"). The shared uniform block and the functions
/// of `glsl::common` stand above every text. Samplers named in `samplers` (painting.h) get their units by themselves.
/// A faulty program is reported and gives 0.
GLuint program(const char* name, std::initializer_list<Glsl> vertex, std::initializer_list<Glsl> fragment,
               const std::string& constants = {});

GLuint texture(GLint inside, int width, int height, GLenum format, GLenum type, const void* pixels = nullptr,
               GLint filter = GL_LINEAR, GLint wrap = GL_CLAMP_TO_EDGE);
/// True if the processor draws, because there is no graphics card.
bool isProcessor();
/// A texture with mipmaps, for looking from afar.
GLuint picture(GLint inside, int width, int height, GLenum format, const void* pixels, GLint wrap = GL_CLAMP_TO_EDGE);

/// Draws one triangle that covers the whole target.
void cover(GLuint program);

/// A buffer that is written anew each frame and grows when it has to.
class Stream {
public:
    void send(GLenum target, const void* data, size_t bytes);
    template <class T>
    void send(GLenum target, std::span<const T> items) {
        send(target, items.data(), items.size_bytes());
    }
    GLuint name() const { return name_; }

private:
    GLuint name_ = 0;
    size_t room_ = 0;
};
}  // namespace gl
