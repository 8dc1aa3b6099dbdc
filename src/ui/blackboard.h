// Chalk on the blackboard: one draws with a finger, and the drawing stays.
#pragma once
#include "engine/base/maths.h"
#include "engine/scene/component.h"

class Main;

struct BlackBoards {
    ObjectRef blackBoard, blackBoard2;  ///< The two drawable blackboards
    int drawTexture = 0;                ///< What has been drawn; 0 before the first stroke
    vec2 prePos{0};                     ///< Last drawing point on the board, in its pixels
    bool strokes = false;               ///< The finger was on the board a frame ago
    int chokeColor = 1;                 ///< Chalk colour for blackboard drawing; the player's action switches it
};

/// From now on the first finger is a piece of chalk, until `stopDrawing`.
void startDrawing(Main& main);
void stopDrawing(Main& main);
/// A step of it, each frame.
void drawWithFinger(Main& main);
