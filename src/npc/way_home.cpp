// The way home. Eight pupils live on there until the morning; everybody else is out of play for the night.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/markers.h"

Ref<OneRoom> Character::getFlat() const {
    for (const char* row : {"M", "L", "R"})
        if (ObjectRef flat = find("/OneRooms/OneRoom" + std::string(row) + std::to_string(no)))
            return flat->get<OneRoom>();
    return nullptr;
}

/// Sets the walk request.
void Character::headHome() {
    goal = nullptr;
    goalNo = -1;
    constexpr int doors[] = {9, 11, -1, 16};  // `points` of the first four; the third lives in the player's house
    size_t house = size_t(no - 8);
    if (no == playerNo)
        goal = home;
    else if (no < 4)
        goal = size_t(doors[no]) < main->points.size() ? main->points[size_t(doors[no])] : nullptr;
    else if (no < 8)
        goal = getFlat() ? getFlat()->home : nullptr;
    else if (no < 28 && house < main->myHome.size() && main->myHome[house]) {
        const Object& building = *main->myHome[house];
        goalPos = building.position() + building.forward() - building.right() * 4.f;
        goalPos.y = 0;
        return;
    }
    if (!goal) goal = find(chance(0.5f) ? "/WayPoint/Spawn" : "/WayPoint/Spawn2");
}

/// On the last metres.
Routine<> Character::lookForwardToHome() {
    for (;;) {
        co_await seconds(1);
        if (glm::distance(object().position(), goalPos) < 10) showTalkText(words("もうすぐ家だ", "my home soon"));
    }
}

Routine<> Character::stateAfterSchool() {
    if (type >= crowd) co_return goOnWith(st::freetime);
    stackPoint = 0;
    urine = 0;
    emotion += 10;
    co_await sayGoodbye();
    if (type == student && !isUniform(no)) co_await changeIntoUniform();  // clubs meet on free days, too
    standUp();
    headHome();
    const ObjectRef door = goal;
    const vec3 doorstep = goalPos;
    Running joy = start(lookForwardToHome());
    while (!co_await walkToGoal()) {
        goal = door;
        goalPos = doorstep;
    }
    joy.stop();
    showTalkText(words("ただいま", "I'm home."));
    if (type == student) putDownBag();
    if (!sex) {
        main->costumeEyeChange(no, pajamas, eyeColor);
        showTalkText(words("パジャマにチェンジ", "I change to the pajamas"));
        co_await scaledWait(10, 10);
    }
    if (no < 4) co_return goOnWith(st::home);
    if (no < 8) co_return goOnWith(st::home2);
    isExit = true;  // the next frame puts everything away
}
