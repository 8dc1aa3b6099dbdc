// What a face shows this moment: the mood the game set, and what faces do by themselves.
#pragma once
#include "engine/render/figure.h"

/// Blinks, and lips that move. Everybody in their own time.
Face livelyFace(const Figure& figure, int person);
