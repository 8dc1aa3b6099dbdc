/*
 * Registers three components by name and, at the start, fetches the body of a `ball` and the
 * manager for the other two, null without a "/Main" object.
 */
#include "world/ball_games.h"

#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<ball> balls("Ball");
ComponentType<baseBall> baseballs("BaseBall");
ComponentType<Goal> hoops("Goal");

Ref<Main> manager() {
    ObjectRef found = find("/Main");
    return found ? found->get<Main>() : nullptr;
}
}  // namespace

void ball::onStart() { rb = object().get<Body>(); }
void baseBall::onStart() { main = manager(); }
void Goal::onStart() { main = manager(); }
