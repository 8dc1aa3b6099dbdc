// A person's activity before a talk, so that it can continue afterwards.
#pragma once
#include "engine/scene/component.h"

struct StateInfo {
    int state = 0;
    vec3 goalPos{0};
    ObjectRef goal;
    int goalNo = 0;
};
