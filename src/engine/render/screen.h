// The picture of a frame: window, offscreen buffer, or nothing at all.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"

namespace screen {
/// Window pixels. Headless runs have a size too: the layout of widgets follows it.
vec2 size();
/// Resolution of the world as a share of the window's, 0.25..1; widgets stay sharp. If frames come late, it sinks to
/// `enough`.
void setSharpness(float share, float enough = 1);
/// True if the processor draws, because there is no graphics card. Every pixel counts then.
bool byProcessor();
/// Lets the resolution follow the frame rate. On by default where there is a window. Off without one, so that pictures
/// are always the same.
void keepPace(bool on);
void setOutline(bool on);
/// On: people and things that move cast a shadow, and wet streets and polished floors reflect the world. Off: they have
/// a dark spot below them, and wet streets reflect the sky alone. Things that stand still always cast their shadows.
void setShadows(bool on);
/// Gives the shadows of things that stand still sharper edges, which takes 75 MB more on a graphics card.
void setFineShadows(bool on);
void setSmoothing(bool on);
void setLooseHair(bool moves);
/// Saves a picture after this frame has been drawn. Another thread writes it.
void savePicture(const std::string& path);
/// Like `savePicture`, but only the world: no widgets, no names.
void savePhotograph(const std::string& path);
/// Saves what the player sees, with an alpha channel, as other programs expect of screenshots.
void saveScreenshot(const std::string& path);
void finishPictures();
/// Waits until a picture is written. False if the disk was full, or nothing is drawn.
bool isSaved(const std::string& path);
/// Parts of the screen that a notch or round corners cover, in pixels: left, top, right, bottom. Widgets keep clear of
/// them; the world is seen up to the edge.
vec4 safeArea();
/// Tells that a phone lies on its right side, or on its left one. On the right one, `safeArea` exchanges left and
/// right.
void setTurned(bool right);

/// What the last frame cost.
struct Cost {
    int draws, triangles, people, across;  ///< `across`: width in pixels at which the world was drawn
    double milliseconds;                   ///< for giving the orders; the card may still be drawing
    /// Milliseconds that the graphics card took to draw the world, some frames ago. 0 while that isn't known.
    double card;
};
const Cost& cost();
long framesDrawn();  ///< since the start; a slow display draws fewer than the game has
/// Measures the time of each painter. While this is on, every step is waited for, so frames take longer.
void measureParts(bool on);
struct Part {
    std::string painter, step;
    double milliseconds;  ///< of all processor cores, since measuring began
};
const std::vector<Part>& parts();

void start();
bool works();  ///< false when there is no window or no graphics; headless runs need none
void draw();   ///< for the frame loop
void stop();
}  // namespace screen
