// What a thing is, told by what its object is called; and the numbers by which people know what they hold.
#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/scene/object.h"

/// Is there something, and is it one of these?
bool isCalled(const ObjectRef& thing, std::initializer_list<const char*> names);

/// Can it be carried away? The rest is used where it stands.
bool isLoose(const Object& thing);
/// What people call it, in the language in use.
std::string thingName(const ObjectRef& thing);
std::string thingName(const std::string& kind);

/// Stored models below "foods/" that no table names. They are eaten and held like the rest.
std::vector<std::string> furtherFoods();

/// -1 for a thing that nobody can hold. `from` 100 leaves out foods, 200 also weapons: a toy chair is a chair.
int itemCode(std::string_view name, int from = 0);
