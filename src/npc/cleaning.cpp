// Every pupil sweeps around the own desk until the bell.
#include <algorithm>

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "ui/texts.h"

namespace {
bool isInChair(vec3 place) {
    constexpr float legRoom = 0.55f;
    return std::any_of(Main::studentChair.begin(), Main::studentChair.end(),
                       [&](const ObjectRef& seat) { return seat && glm::distance(seat->position(), place) < legRoom; });
}

/// Nobody sweeps with the legs in a chair, or next door.
vec3 placeToSweep(Character& who, vec3 around) {
    vec3 place = who.getEscapePos(around, 2);
    for (int i = 0; i < 8 && (isInChair(place) || isOutside(place, around)); i++) place = who.getEscapePos(around, 2);
    return place;
}
}  // namespace

Routine<> Character::stateCleanSchool() {
    if (type != student) co_return goOnWith(st::freetime);
    showTalkText(words("掃除しよ", "Let's clean"));
    standUp();
    co_await goToMyDesk(*this);
    showTalkText("");

    const vec3 basePos = goal ? goal->position() : object().position();
    takeTool(*this, "deckbrush");
    for (;;) {
        speed = randomFloat(0.3f, 1);
        const bool there = co_await walkNear(placeToSweep(*this, basePos));
        pose("Sanity", true);
        co_await (there ? scaledWait(5, 15) : scaledWait(3, 5));
        pose("Sanity", false);
    }
}
