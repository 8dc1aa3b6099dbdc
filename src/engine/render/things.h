// Everything without bones that is drawn, on the graphics card. What stands still is kept in batches, one for each
// square of 50 m and reach, sorted by surface; what moves is written anew each frame. A surface is drawn with one or
// two calls, however many things are seen.
#pragma once
#include "engine/render/mesh.h"
#include "engine/render/painting.h"

struct Material;

namespace things {
void start();
/// Takes note of who came, went, moved or changed its looks since the last frame.
void update();
void remove(int thing);

/// Chooses what a view sees; `draw` then draws that.
void choose(const View& view);
/// Surfaces `first` up to, but without, `end`: of batches beyond `from` metres, as far as `to`. What moves counts as
/// near.
void draw(Surface first, Surface end, float from = -1, float to = 1e9f);
/// Draws surfaces beyond `from` metres, of wide triangles alone: these hide most.
void drawLarge(Surface first, Surface end, float from);
/// Some triangle, for trying out a program.
void drawOne();
bool has(Surface surface);  ///< is any of it chosen?
/// After the solid things of a view: finds out which of them nobody can see.
void testHidden(const View& view);
/// After all views: tells renderers whether they were seen.
void noteDrawn();
/// Draws what shows a texture (boards, screens), one by one.
void drawPictured(void (*bind)(const Material& material));
/// What stands still and throws shadows, batch by batch, so that the work can be spread over frames.
size_t batches();
/// False when this batch is not in the view or has none of these surfaces.
bool drawBatch(size_t batch, const View& view, Surface first, Surface end);

/// Changes whenever something large that stands still came or went.
int version();
/// The box round everything that stands still and has an end.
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
