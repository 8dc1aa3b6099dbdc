// The look of the screens: board and paper. All numbers are in u.
#pragma once
#include "engine/ui/parts.h"
#include "engine/ui/quads.h"

/// Colours of what stands on a widget.
struct Inks {
    uint32_t text = 0xFFFFFF, soft = 0xD3EADF, icon = 0xFFFFFF;
    bool onBoard = true;
};

struct ButtonState {
    bool pressed = false, focus = false, usable = true, chosen = false;
};

namespace looks {
/// Draws a widget's look, and tells which inks go onto it.
Inks draw(Quads& out, Widget::Look look, const Place& place, const Inks& under, const ButtonState& state,
          uint32_t tint);
/// Draws the balloon of words that somebody says: its tail points down at x, and leans there from its corner.
void balloon(Quads& out, const Place& place, float x);
void steps(Quads& out, const Place& place, int count, int now, bool past, const Inks& inks, bool focus);
void scrollBar(Quads& out, const Place& place, float from, float to);
}  // namespace looks
