// The picture of a frame: window, offscreen buffer, or nothing at all.
#pragma once
#include <string>
#include <vector>

#include "engine/base/maths.h"

namespace screen {
/// Window pixels. Headless runs have a size too: the layout of widgets follows it.
vec2 size();
/// Share of the window's pixels that the world is drawn with, 0.25..1; widgets stay sharp. Where `enough` of them would
/// do, the others are drawn as long as no frame comes late for them.
void setSharpness(float share, float enough = 1);
/// Does a processor play graphics card? Every pixel counts then.
bool byProcessor();
/// Does that share go down, and up again, with the time that frames take? On where there is a window; pictures that are
/// taken without one are always the same.
void keepPace(bool on);
void setOutline(bool on);
/// Whatever moves throws a shadow, and wet streets and polished floors show the world. Without, there is a dark spot
/// where one stands, and wet streets show the sky alone. The world that stands still has its shadows either way.
void setShadows(bool on);
/// The world's shadows have sharper edges, for which a card needs 75 MB more.
void setFineShadows(bool on);
void setSmoothing(bool on);
void setLooseHair(bool moves);
/// Written after this frame has been drawn, on a thread of its own.
void savePicture(const std::string& path);
/// As `savePicture`, of the world alone: no widgets, no names.
void savePhotograph(const std::string& path);
/// As the player sees it, with a channel for alpha, as other programs expect of screenshots.
void saveScreenshot(const std::string& path);
void finishPictures();
/// Waits for it. False when the disk was full, or nothing is drawn.
bool isSaved(const std::string& path);
/// Parts of the screen that a notch or round corners cover, in pixels: left, top, right, bottom. Widgets keep clear of
/// them; the world is seen up to the edge.
vec4 safeArea();
/// A phone lies on its left side or on its right one; what was left is right then.
void setTurned(bool right);

/// Of the last frame.
struct Cost {
    int draws, triangles, people, across;  ///< the last: points that the world was drawn with
    double milliseconds;                   ///< in which the picture was ordered; the card may still be at work
    double card;  ///< milliseconds for which a graphics card drew the world, some frames ago; 0 while nobody knows
};
const Cost& cost();
long framesDrawn();  ///< since the start; a slow display draws fewer than the game takes
/// Where the time goes. While this is on, each painter's work is waited for, and the whole takes longer than it would.
void measureParts(bool on);
struct Part {
    std::string painter, step;
    double milliseconds;  ///< of all processors, since it was switched on
};
const std::vector<Part>& parts();

void start();
bool works();  ///< false when there is no window or no graphics; headless runs need none
void draw();   ///< for the frame loop
void stop();
}  // namespace screen
