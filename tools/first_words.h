#pragma once
#include <span>
#include <string>

class Main;

/// Lives through a school day. In each break the player walks up to one after the other and speaks to them, and a line
/// tells how long that took. Words may name a device, "gamepad", "keys" or "finger", and a weekday (0 is Monday); with
/// "all" it tells of each talk, and with "boy" it lives as one.
void sayFirstWords(Main& main, std::span<const std::string> words);
