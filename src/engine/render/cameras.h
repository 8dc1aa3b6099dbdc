// Cameras that are switched on, in the order in which that happened.
#pragma once
#include <vector>

#include "engine/render/camera.h"

const std::vector<Ref<Camera>>& cameras();
