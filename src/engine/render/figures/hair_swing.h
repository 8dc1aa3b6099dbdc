// Loose hair hangs down however the head is held, and lags behind when it moves.
#pragma once
#include "engine/render/figure.h"

class HairSwing {
public:
    static inline bool moves = true;  ///< else all hair stands as it was combed
    /// Turns the bone of the loose hair about the nape.
    void apply(const Figure& figure, mat4& hair);

private:
    vec3 tip_{0}, speed_{0};
    double last_ = -1;
};
