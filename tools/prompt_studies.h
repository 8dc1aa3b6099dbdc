// What the screen offers under other circumstances. Words are parts of names: only those things are tried.
#pragma once
#include <span>
#include <string>

class Character;
class Main;

/// Stands before each thing alone, then with three friends and a sweetheart, and prints what the friends take away.
void withFriends(const Main& main, std::span<const std::string> wanted, const char* inHand);
/// Walks up to each thing from several sides, stops as soon as (A) does anything, and watches whether it goes on to do
/// that: a thumb needs a moment.
void arrive(const Main& main, std::span<const std::string> wanted);
/// Each prompt once: what has become of everything when its button is pressed three times in a row.
void pressThrice(const Main& main, std::span<const std::string> wanted);
/// What it takes to find out what can be done, among 30 loose things and among 3,000.
void cost(Character& player);
