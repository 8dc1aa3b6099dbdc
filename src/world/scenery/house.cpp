#include "world/scenery/house.h"

#include "engine/scene/object.h"

static ComponentType<house> houses("House");
