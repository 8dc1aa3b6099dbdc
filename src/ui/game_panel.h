// What is on show over the running game.
#pragma once
#include <string>

class Main;

/// All icons at the top right: whoever walks on has no use for them.
void showIcons(Main& main, bool on);
/// The buttons that take the camera near and far: whoever dances has them.
void showZoom(bool on);
/// Is this what the question mark has told last?
bool isAdvice(const std::string& line);
