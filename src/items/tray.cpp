#include "items/tray.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<tray> trayType("Tray");
ComponentType<fastFood> pieceType("FastFood");
ComponentType<food4> dishType("Dish");

/// Of a thing's lowest point below its origin.
float depthOf(const Object& thing) {
    Ref<Collider> shape = thing.get<Collider>();
    return shape ? shape->size.y / 2 - shape->centre.y : 0;
}
}  // namespace

void tray::onStart() {
    if (!food) food = object().childNamed("food");
}

bool serve(tray& plate, const ObjectRef& dish) {
    // Seen from whoever carries it: right, middle, left, first the far row; the last one stands between them.
    constexpr vec2 places[] = {{0.08f, -0.17f}, {0.08f, 0.17f},  {-0.08f, -0.17f}, {-0.08f, 0.17f},
                               {0.08f, 0},      {-0.08f, 0}, {0, 0}};
    const auto dishes = plate.dishes();
    const auto free = std::find_if(dishes.begin(), dishes.end(), [](const ObjectRef* one) { return !*one; });
    if (!dish || free == dishes.end()) return false;
    const size_t number = size_t(free - dishes.begin());
    constexpr float top = 0.012f, above = 0.25f;
    **free = dish;
    if (Ref<Body> body = dish->get<Body>()) body->setKinematic(true);
    if (Ref<Collider> shape = dish->get<Collider>()) shape->setTrigger(true);
    Ref<food4> settling = dish->getOrAdd<food4>();
    settling->place = vec3(places[number], top + depthOf(*dish));
    const bool falls = !dish->parent() && glm::distance(dish->position(), plate.object().position()) < above;
    dish->setParent(plate.object());
    dish->setLocalPose(falls ? dish->localPosition() : settling->place + vec3(0, 0, above), euler(90, 0, 0));
    return true;
}

void food4::onTouch(const Touch& touch) {
    if (object().parent() || !touch.otherObject || touch.otherObject->name() != "tray2") return;
    if (Ref<tray> plate = touch.otherObject->get<tray>()) serve(*plate, object());
}

void food4::onFrame() {
    if (!object().parent() || object().parent()->name() != "tray2") return;
    const vec3 at = object().localPosition();
    speed = at == place ? 0 : speed + 9.81f * frameTime;
    if (speed > 0) object().setLocalPosition(moveTowards(at, place, speed * frameTime));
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
