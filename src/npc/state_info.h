// What somebody was doing before a conversation, so that it can go on.
#pragma once
#include "engine/scene/component.h"

struct StateInfo {
    int state = 0;
    vec3 goalPos{0};
    ObjectRef goal;
    int goalNo = 0;
};
