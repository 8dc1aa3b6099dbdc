// Lets loose hair hang down however the head is held, and lag behind when it moves.
#pragma once
#include "engine/render/figure.h"

class HairSwing {
public:
    static inline bool moves = true;  ///< off: all hair keeps its modelled shape
    /// Turns the bone of the loose hair about the nape.
    void apply(const Figure& figure, mat4& hair);

private:
    vec3 tip_{0}, speed_{0};
    double last_ = -1;
};
