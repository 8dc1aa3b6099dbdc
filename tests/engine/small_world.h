// A world of boxes and balls for tests.
#pragma once
#include "engine/engine.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "passing.h"

constexpr auto frames = Passing::frames;

// Returns the collider, from which object() leads back to the new object.
inline Ref<Collider> box(const char* name, vec3 at, vec3 size, Layer layer = Layer::standard, bool trigger = false) {
    ObjectRef object = createObject(name);
    object->setLayer(layer);
    object->setPosition(at);
    auto collider = object->add<Collider>();
    collider->size = size;
    collider->trigger = trigger;
    return collider;
}
// Puts the radius, not the diameter, into all three sizes. Its default layer differs from that of
// box().
inline Ref<Collider> ball(const char* name, vec3 at, float radius, Layer layer = Layer::item) {
    auto collider = box(name, at, vec3(radius), layer);
    collider->shape = Collider::Shape::sphere;
    return collider;
}
inline Ref<Body> bodyOf(Ref<Collider> collider, bool kinematic = false) {
    auto body = collider->object().add<Body>();
    body->kinematic = kinematic;
    return body;
}
// Declare it before making objects. The engine then stops at the end of the scope, even if a test
// is left early.
struct World {
    World() { Engine::start({Settings::Mode::headless}); }
    ~World() { Engine::stop(); }
};
