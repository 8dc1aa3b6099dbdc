// What a face shows this moment: the mood the game set, the weights of its blend shapes, and what faces do by
// themselves.
#pragma once
#include "engine/render/figure.h"
#include "engine/render/renderer.h"

class Expression {
public:
    Face now(const Figure* figure, int person);

private:
    bool looked_ = false;
    /// Renderers that only carry weights, on the bodies that have them.
    Ref<Renderer> face_, eyes_, brow_;
};

/// Adds smiles, frowns and closed eyes, 0..100, as the three parts of a face name them: face 0 smile, 4 angry;
/// eyes 2 sad, 4 angry, 6 closed; brow 0 smile, 2 sad, 4 angry.
void addBlendShapes(Face& face, const std::array<float, 16>& ofFace, const std::array<float, 16>& ofEyes,
                    const std::array<float, 16>& ofBrow);
