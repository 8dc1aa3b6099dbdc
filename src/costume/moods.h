// The face for each mood, and blending between two faces.
#pragma once
#include "engine/render/figure.h"

enum class Mood : uint8_t { calm, happy, delighted, sad, angry, surprised, frightened, asleep };
Face faceFor(Mood mood);
Face blend(const Face& from, const Face& to, float t);
