// Where somebody is going. Callers set a goal; the walking step follows the path.
#pragma once
#include "engine/base/maths.h"
#include "engine/nav/navigation.h"
#include "engine/scene/component.h"

struct Walk {
    ObjectRef goal;             ///< Object that the walk request targets (walk request)
    vec3 goalPos{0};            ///< Point that the walk request targets
    int goalNo = -1;            ///< Character that the walk request targets
    vec3 goalBias{0};           ///< Offset added to the walk goal so that characters spread around one spot
    vec3 goalSeen{0};           ///< Where the goal stood when the way was planned, offset included
    bool isGoal = true;         ///< Walk finished: arrived within 0.4 m of the goal
    bool isGoal2 = false;       ///< Walk failed: no path, or the path ends short of the goal
    vec3 NextPos{0};            ///< Next path corner, kept by path planning and the walking step
    nav::Path path;             ///< The path planned for the walk request
    int index = 0, length = 0;  ///< Current corner and corner count of path
    float speed = 0;            ///< Walking speed in m/s, set by the dispatcher's walking speed table and the routines
    float crowding = 1;         ///< slower behind somebody
    float sidestep = 0;         ///< round somebody: so much to the right for every metre ahead
    vec3 makesRoom{0};          ///< what is left of a step out of somebody's way, while standing
    bool wait = false;          ///< Standing still: the walking step does not move the character
    bool freeze = false;        ///< Frozen in place: no think tick, routines wait
    /// Walking on a slope: true when the normalised direction to the next path corner has a vertical part outside
    /// -0.1..0.1 (set by the walking step)
    bool isSakamichi = false;
};
