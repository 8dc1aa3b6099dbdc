// Tending a body: kneeling beside it, and healing or burying it.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// A fallen officer in sight without anybody tending them.
Ref<Character> fallenComrade(Character& officer);
Routine<> helpComrade(Character& officer, Character& body);
