// Going home. Eight students can be met at home until the morning; everybody else leaves the game for the night.
#include "character/character.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "npc/homes.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"

namespace {
/// Sets the way home. False for people who live out of town and leave by the underground.
bool headHome(Character& who) {
    if (const ObjectRef house = townHouseOf(who)) {
        who.headFor(doorstep(*house));
        return true;
    }
    who.headFor(roomsOf(who).door);
    if (who.goal) return true;
    who.headFor(find(chance(0.5f) ? "/WayPoint/Spawn" : "/WayPoint/Spawn2"));
    return false;
}

/// Says so on the last metres.
Routine<> lookForwardToHome(Character& who) {
    for (;;) {
        co_await seconds(1);
        if (!who.isCommunicate && glm::distance(who.object().position(), who.goalPos) < 10)
            who.showTalkText(words("もうすぐ家だ", "my home soon"));
    }
}
}  // namespace

Routine<> Character::stateAfterSchool() {
    if (!isOfSchool(type)) co_return goOnWith(st::freetime);
    stackPoint = 0;
    urine = 0;
    emotion += 10;
    // Somebody called this person away from the locker.
    if (shoes == 1 && type != clerk) co_await changeShoes(*this, false);
    co_await sayGoodbye();
    if (type == student && !isUniform(no)) co_await changeIntoUniform(*this);  // clubs meet on free days, too
    standUp();
    const bool isNear = headHome(*this);
    const ObjectRef door = goal;
    const vec3 doorstep = goalPos;
    Running joy;
    if (isNear) joy = start(lookForwardToHome(*this));
    while (!co_await (door ? walkTo(door) : walkNear(doorstep))) continue;
    joy.stop();
    while (isCommunicate) co_await nextFrame();  // nobody leaves during a talk
    if (type == student) putDownBag();
    if (!isNear) co_return void(isExit = true);
    showTalkText(words("ただいま", "I'm home."));
    co_await seconds(2);
    if (no < homes::townHouses) co_return goOnWith(stateAtHome(*this));
    if (hasOwnDress(model)) setSchoolUniform();
    while (isCommunicate) co_await nextFrame();
    isExit = true;  // the next frame switches everything off
}
