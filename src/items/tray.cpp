#include "items/tray.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"

namespace {
ComponentType<tray> trayType("Tray");
ComponentType<fastFood> pieceType("FastFood");
}  // namespace

void tray::onStart() {
    if (!food) food = object().childNamed("food");
}

void fastFood::onStart() { rb = object().get<Body>(); }

void fastFood::onFrame() {
    if (!myTray)
        if (Ref<Character> player = person(Character::playerNo);
            player && player->holdItem && player->holdItem->name() == "tray")
            myTray = player->holdItem->get<tray>();
    constexpr int falls = 10;  // frames before it can have landed
    if (!rb || ++count < falls || !object().parent() || glm::length(rb->velocity()) >= 0.03f) return;
    rb->setKinematic(true);
    if (myTray && myTray->food) object().setParent(myTray->food);
    setEnabled(false);
}
