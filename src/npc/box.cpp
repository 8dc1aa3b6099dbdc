// Hiding in a cardboard box: the person walks about, and sometimes stands still.
#include "character/poses.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "npc/doing.h"

bool isInBox(const Character& who) { return isCalled(who.tempItem, {"cardboard box"}); }

Routine<> hideInBox(Character& who) {
    takePose(who, Pose::crouch);
    ::destroy(who.tempItem);
    who.tempItem = create("cardboard box");
    who.tempItem->setParent(who.object());
    who.tempItem->setLocalPose(vec3(0), quat(1, 0, 0, 0));
    who.tempItem->setLocalSize(vec3(1));  // the box has the person's size
    who.speed = 1;
    for (;; co_await seconds(0.1)) {
        if (who.wait || who.isCommunicate) continue;
        // Only straight ahead, since one sees little from inside.
        const vec3 here = who.object().position();
        const vec3 point = here + vec3(randomInt(-10, 9), 0, randomInt(-10, 9));
        if (!nav::leadsStraight(here, point, 0.1f)) continue;
        co_await who.walkNear(point);
        if (chance(0.2f)) co_await seconds(randomFloat(4, 15));
    }
}
