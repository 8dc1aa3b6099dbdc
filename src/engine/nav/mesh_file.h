// The content of a `.nav` file: tiles, signposts, and the ground from which the tiles were built, to build them again
// with obstacles.
#pragma once
#include "engine/nav/graph.h"
#include "engine/nav/ground.h"

namespace nav {
struct Tile {
    int x, z;
    Bytes data;
};

struct MeshFile {
    uint64_t fingerprint = 0;
    vec3 origin{0};
    Ground ground;
    std::vector<Tile> tiles;
    Signposts signposts;

    Bytes write() const;
    bool read(const Bytes& bytes);  ///< false when it is damaged or of another version
};

struct FreeMesh {
    void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
};
using MeshHandle = std::unique_ptr<dtNavMesh, FreeMesh>;
/// Joins the tiles to a mesh. The mesh uses their data in place, so they must outlive it.
MeshHandle joinTiles(std::vector<Tile>& tiles, vec3 origin);
}  // namespace nav
