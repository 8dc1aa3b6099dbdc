// The game's window on the desktop.
#pragma once
struct SDL_Window;

namespace window {
/// Opens the window: as large as there is room for, or on the whole screen if it was there last time. Null if it can't
/// be opened; the reason is reported.
SDL_Window* open();
/// Shows the window, once there is a picture in it.
void show();
/// Switches between a window and the whole screen. The next start begins the same way.
void switchFullScreen();
}  // namespace window
