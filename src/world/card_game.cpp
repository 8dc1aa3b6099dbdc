/*
 * Registers the component `trump` under the name "Trump".
 */
#include "world/card_game.h"

#include "engine/scene/object.h"

static ComponentType<trump> cards("Trump");
