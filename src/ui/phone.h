// Who has come because the player called it by phone.
#pragma once
#include "engine/scene/object.h"

class Character;

/// There now, until it goes or comes along; the last one of several.
Ref<Character> phoneGuest();
