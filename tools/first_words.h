#pragma once
#include <string>

class Main;

/// Lives through a school day. In each break the player walks up to one after the other and speaks to them, and a line
/// tells how long that took; "one by one" tells it of each. By "gamepad", "keys" or "finger".
struct FirstWords {
    std::string device = "gamepad";
    bool oneByOne = false, asBoy = false;
    int weekday = 0;  ///< 0 is Monday
};
void sayFirstWords(Main& main, const FirstWords& how);
