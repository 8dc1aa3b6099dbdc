// Turns everything on "/Canvas" into quads.
#pragma once
#include "engine/ui/quads.h"

namespace ui {
void paint(Quads& out, vec2 window);
/// Sends quads to the graphics card.
void draw(const Quads& all);
}  // namespace ui
