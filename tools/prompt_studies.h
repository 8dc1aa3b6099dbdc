// Studies of prompts in special situations. `wanted`: parts of names; only those things are tried.
#pragma once
#include <span>
#include <string>

class Character;
class Main;

/// Stands in front of each thing alone, then with three friends and a sweetheart, and prints which prompts disappear.
void withFriends(const Main& main, std::span<const std::string> wanted, const char* inHand);
/// Walks up to each thing from several sides, stops as soon as (A) has a prompt, and checks that the prompt stays: a
/// thumb needs a moment.
void arrive(const Main& main, std::span<const std::string> wanted);
/// Presses the button of each prompt three times in a row, and prints what has become of the thing.
void pressThrice(const Main& main, std::span<const std::string> wanted);
/// Measures how long it takes to find the available actions, among 30 loose things and among 3,000.
void cost(Character& player);
