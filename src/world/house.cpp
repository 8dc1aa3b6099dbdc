/*
 * Registers house as a component type under the name "House".
 */
#include "world/house.h"

#include "engine/scene/object.h"

static ComponentType<house> houses("House");
