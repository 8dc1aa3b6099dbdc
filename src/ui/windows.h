// Which panels are open.
#pragma once
#include <string>
#include <string_view>

#include "engine/scene/component.h"

class Main;

ObjectRef panelNamed(std::string_view name);
bool isOpen(std::string_view panel);
/// A button that opens a window, or closes the one that is open. True when it opened.
bool toggleWindow(Main& main, std::string_view panel);
/// Back to the game.
void closeWindows(Main& main);
/// What covers the game's whole picture, "Flash" or "Dark", thins away from it.
Routine<> thinAway(std::string cover, float seconds);
