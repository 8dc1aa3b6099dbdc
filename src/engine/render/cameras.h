// The cameras that are switched on, in the order in which they were switched on.
#pragma once
#include <vector>

#include "engine/render/camera.h"

const std::vector<Ref<Camera>>& cameras();
