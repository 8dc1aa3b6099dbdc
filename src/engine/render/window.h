// The game's window on the desktop.
#pragma once
struct SDL_Window;

namespace window {
/// As large as there is room for, or the whole screen when it was that last. None, with a reported reason, where it
/// can't be opened.
SDL_Window* open();
/// Once there is a picture in it.
void show();
/// From the desktop to the whole screen, and back. The next start begins the same way.
void switchFullScreen();
}  // namespace window
