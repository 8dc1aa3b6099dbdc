// A choice from a short list: `isOneOf(thing.name(), {"Chair", "bathChair"})`.
#pragma once
#include <algorithm>
#include <initializer_list>

template <class Value, class Option>
bool isOneOf(const Value& value, std::initializer_list<Option> options) {
    return std::any_of(options.begin(), options.end(), [&](const Option& option) { return value == option; });
}
