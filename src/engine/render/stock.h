// The inner data of things.h: the batches, and the two buffers that they share.
#pragma once
#include <map>

#include "engine/render/hidden.h"
#include "engine/render/points.h"

namespace stock {
struct Batch;
struct Piece {
    uint32_t first, count;  ///< corners within the batch
    uint8_t list;
};
struct Thing {
    Renderer* renderer = nullptr;
    MeshRef mesh;            ///< its renderer's mesh, or one room of it
    int next = -1;           ///< number of the thing that is the next room of the same mesh; -1: there is none
    Batch* batch = nullptr;  ///< null: it moves, and is written anew each frame
    std::vector<Piece> pieces;
    vec3 middle{0};
    float radius = 0, reach = 0;
    size_t looks = 0;  ///< what `looksOf` gave when its batch was built
    double movedAt = 0;
    bool near = true;                ///< near enough to the camera to be drawn
    bool moves = false;              ///< it has moved before, so it has a batch apart from things that never do
    const Mesh* outlined = nullptr;  ///< the mesh to which `outline` belongs
    painting::Boxes outline{};       ///< the shape of the soft shadow that it casts while it moves
};

struct Batch {
    std::vector<int> things;
    std::array<uint32_t, listCount + 1> from{};  ///< first corner of each list; the last is how many there are
    size_t gone = 0;                             ///< corners of things that have left since it was built
    uint32_t pointAt = 0, points = 0, cornerAt = 0;
    vec3 low{0}, high{0};
    float reach = 0;
    bool casts = true, stale = false;
    bool watched = false;                  ///< a component wants to know when one of its things is drawn
    bool shown = false, wasShown = false;  ///< drawn by any view of this frame, and of the last one
    Sight sight;
};

/// Room in a buffer, handed out in ranges.
class Room {
public:
    uint32_t take(uint32_t count);
    void giveBack(uint32_t at, uint32_t count);
    uint32_t end = 0;

private:
    std::map<uint32_t, uint32_t> free_;
};

/// A buffer that keeps its content when it grows.
struct Store {
    GLuint name = 0;
    size_t bytes = 0;
    bool fit(size_t wanted);  ///< true when it had to grow
    void write(size_t at, const void* data, size_t count) const;
};

/// All that is drawn without bones.
struct Stock {
    std::vector<Thing> things;
    std::vector<int> unused, loose;
    std::vector<int> darkening;  ///< things that darken the ground below them, even at rest
    /// By square, storey, distance, and whether things cast shadows or have moved.
    std::map<std::array<int, 5>, Batch> batches;
    std::vector<Batch*> order;
    Room pointRoom, cornerRoom;
    Store points, corners;
    GLuint standing = 0, moving = 0;
    gl::Stream movingPoints, movingCorners;
    Points scratch, moved;
    std::array<uint32_t, listCount + 1> movedFrom{};
    std::vector<uint32_t> movedCorners;
    struct Pictured {
        const Material* material;
        uint32_t from, count;
    };
    std::vector<Pictured> pictured;  ///< things that show a texture of their own
    int version = 0;
    float shore = -1e6f;

    // What the current view sees.
    float detail = 1e9f;  ///< metres beyond which fine things are left out
    std::vector<std::pair<float, const Batch*>> seen;
    std::vector<hidden::Box> boxes;
    std::vector<GLsizei> counts;
    std::vector<const void*> offsets;
    std::vector<GLint> bases;
};
extern Stock all;

/// Number of the list that has this surface at this fineness. The lists of a surface go from fine to wide.
inline size_t listOf(Surface surface, size_t fine = 0) { return size_t(surface) * Mesh::finenesses + fine; }

/// Fineness of the narrowest triangles that are worth drawing at a distance. `detail`: metres beyond which narrow
/// things are left out.
inline size_t finenessAt(float away, float detail) {
    return away < detail * 0.5f ? 0 : away < detail ? 1 : away < detail * 3.5f ? 2 : 3;
}

/// Describes to the bound vertex array how a `Point` lies in its buffer.
void describePoints();
/// Distance up to which a thing of this size is worth drawing; 0: any distance.
float reachOf(const Renderer& r, float radius);
void place(Thing& t);
/// A hash of how its materials look.
size_t looksOf(const Renderer& r);
int newThing();
/// Takes a thing with all its rooms out of their batches, and makes it one piece again.
void gather(int number);
/// Puts a thing, room by room, into the batches where it stands.
void settle(int number);
/// Builds the batches again whose things have changed.
void buildStale();
}  // namespace stock
