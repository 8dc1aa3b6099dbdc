// The expression of a face at this moment: the mood that the game has set, with blinking and talking added.
#pragma once
#include "engine/render/figure.h"

/// Adds blinking and moving lips. `person` gives each person their own rhythm.
Face livelyFace(const Figure& figure, int person);
