// Hands without a body, for players who look at what they hold.
#pragma once

class Character;
class Renderer;

/// Draws a hand and forearm of somebody as they are dressed now. Side: 1 right, -1 left. The wrist is the origin, the
/// fingers point up, and the palm looks back.
void drawHandOf(const Character& who, float side, Renderer& to);
