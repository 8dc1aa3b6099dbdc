#pragma once
#include <span>
#include <string>

class Main;

/// Lives through a school day. In each break the player speaks to one person after another, and a line tells how long
/// they took to answer. Words may name a device ("gamepad", "keys", "finger") and a weekday (0 is Monday); "all"
/// reports each talk, and "boy" plays as a boy.
void sayFirstWords(Main& main, std::span<const std::string> words);
