// Drawing with chalk.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/maths.h"
#include "engine/render/renderer.h"
#include "engine/scene/component.h"

struct BlackBoards {
    ObjectRef blackBoard, blackBoard2;  ///< The two drawable blackboards
    int drawTexture = 0;                ///< The blackboard drawing surface
    std::vector<uint32_t> buffer;
    MaterialRef blackMat;
    vec2 prePos{0};      ///< Last drawing point on the blackboard texture (texture coordinates x 256)
    int chokeColor = 1;  ///< Chalk colour for blackboard drawing; the player's action switches it
};
