#include "world/props.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"

namespace {
ComponentType<getAttacked> flung("GetAttacked");
ComponentType<rotate> turning("Rotate");
ComponentType<Obstacle> obstacles("Obstacle");
ComponentType<Obstacle1> quietObstacles("Obstacle1");

struct Push {
    const char* vehicle;
    float strength;
};
constexpr Push pushes[] = {{"mountine_bike2", 20}, {"Vespa", 150},   {"Jeep", 200}, {"Bike", 160},
                           {"Car", 200},           {"OpenCar", 200}, {"KS750", 180}};

constexpr float stops = 1.2f;  // seconds

/// Whoever of the people bumped into something; none for the player.
Ref<Character> passerBy(const Touch& touch) {
    ObjectRef visitor = touch.otherObject ? touch.otherObject->root() : nullptr;
    return visitor && visitor->name() == "npc" ? visitor->get<Character>() : nullptr;
}

Routine<> goRound(Ref<Character> who) {
    co_await seconds(stops);
    if (!who) co_return;
    who->calcPath();
    who->wait = false;
}
}  // namespace

void getAttacked::onStart() { rb = object().get<Body>(); }

void getAttacked::onTouch(const Touch& touch) {
    Ref<Character> player = person(2);
    if (!rb || !touch.otherObject || !player || !player->isMobile) return;
    for (const Push& push : pushes)
        if (touch.otherObject->name() == push.vehicle) {
            const vec3 away = normalized(object().position() - touch.otherObject->position());
            rb->push(away * push.strength * std::min(0.25f * player->speed, 2.5f));
        }
}

void rotate::onPhysicsStep() {
    angle += 70 * physicsTime;
    object().setRotation(yaw(angle));
}

void Obstacle::onTouch(const Touch& touch) {
    Ref<Character> who = passerBy(touch);
    if (!who) return;
    if (!who->isDead && !who->zomFlag)
        who->showTalkText(chance(0.5f) ? words("通して！", "Let me pass!") : words("通れない！", "It's in the way!"));
    if (Ref<Body> body = object().get<Body>()) body->setKinematic(true);
    if (timeNow() > closedUntil_) {
        constexpr float lasts = stops + 10;
        closedUntil_ = timeNow() + lasts;
        nav::addObstacle(object().position() + vec3(0, 0.8f, 0), vec3(0.8f, 1.6f, 0.8f), yawOf(object().forward()),
                         lasts);
    }
    who->wait = true;
    start(goRound(who));
}

void Obstacle1::onTouch(const Touch& touch) {
    Ref<Character> who = passerBy(touch);
    if (!who) return;
    who->wait = true;
    start(goRound(who));
}
