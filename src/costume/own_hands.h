// Hands without a body, for players who look at what they hold.
#pragma once

class Character;
class Renderer;

/// Draws a person's hand and forearm in the clothes they wear now. `side` is 1 for the right hand and -1 for the left.
/// The wrist is the origin, the fingers point up, and the palm faces back.
void drawHandOf(const Character& who, float side, Renderer& to);
