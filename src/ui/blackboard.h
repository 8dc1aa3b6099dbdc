// Chalk on the blackboard: one draws with a finger, and the drawing stays.
#pragma once

class Main;

/// From now on the first finger is a piece of chalk, until `stopDrawing`.
void startDrawing(Main& main);
void stopDrawing(Main& main);
/// A step of it, each frame.
void drawWithFinger(Main& main);
