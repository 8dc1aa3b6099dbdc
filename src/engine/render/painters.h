// The list of those who draw, for the frame.
#pragma once
#include <vector>

#include "engine/render/painting.h"

std::vector<PainterSteps>& painters();
