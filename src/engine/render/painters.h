// All painters, in the order in which they draw.
#pragma once
#include <vector>

#include "engine/render/painting.h"

std::vector<PainterSteps>& painters();
