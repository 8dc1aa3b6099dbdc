// How often somebody takes the steps of a frame. Most take them in every frame, each as long as that.
#pragma once

/// For whoever nobody sees, from within `onFrame`: its steps come in one of so many frames, in this one first, and each
/// stands for the time of all of them. Physics steps, messages and routines go on.
void stepOneIn(int frames);

/// How much time the step that is taken now stands for: `frameTime`, or that of several frames. The same outside of
/// steps, as in routines, which go on in every frame.
float stepTime();
