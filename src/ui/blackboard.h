// Chalk on the blackboard and on a window: one draws with a finger, and the drawing stays.
#pragma once
#include "engine/base/maths.h"
#include "engine/scene/component.h"

class Main;

struct BlackBoards {
    ObjectRef blackBoard, blackBoard2;  ///< The two drawable blackboards
    int drawings[2] = {0, 0};           ///< What has been drawn on each; 0 before the first stroke
    int drawTexture = 0;                ///< The one that is being drawn on
    vec2 prePos{0};                     ///< Last drawing point on the board, in its pixels
    bool strokes = false;               ///< The finger was on the board a frame ago
    int chokeColor = 1;                 ///< Chalk colour for blackboard drawing; the player's action switches it
};

/// On one of the two. From now on the first finger, or the stick, is a piece of chalk, until `stopDrawing`.
void startDrawing(Main& main, const ObjectRef& board);
void stopDrawing(Main& main);
/// A step of it, each frame.
void drawWithFinger(Main& main);
