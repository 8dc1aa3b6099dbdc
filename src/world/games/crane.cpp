#include "world/games/crane.h"

#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/object.h"

namespace {
ComponentType<CrawTrigger> claws("CrawTrigger");
ComponentType<toy> toys("Toy");
}  // namespace

void CrawTrigger::onStart() {
    craw = object().parent();
    if (!craw) return;
    RightCraw = craw->childNamed("RightCraw");
    LeftCraw = craw->childNamed("LeftCraw");
    joint = object().get<Joint>();
    if (joint) joint->connect(nullptr);
    resetCraw();
}

void CrawTrigger::resetCraw() {
    craw->setLocalPosition({0.4f, 1.4f, 0.4f});
    for (ObjectRef arm : {RightCraw, LeftCraw})
        if (arm) arm->setLocalRotation(quat(1, 0, 0, 0));
}

void toy::onStart() {
    rb = object().get<Body>();
    anim = object().get<Animator>();
}
