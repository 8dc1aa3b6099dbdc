// The walking mesh as a graph, on which path searches run. It links gates: the edges through which people walk from
// polygon to polygon.
#pragma once
#include <DetourNavMesh.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/maths.h"

namespace nav {
inline constexpr uint32_t nowhere = ~0u;

/// An edge that two polygons share. Left and right are seen by somebody who walks from `from` to `to`.
struct Gate {
    vec3 left, right;
    uint32_t from, to;
};

struct Place {  ///< a polygon of the mesh
    uint32_t firstGate = 0;
    uint16_t gates = 0, areas = 0;
    /// Places with equal numbers can reach each other; 0 is a table top or the like.
    uint32_t island = 0, openIsland = 0;
    uint32_t outward = nowhere;  ///< in a dead end, the gate that leads out
    uint16_t choices = 0;        ///< gates that don't lead into dead ends; 0 inside a dead end
    uint8_t reluctance = 1;      ///< factor by which each metre counts longer
    bool uneven = false;         ///< its surface is no plane: stairs, a mound
};

/// Walking distances from some ninety points, the signposts, to every gate. By the triangle inequality they tell a
/// search almost exactly how far a gate is from the goal, so that it hardly ever looks aside.
struct Signposts {
    uint32_t count = 0, gates = 0;
    std::vector<uint16_t> distances;  ///< in tenths of a metre, a row for each signpost
    // Worked out when the mesh is loaded:
    std::vector<uint16_t> overview;  ///< the same, a row for each gate: to choose among the signposts
    std::vector<vec3> middles;       ///< the middle of each gate
    std::vector<uint32_t> tiles;     ///< the first gate of each tile
    static constexpr uint16_t unknown = 0xFFFF;
};

class Graph {
public:
    std::vector<Place> places;
    std::vector<Gate> gates;

    /// Builds the graph from a mesh. Gates that existed when the signposts were set keep their distances; new ones use
    /// those of the nearest old gate. Small islands are left out, except ground that obstacles have cut off: `isGround`
    /// tells whether a point is ground without the obstacles.
    void read(const dtNavMesh& mesh, const std::function<bool(vec3)>& isGround = nullptr);
    void setSignposts(Signposts signposts);
    /// Uses the signposts of the same ground without obstacles. Call it before `read`.
    void borrowSignposts(const Graph& other) { posts_ = other.posts_; }
    static Signposts makeSignposts(const Graph& graph, uint32_t count);

    uint32_t placeOf(const dtNavMesh& mesh, dtPolyRef ref) const {
        return tileStart_[mesh.decodePolyIdTile(ref)] + mesh.decodePolyIdPoly(ref);
    }
    dtPolyRef refOf(const dtNavMesh& mesh, uint32_t place) const;

    /// Finds the gates from one place to another, in order. False if there is no way.
    bool search(uint32_t from, vec3 start, uint32_t to, vec3 goal, uint16_t areas, std::vector<uint32_t>& way);
    int looked = 0;  ///< how many gates the last search looked at

private:
    uint32_t beyond(uint32_t gate, uint32_t place) const {
        return gates[gate].from == place ? gates[gate].to : gates[gate].from;
    }
    /// True if a gate of this place leads into a dead end.
    bool isDeadEnd(uint32_t gate, uint32_t place) const { return places[beyond(gate, place)].outward == gate; }
    void findDeadEnds();
    struct Walk {  ///< the way from one gate to the next branch
        uint32_t side : 30;
        uint32_t areas : 2;  ///< all kinds of ground on the way
        float length;
    };
    // The steps of `read`
    void countPlaces(const dtNavMesh& mesh);
    struct Extent {
        float size;
        vec3 middle;
    };
    static float measure(const dtMeshTile& tile, int polygon, Place& place);
    void findGates(const dtNavMesh& mesh, const dtMeshTile& tile, int polygon, uint32_t me, bool turnsLeft);
    void sortGates();
    void findWalks();
    Walk walkOn(uint32_t from, uint32_t place, uint32_t gate) const;
    void findKnown();
    // The steps of `search`
    struct Bearings {  ///< to estimate distances: the rows of two signposts, and how far they are from the goal
        vec3 goal;
        const uint16_t *beyondGoal = nullptr, *beyondStart = nullptr;
        float goalFar = 0, goalNear = 0;
    };
    Bearings takeBearings(uint32_t from, uint32_t to, vec3 goal) const;
    float estimate(uint32_t gate, const Bearings& by) const;
    void beginRound();
    void reach(uint32_t side, uint32_t before, uint32_t walk, float cost, const Bearings& by);
    void trace(uint32_t from, std::vector<uint32_t>& way) const;

    /// Cost of the way from one gate of a place to another. Streets and water count three times as long, so that people
    /// cross them where it takes few steps. Seats count twenty times, so that nobody climbs over one on the way to
    /// somewhere else.
    float effort(uint32_t place, uint32_t from, uint32_t to) const;
    uint32_t goOn(uint32_t gate, uint32_t place) const;  ///< the other gate of a place that has two
    void pointTo(uint32_t goal);
    void findIslands(bool openOnly, const std::vector<Extent>& extents, const std::function<bool(vec3)>& isGround);
    std::vector<float> walkFrom(uint32_t gate) const;

    std::vector<vec3> middles_;
    std::vector<uint32_t> gatesOf_, tileStart_, gateStart_;
    /// The place that a gate leads into. `side` is twice the number of the gate, plus 1 if it is passed backwards.
    uint32_t placeAt(uint32_t side) const { return side & 1 ? gates[side / 2].from : gates[side / 2].to; }
    std::vector<Walk> walks_;
    std::vector<uint32_t> firstOf_;    ///< the gate with which each walk begins
    std::vector<uint32_t> walkStart_;  ///< the first walk for each side of a gate
    std::shared_ptr<const Signposts> posts_ = std::make_shared<Signposts>();
    std::vector<uint32_t> known_;  ///< for each gate, the one whose signpost distances it uses

    struct Step {
        float cost, rest;
        uint32_t before, walk, side, round;
    };
    struct Sign {  ///< shows the way from a place to the goal
        uint32_t round, gate;
        float length;
    };
    std::vector<Sign> signs_;
    struct Open {
        float total;
        uint32_t gate;
        float cost;
        bool operator<(const Open& other) const { return total > other.total; }
    };
    std::vector<Step> steps_;
    std::vector<Open> open_;
    uint32_t round_ = 0;
};
}  // namespace nav
