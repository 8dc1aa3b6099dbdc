// Leaves out what is hidden behind other things. Now and then, the box round each batch and each person is tested
// against the depth buffer. What was hidden isn't drawn until its box shows.
#pragma once
#include "engine/render/painting.h"

struct Sight {
    int question = -1;               ///< the query whose answer hasn't been read yet; -1: none
    long askedAt = 0, seenAt = -10;  ///< frames
    bool hidden = false;
    bool doubtful = false;  ///< this box or a neighbour was visible, so it is tested alone
};

namespace hidden {
void start();
/// Call it before a view chooses what to draw. After a jump of the camera, everything counts as visible.
void look(const View& view);
/// True if nothing of it can be seen. Call it only for what lies within the view.
bool isHidden(Sight& sight);
struct Box {
    Sight* sight;
    vec3 low, high;
};
/// Tests boxes, after the solid things of the view were drawn.
void ask(std::span<const Box> boxes);
/// Call it for what goes for good.
void forget(Sight& sight);
}  // namespace hidden
