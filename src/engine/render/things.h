// Draws everything without bones. Things that stand still are kept on the graphics card in batches, sorted by surface:
// one for each square of 25 or 12.5 m, and for each distance up to which they are drawn. Things that move are written
// anew each frame. A surface is drawn with one or two calls, however many things are seen.
#pragma once
#include "engine/render/mesh.h"
#include "engine/render/painting.h"

struct Material;

namespace things {
void start();
/// Takes note of what was added, removed, moved or changed its looks since the last frame.
void update();
void remove(int thing);

/// Chooses what a view sees. `draw` then draws it.
void choose(const View& view);
/// Draws the surfaces from `first` up to, but without, `end`, in batches between `from` and `to` metres away. Things
/// that move are only drawn if `from` is negative.
void draw(Surface first, Surface end, float from = -1, float to = 1e9f);
/// Draws surfaces more than `from` metres away, but only their wide triangles, which hide most.
void drawLarge(Surface first, Surface end, float from);
/// Draws some triangle, to try out a shader program.
void drawOne();
bool has(Surface surface);  ///< true if the current view has any of it
/// Call it after the solid things of a view were drawn: tests which of them are hidden.
void testHidden(const View& view);
/// Call it after all views: tells renderers whether they were drawn.
void noteDrawn();
/// Draws what shows a texture (boards, screens), one by one.
void drawPictured(void (*bind)(const Material& material));
/// What stands still and throws shadows, batch by batch, so that the work can be spread over frames.
size_t batches();
/// False if the view doesn't see this batch, or the batch has none of these surfaces.
bool drawBatch(size_t batch, const View& view, Surface first, Surface end);

/// Changes whenever something large that stands still came or went.
int version();
/// The box round everything that stands still, without the sea and the hills beyond.
void bounds(vec3& low, vec3& high);
/// Triangles of one surface that stand still: glass, through which daylight falls into rooms, and lamps.
struct Pane {
    vec3 middle, normal;
    float area;
    uint32_t rgb;
};
std::vector<Pane> panes(Surface surface);
/// Height of the level ground or floor below a point that can mirror: planks, tiles, asphalt; `otherwise` when there is
/// none within 4 m.
float floorBelow(vec3 point, float otherwise);
/// Where the sea begins: the northern edge of all that is painted as sea.
float shore();
}  // namespace things
