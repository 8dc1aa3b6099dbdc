// The look of the screens: board and paper. All numbers are in u, see widget.h.
#pragma once
#include "engine/ui/parts.h"
#include "engine/ui/quads.h"

/// Colours of text and icons on a widget.
struct Inks {
    uint32_t text = 0xFFFFFF, soft = 0xD3EADF, icon = 0xFFFFFF;
    bool onBoard = true;
};

struct ButtonState {
    bool pressed = false, focus = false, usable = true, chosen = false;
};

namespace looks {
/// Draws a widget's look, and returns the colours for what stands on it.
Inks draw(Quads& out, Widget::Look look, const Place& place, const Inks& under, const ButtonState& state,
          uint32_t tint);
/// Draws a speech balloon. Its tail points down to `x`, and leans if that lies beyond the balloon's corner.
void balloon(Quads& out, const Place& place, float x);
void steps(Quads& out, const Place& place, int count, int now, bool past, const Inks& inks, bool focus);
void scrollBar(Quads& out, const Place& place, float from, float to);
}  // namespace looks
