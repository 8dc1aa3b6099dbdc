// Where somebody is going. Callers set a goal; the walking step follows the path.
#pragma once
#include "engine/base/maths.h"
#include "engine/nav/navigation.h"
#include "engine/scene/component.h"

struct Walk {
    // Where to: a thing, somebody, or a point. `calcPath` plans the way.
    ObjectRef goal;
    int goalNo = -1;  ///< slot
    vec3 goalPos{0};
    vec3 goalBias{0};      ///< so far beside it, so that not all stand on one spot
    vec3 goalSeen{0};      ///< where it was when the way was planned
    bool isGoal = true;    ///< has arrived
    bool isGoal2 = false;  ///< can't get there, or no nearer

    /// To a thing, or a point, wherever it was going before.
    void headFor(const ObjectRef& thing) {
        goal = thing;
        goalNo = -1;
    }
    void headFor(vec3 point) {
        headFor(ObjectRef());
        goalPos = point;
    }

    nav::Path path;
    int index = 0, length = 0;  ///< the next corner of it, and how many there are
    vec3 NextPos{0};            ///< that corner
    bool isSakamichi = false;   ///< it lies higher or lower: a slope, or stairs
    float speed = 0;            ///< metres a second
    float crowding = 1;         ///< slower behind somebody
    float sidestep = 0;         ///< round somebody: so much to the right for every metre ahead
    vec3 makesRoom{0};          ///< what is left of a step out of somebody's way

    std::vector<vec3> footsteps;  ///< from where it left the mesh; only the player does
    vec3 lastStep{0};
    bool isOffMesh = false;  ///< the player is where the mesh doesn't lead

    // Activities set both through guards, see character/claims.h; ice, sleep and carrying do it by hand.
    bool wait = false;    ///< stays where it is
    bool freeze = false;  ///< stays where it is, and does nothing
};
