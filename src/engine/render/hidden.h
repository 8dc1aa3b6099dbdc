// What stands behind other things need not be drawn. The box round each batch, and round each person, is held against
// the depths of a picture now and then; who was hidden stays out until the box shows.
#pragma once
#include "engine/render/painting.h"

struct Sight {
    int question = -1;               ///< whose answer isn't read yet
    long askedAt = 0, seenAt = -10;  ///< frames
    bool hidden = false;
    bool doubtful = false;  ///< a neighbour, or this, was seen: it is asked about alone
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
void ask(std::span<const Box> boxes);
/// Of those who go for good.
void forget(Sight& sight);
}  // namespace hidden
