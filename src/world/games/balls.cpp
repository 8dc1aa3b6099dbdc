#include "world/games/balls.h"

#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<ball> balls("Ball");
ComponentType<baseBall> baseballs("BaseBall");
ComponentType<Goal> hoops("Goal");
}  // namespace

void ball::onStart() { rb = object().get<Body>(); }
void baseBall::onStart() { main = gameManager(); }
void Goal::onStart() { main = gameManager(); }
