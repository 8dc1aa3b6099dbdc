// What is on show over the running game.
#pragma once
class Main;

/// All icons at the top right: whoever walks on has no use for them.
void showIcons(Main& main, bool on);
/// The buttons that take the camera near and far: whoever dances has them.
void showZoom(bool on);
