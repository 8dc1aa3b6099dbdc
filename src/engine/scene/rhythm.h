// How often a component takes its frame steps. Most take them in every frame.
#pragma once

/// Runs the frame steps of the calling component only in every `frames`-th frame, counted from this one. Each step then
/// stands for the time of all these frames. Called in `onFrame` for people out of sight; 1 returns to every frame.
/// Physics steps, delayed calls and routines go on as before.
void stepOneIn(int frames);

/// The time for which the running step stands: `frameTime`, or that of several frames after `stepOneIn`. Outside of
/// steps it is `frameTime`, as in routines, which go on in every frame.
float stepTime();
