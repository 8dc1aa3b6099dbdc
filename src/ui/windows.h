// Open and closed panels.
#pragma once
#include <string>
#include <string_view>

#include "engine/scene/component.h"

class Main;

ObjectRef panelNamed(std::string_view name);
bool isOpen(std::string_view panel);
/// For buttons that open a window, or close it if it is open. True if it was opened.
bool toggleWindow(Main& main, std::string_view panel);
/// Closes all windows and returns to the game.
void closeWindows(Main& main);
/// Fades out the "Flash" or "Dark" cover over the game's picture.
Routine<> thinAway(std::string cover, float seconds);
