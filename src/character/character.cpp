#include "character/character.h"

#include "core/main_manager.h"

static ComponentType<Character> type("Character");

void Character::onCreate() {}

Ref<Character> person(int slot) {
    return slot >= 0 && slot < int(Main::chcc.size()) ? Main::chcc[size_t(slot)] : nullptr;
}
