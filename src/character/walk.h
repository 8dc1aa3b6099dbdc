// A person's destination and path. Other code sets the goal, and the walking step follows the path.
#pragma once
#include "engine/base/maths.h"
#include "engine/nav/navigation.h"
#include "engine/scene/component.h"

struct Walk {
    // The destination: a thing, a person or a point. `calcPath` plans the path.
    ObjectRef goal;
    int goalNo = -1;  ///< slot of a person
    vec3 goalPos{0};
    vec3 goalBias{0};      ///< offset from the goal, so that people don't all stand on one spot
    vec3 goalSeen{0};      ///< the goal's position when the path was planned
    bool isGoal = true;    ///< has arrived
    bool isGoal2 = false;  ///< can't get there, or no nearer

    /// Sets a new goal and replaces the old one.
    void headFor(const ObjectRef& thing) {
        goal = thing;
        goalNo = -1;
    }
    void headFor(vec3 point) {
        headFor(ObjectRef());
        goalPos = point;
    }

    nav::Path path;
    int index = 0, length = 0;  ///< index of the next corner, and number of corners
    vec3 NextPos{0};            ///< position of the next corner
    bool isSakamichi = false;   ///< the person is on a slope or stairs
    float speed = 0;            ///< metres a second
    float crowding = 1;         ///< below 1: slower behind somebody
    float sidestep = 0;         ///< metres to the right for every metre ahead, to walk round somebody
    vec3 makesRoom{0};          ///< the rest of a step to make room for somebody

    std::vector<vec3> footsteps;  ///< the player's way since leaving the mesh; empty for others
    vec3 lastStep{0};
    bool isOffMesh = false;  ///< the player is where the mesh doesn't reach

    // Activities set both through guards, see character/claims.h. Ice, sleep and carrying set them directly.
    bool wait = false;    ///< stays in place
    bool freeze = false;  ///< stays in place and does nothing
};
