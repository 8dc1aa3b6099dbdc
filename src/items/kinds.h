// What a thing is, told by the name of its object, and the number each kind of thing has.
#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/scene/object.h"

/// Is `thing` set, and is its object's name one of `names`?
bool isCalled(const ObjectRef& thing, std::initializer_list<const char*> names);

/// Can this thing be carried away? Other things are used where they stand.
bool isLoose(const Object& thing);
/// The name shown to the player, in the chosen language.
std::string thingName(const ObjectRef& thing);
std::string thingName(const std::string& kind);

/// The stored models in "foods/" that no table names. People eat and hold them like other food.
std::vector<std::string> furtherFoods();

/// The number of a kind of thing, or -1 for one that nobody can hold. Numbers below `from` are left out: 100 leaves out
/// foods, 200 weapons too.
int itemCode(std::string_view name, int from = 0);
