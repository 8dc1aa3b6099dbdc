// Whoever sees to a body kneels beside it, and heals or buries it.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// An officer in sight who has fallen, and to whom nobody sees yet.
Ref<Character> fallenComrade(Character& officer);
Routine<> helpComrade(Character& officer, Character& body);
