#pragma once
#include <string>

class Main;

/// Lives through a school day. In each break the player walks up to one after the other and speaks to them, and a line
/// tells how long that took; "one by one" tells it of each. By "gamepad", "keys" or "finger".
void sayFirstWords(Main& main, const std::string& device, bool oneByOne);
