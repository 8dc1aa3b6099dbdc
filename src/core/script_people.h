// Scripts name people by their numbers.
#pragma once
#include <cstdlib>

#include "character/character.h"
#include "engine/script/script.h"

/// Nothing if the line has no such word.
inline Ref<Character> named(const script::Words& words, size_t place) {
    return words.size() > place ? person(std::atoi(words[place].c_str())) : nullptr;
}
