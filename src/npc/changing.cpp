// At the locker of the changing room.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "npc/lockers.h"
#include "ui/texts.h"

ObjectRef Character::getLockerDoor(int no2) {
    ObjectRef locker = getLocker(no2);
    return locker ? locker->childNamed("door") : nullptr;
}

Routine<> Character::changeIntoUniform() {
    if (ObjectRef locker = getLocker(no)) {
        goal = nullptr;
        goalNo = -1;
        goalPos = locker->position() + locker->forward() * 0.5f;
        standUp();
        if (!sex) speed = 2;
        if (!co_await walkToGoal()) co_return;
        LookAtNow(locker);
        OpenLocker open(getLockerDoor(no), {0.38f, 0, 0.2f}, 90);
        co_await scaledWait(5, 5);
        co_await seconds(1);
        setSchoolUniform();
        showTalkText(words("制服にチェンジ", "我换了制服"));
    } else {
        setSchoolUniform();
    }
}
