// A framebuffer: a picture that can be drawn into.
#pragma once
#include "engine/render/gl.h"

struct Target {
    GLuint buffer = 0, colours = 0, depth = 0;
    GLuint open = 0;  ///< draws into the same colours without depth, so that shaders can read `depth` meanwhile
    int width = 0, height = 0;
    /// Gives it this size; true if it had another. `into` is a texture that somebody else keeps.
    bool fit(int w, int h, bool withDepth, GLuint into = 0);
    void use() const;  ///< makes all of it the current target
};
