// Every pupil sweeps around the own desk until the bell.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "ui/texts.h"

Routine<> Character::stateCleanSchool() {
    if (type != student) co_return goOnWith(st::freetime);
    showTalkText(words("掃除しよ", "Let's clean"));
    standUp();
    co_await goToMyDesk(*this);
    showTalkText("");

    const vec3 basePos = goal ? goal->position() : object().position();
    ::destroy(tempItem);
    tempItem = create("deckbrush");
    itemEquipRightHand(tempItem);
    for (;;) {
        speed = randomFloat(0.3f, 1);
        const bool there = co_await walkNear(getEscapePos(basePos, 2));
        pose("Sanity", true);
        co_await (there ? scaledWait(5, 15) : scaledWait(3, 5));
        pose("Sanity", false);
    }
}
