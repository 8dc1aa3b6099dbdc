// For studies: everything that the player might use, and a player who stands in front of it and presses buttons.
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
/// One of each kind of thing, seat, door and good, and the places with a name. With `wanted`, only those whose names
/// contain one of its words.
std::vector<Usable> everything(const Main& main, std::span<const std::string> wanted = {});

/// Starts a new game. Also works after "Try again", which recreates the world.
Ref<Main> begin();
/// Resets the player: standing, with these things and enough money.
void prepare(Character& player, const char* inHand, const char* onBack);

/// Turns the camera to the thing, so that it isn't at the edge of the picture.
void lookAt(const Character& player, vec3 thing);
/// Stands in front of the thing, or at the next place with room. Skips the first `passOver` places.
bool standBefore(Character& player, const Object& thing, int passOver = 0);
/// Walks up to the thing with the stick pushed until the prompt shows.
bool walkUpTo(Character& player, const Object& thing, int passOver, const std::string& prompt);

void tap(char letter);
/// Presses a button and waits for the effect. A walking player releases the stick only afterwards.
void press(char letter, bool walks);

/// The prompts on the screen: "(A)Sit down", "(L)Info" ...
std::set<std::string> buttonsOf(const Character& player);
/// Everything that a press may change about the player and the thing.
std::map<std::string, std::string> stateOf(Character& player, const Object& thing);
