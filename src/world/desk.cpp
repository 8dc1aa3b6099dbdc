/*
 * A desk takes its owner from a chair close by at the start, then checks now and then whether that
 * person is at the desk in a lesson, and shows or hides the books to match. Without an owner it
 * just dozes.
 */
#include "world/desk.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<desk> type("Desk");

void show(ObjectRef thing, bool on) {
    if (thing && thing->isOn() != on) thing->setOn(on);
}
}  // namespace

void desk::onStart() {
    ob1 = object().childNamed("ob1");
    ob2 = object().childNamed("ob2");
    show(ob1, false), show(ob2, false);
    const auto& seats = Main::studentChair;
    // The first chair that fits wins. Index 47 gives slot 47, and 48 gives 70.
    for (size_t i = 0; i < seats.size() && owner < 0; i++)
        if (seats[i] && flatDistance(seats[i]->position(), object().position()) < 0.5f &&
            std::abs(seats[i]->position().y - object().position().y) < 1)
            owner = i < 48 ? int(i) : int(i) + 22;  // the last two students have the slots 70 and 71
}

void desk::onFrame() {
    if (owner < 0) return doze();
    // Owner 3 gives 21 % 11 = 10, so 3 seconds; the range is 1.3 to 3.
    doze(1.3f + float(owner * 7 % 11) * 0.17f);  // a different moment for each desk
    Ref<Character> who = person(owner);
    if (!who) return;
    const bool learns = who->main && who->hasLesson() && who->taikuNo == 0 &&
                        flatDistance(who->object().position(), object().position()) < 0.6f;
    show(ob1, learns), show(ob2, learns), show(who->ob1, learns);
}
