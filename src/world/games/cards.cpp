/*
 * Defines the component type object for trump, named "Trump".
 */
#include "world/games/cards.h"

#include "engine/scene/object.h"

static ComponentType<trump> cards("Trump");
