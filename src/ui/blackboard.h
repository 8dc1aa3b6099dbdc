// Drawing with a finger on the blackboard and on a window. Drawings stay.
#pragma once
#include "engine/base/maths.h"
#include "engine/scene/component.h"

class Main;

struct BlackBoards {
    ObjectRef blackBoard, blackBoard2;  ///< The two drawable blackboards
    int drawings[2] = {0, 0};           ///< What has been drawn on each; 0 before the first stroke
    int drawTexture = 0;                ///< The drawing that is being changed
    vec2 prePos{0};                     ///< Last drawing point on the board, in its pixels
    bool strokes = false;               ///< the finger touched the board in the previous frame
    int chokeColor = 1;                 ///< the chalk's colour, which the player can change
};

/// Starts drawing on one of the two boards. The first finger or the stick moves the chalk until `stopDrawing`.
void startDrawing(Main& main, const ObjectRef& board);
void stopDrawing(Main& main);
/// Called in each frame while drawing.
void drawWithFinger(Main& main);
