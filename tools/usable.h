// For studies: everything that the player might use, and the player who stands before it and presses buttons.
#pragma once
#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "core/main_manager.h"

struct Usable {
    std::string name;
    ObjectRef thing;
};
/// One of each kind: things, seats, doors and goods, and the places that have only a name. With words, those whose name
/// has one of them.
std::vector<Usable> everything(const Main& main, std::span<const std::string> wanted = {});

/// A new game; also after "Try again", which makes the world anew.
Ref<Main> begin();
/// As before: on its feet, with these things and enough money.
void prepare(Character& player, const char* inHand, const char* onBack);

/// Looks for the thing, or it would stand at the rim of the picture.
void lookAt(const Character& player, vec3 thing);
/// In front of it, or wherever one can stand near by; the first places are passed over.
bool standBefore(Character& player, const Object& thing, int passOver = 0);
/// The same, from some steps away and with the thumb on the stick, until the prompt shows.
bool walkUpTo(Character& player, const Object& thing, int passOver, const std::string& prompt);

void tap(char letter);
/// And waits for what comes of it. Whoever walks lets go of the stick only then.
void press(char letter, bool walks);

/// "(A)Sit down", "(L)Info" ...
std::set<std::string> buttonsOf(const Character& player);
/// All that a press may change, for the player and the thing.
std::map<std::string, std::string> stateOf(Character& player, const Object& thing);
