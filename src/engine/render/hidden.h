// What stands behind other things need not be drawn. The box round each batch is held against the depths of the last
// picture now and then; who was hidden stays out until its box shows.
#pragma once
#include "engine/render/painting.h"

struct Sight {
    GLuint query = 0;
    long askedAt = 0, seenAt = -10;  ///< frames
    bool asked = false, hidden = false;
};

namespace hidden {
void start();
/// Before a view chooses: after a leap of the eye everything counts as visible.
void look(const View& view);
/// For what lies within the view.
bool isHidden(Sight& sight);
struct Box {
    Sight* sight;
    vec3 low, high;
};
/// After the solid things of the view were drawn.
void ask(const View& view, std::span<const Box> boxes);
}  // namespace hidden
