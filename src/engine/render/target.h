// A picture that can be drawn into.
#pragma once
#include "engine/render/gl.h"

struct Target {
    GLuint buffer = 0, colours = 0, depth = 0;
    GLuint open = 0;  ///< draws into the same colours without a depth test: meanwhile `depth` can be read
    int width = 0, height = 0;
    /// Makes it this large; true when it had another size. `into` is a texture that somebody else keeps.
    bool fit(int w, int h, bool withDepth, GLuint into = 0);
    void use() const;  ///< draws into all of it from now on
};
