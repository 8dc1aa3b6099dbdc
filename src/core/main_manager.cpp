/*
 * Registers the game manager as a component named "Main".
 */
#include "core/main_manager.h"

#include "engine/scene/object.h"

static ComponentType<Main> type("Main");

void Main::onCreate() {}
void Main::onStart() {}
