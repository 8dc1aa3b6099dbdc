#include "engine/nav/navigation.h"

#include <DetourNavMeshQuery.h>

#include <algorithm>
#include <deque>
#include <filesystem>
#include <fstream>
#include <future>
#include <tuple>

#include "engine/base/lines.h"
#include "engine/base/random.h"
#include "engine/nav/mesh_file.h"
#include "engine/nav/straighten.h"
#include "engine/scene/scene.h"

namespace nav {
namespace {
constexpr float startReach = 2;  ///< metres off the mesh from which a walk may start: people sit between desks
constexpr float goalReach = 1;   ///< metres off the mesh at which a goal can still be reached
constexpr long rebuildFrames = 15;

struct Obstacle {
    int number;
    Solid solid;
    double until;
    int since = 0;  ///< number of the first surface that includes it; 0 while none does
};

struct FreeQuery {
    void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
};

/// A walking mesh, with what path searches on it need.
struct Surface {
    std::vector<Solid> obstacles;  ///< that its mesh includes
    std::vector<Tile> tiles;
    MeshHandle mesh;
    std::unique_ptr<dtNavMeshQuery, FreeQuery> query;
    Graph graph;
    std::vector<uint32_t> way;
};

/// A tile built with obstacles on it. It is kept, because obstacles come back to the same places all the time, and
/// building a tile takes long.
struct BuiltTile {
    std::vector<Solid> obstacles;
    Bytes data;
};

/// The walkable ground of a scene. When its obstacles change, another thread builds a new surface.
struct Land {
    MeshFile file;
    /// The last versions of each tile; only the thread of `work` touches them.
    std::vector<std::deque<BuiltTile>> built;
    std::shared_ptr<Surface> surface;
    /// The last surface, which fits again when a new obstacle leaves, or an old one comes back.
    std::shared_ptr<Surface> before;
    std::shared_ptr<const Surface> bare;  ///< the surface without obstacles
    std::vector<Obstacle> obstacles;
    bool changed = false;
    int surfaces = 0;  ///< how many surfaces it has had
    std::future<std::shared_ptr<Surface>> work;
    long workDue = 0;
    int lastHeeded = 0;  ///< number of the newest obstacle that `work` includes

    ~Land() {
        if (work.valid()) work.wait();
    }
};
std::unique_ptr<Land>& land() {
    static auto* current = new std::unique_ptr<Land>;
    return *current;
}

struct Spot {
    uint32_t place = nowhere;
    dtPolyRef ref = 0;
    vec3 point{0};
    float distance = 1e9f;
    explicit operator bool() const { return place != nowhere; }
};

/// Finds the nearest point of all places that `fits` accepts.
template <class Fits>
struct Nearest final : dtPolyQuery {
    const Surface& surface;
    vec3 centre;
    Fits fits;
    Spot best;
    Nearest(const Surface& s, vec3 centre, Fits fits) : surface(s), centre(centre), fits(fits) {}
    void process(const dtMeshTile*, dtPoly**, dtPolyRef* refs, int count) override {
        for (int i = 0; i < count; i++) {
            uint32_t place = surface.graph.placeOf(*surface.mesh, refs[i]);
            if (!fits(surface.graph.places[place])) continue;
            vec3 point;
            bool over = false;
            if (dtStatusFailed(surface.query->closestPointOnPoly(refs[i], &centre.x, &point.x, &over))) continue;
            if (!over) surface.query->closestPointOnPolyBoundary(refs[i], &centre.x, &point.x);
            float distance =
                over ? std::max(0.f, std::abs(point.y - centre.y) - stepHeight) : glm::distance(point, centre);
            if (distance < best.distance) best = {place, refs[i], point, distance};
        }
    }
};

const dtQueryFilter& everything() {
    static const dtQueryFilter filter;
    return filter;
}

template <class Fits>
Spot locate(const Surface& surface, vec3 point, float reach, Fits fits) {
    Nearest search(surface, point, fits);
    for (float wide = 0.05f;; wide *= wide < 1 ? 5 : 2) {  // a small box first: most points lie on the mesh
        wide = std::min(wide, reach);
        vec3 half(wide, std::max(wide, 0.5f), wide);
        surface.query->queryPolygons(&point.x, &half.x, &everything(), &search);
        if (wide >= reach || search.best.distance <= wide) break;
    }
    return search.best.distance <= reach ? search.best : Spot();
}

uint32_t islandOf(const Place& place, uint16_t areas) { return areas == open ? place.openIsland : place.island; }

// Conditions for `locate`: places in some areas, or only those of them that can be reached from `start` through `ways`.
auto placesIn(uint16_t areas) {
    return [=](const Place& p) { return (p.areas & areas) != 0; };
}
auto placesFrom(const Place& start, uint16_t ways, uint16_t areas) {
    return
        [=, island = islandOf(start, ways)](const Place& p) { return p.areas & areas && islandOf(p, ways) == island; };
}

/// Start and goal of a walk on the mesh.
struct Ends {
    Spot start, goal;
    uint16_t areas = 0;
    bool reachable = false;
};

Ends findEnds(const Surface& surface, vec3 from, vec3 to, uint16_t areas) {
    Ends ends;
    ends.start = locate(surface, from, startReach, placesIn(all));
    if (!ends.start) return ends;
    const Place& start = surface.graph.places[ends.start.place];
    ends.areas = start.areas & areas ? areas : uint16_t(all);  // somebody who stands in the water may wade out of it
    const auto reachable = placesFrom(start, ends.areas, areas);
    ends.goal = locate(surface, to, goalReach, placesIn(all));
    if (ends.goal && !reachable(surface.graph.places[ends.goal.place])) {
        // The ground nearest to the goal can't be reached. If the goal lies right on it, only reachable ground next to
        // it counts: behind a wall, that would be farther away.
        bool onTheMesh = ends.goal.distance < bodyRadius;
        ends.goal = locate(surface, to, onTheMesh ? 0.1f : goalReach, reachable);
    }
    ends.reachable = bool(ends.goal);
    return ends;
}

void findNearestEnd(const Surface& surface, vec3 to, Ends& ends, uint16_t areas) {
    constexpr float anywhere = 5000;
    const Place& start = surface.graph.places[ends.start.place];
    ends.goal = locate(surface, to, anywhere, placesFrom(start, ends.areas, areas));
    if (!ends.goal) ends.goal = ends.start;
}

/// Where a straight walk ends.
vec3 walkFrom(const Surface& l, const Spot& start, vec3 to, uint16_t areas) {
    dtQueryFilter filter;
    filter.setIncludeFlags(areas);
    dtRaycastHit hit{};
    dtPolyRef passed[256];
    hit.path = passed;
    hit.maxPath = int(std::size(passed));
    l.query->raycast(start.ref, &start.point.x, &to.x, &filter, 0, &hit);
    const vec3 way = to - start.point;
    vec3 end = start.point + way * std::min(hit.t, 1.f);
    // Right on the edge of a polygon, the height may be that of a point farther along it.
    constexpr float within = 0.03f;
    const float length = flatDistance(start.point, end);
    const vec3 inside = hit.t < 1 && length > within ? glm::mix(end, start.point, within / length) : end;
    if (hit.pathCount) l.query->getPolyHeight(passed[hit.pathCount - 1], &inside.x, &end.y);
    return end;
}

/// Shortens a path where it turns back. The search measures ways by the middles of gates, and the middle of a wide gate
/// may lie far beyond the goal.
void cutDetours(const Surface& l, std::vector<vec3>& corners, uint16_t areas) {
    constexpr float near = 0.05f;
    for (size_t i = 1; i + 1 < corners.size(); i++) {
        const vec3 from = corners[i - 1], at = corners[i], to = corners[i + 1];
        if (glm::dot(flat(at - from), flat(to - at)) >= 0) continue;
        const vec3 turn = nearestOnLine(to, from, at);
        const Spot start = locate(l, turn, near, placesIn(areas));
        if (!start || glm::distance(walkFrom(l, start, to, areas), to) > near) continue;
        corners[i] = turn;
        if (flatDistance(from, turn) < near) corners.erase(corners.begin() + long(i--));
    }
}

std::string folder() {
    std::error_code error;
    return (std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "nav").string();
}
}  // namespace

float Path::length() const {
    float sum = 0;
    for (size_t i = 1; i < corners.size(); i++) sum += glm::distance(corners[i - 1], corners[i]);
    return sum;
}

Path findPath(vec3 from, vec3 to, uint16_t areas) {
    Path path;
    findPath(from, to, path, areas);
    return path;
}

void findPath(vec3 from, vec3 to, Path& path, uint16_t areas) {
    path.corners.clear();
    path.endsShort = false;
    path.ground = groundNow();
    if (!land()) return;
    Surface& l = *land()->surface;
    Ends ends = findEnds(l, from, to, areas);
    if (!ends.start) return;
    if (!ends.reachable) findNearestEnd(l, to, ends, areas);
    path.endsShort = !ends.reachable;
    if (!l.graph.search(ends.start.place, ends.start.point, ends.goal.place, ends.goal.point, ends.areas, l.way)) {
        path.endsShort = true;
        path.corners.push_back(ends.start.point);
        return;
    }
    straighten(*l.query, l.graph, ends.start.place, ends.start.point, ends.goal.point, l.way, path.corners);
    cutDetours(l, path.corners, ends.areas);
}

bool canReach(vec3 from, vec3 to, uint16_t areas) {
    return land() && findEnds(*land()->surface, from, to, areas).reachable;
}

bool nearest(vec3 point, float radius, vec3& found, uint16_t areas) {
    if (!land()) return false;
    Spot spot = locate(*land()->surface, point, radius, placesIn(areas));
    if (!spot) return false;
    found = spot.point;
    return true;
}

bool randomPoint(vec3 around, float radius, vec3& found, uint16_t areas) {
    if (!land()) return false;
    const Surface& l = *land()->surface;
    Spot here = locate(l, around, startReach, placesIn(areas));
    if (!here) return false;
    const auto fits = placesFrom(l.graph.places[here.place], areas, areas);
    for (int tries = 0; tries < 12; tries++) {
        float angle = randomFloat(0, 6.2831853f), away = radius * std::sqrt(randomFloat(0, 1));
        vec3 wish = here.point + vec3(std::sin(angle), 0, std::cos(angle)) * away;
        Spot spot = locate(l, wish, 2, fits);
        if (!spot || glm::distance(spot.point, here.point) > radius) continue;
        found = spot.point;
        return true;
    }
    found = here.point;
    return true;
}

vec3 walkStraight(vec3 from, vec3 to, uint16_t areas) {
    if (!land()) return from;
    const Surface& l = *land()->surface;
    const Spot start = locate(l, from, startReach, placesIn(areas));
    return start ? walkFrom(l, start, to, areas) : from;
}

vec3 stepAside(vec3 from, vec3 to) {
    if (!land()) return from;
    const Surface& l = *land()->surface;
    const Spot start = locate(l, from, startReach, placesIn(all));
    if (!start) return from;
    const bool isOpen = l.graph.places[start.place].areas == open;
    return walkFrom(l, start, to, isOpen ? open : all);
}

// --- obstacles

namespace {
/// True if the point is ground without the obstacles, at the same height.
bool isGround(const Surface& bare, vec3 point) {
    constexpr float near = 0.1f, level = 0.3f;
    const Spot spot = locate(bare, point, near, placesIn(all));
    return spot && std::abs(spot.point.y - point.y) < level;
}

std::unique_ptr<Surface> makeSurface(std::vector<Tile> tiles, vec3 origin, const Surface* bare) {
    auto made = std::make_unique<Surface>();
    made->tiles = std::move(tiles);
    made->mesh = joinTiles(made->tiles, origin);
    made->query.reset(dtAllocNavMeshQuery());
    if (!made->mesh || dtStatusFailed(made->query->init(made->mesh.get(), 64))) return nullptr;
    if (!bare) {
        made->graph.read(*made->mesh);
        return made;
    }
    made->graph.borrowSignposts(bare->graph);
    made->graph.read(*made->mesh, [&](vec3 point) { return isGround(*bare, point); });
    return made;
}

/// The tile with these obstacles: one of the last four, or a new one.
const Bytes& tileWith(const MeshFile& file, const Tile& tile, std::vector<Solid> obstacles,
                      std::deque<BuiltTile>& built) {
    constexpr size_t kept = 4;
    for (const BuiltTile& old : built)
        if (old.obstacles == obstacles) return old.data;
    if (built.size() == kept) built.pop_front();
    Bytes data = buildTile(file.ground, file.origin, tile.x, tile.z, obstacles);
    return built.emplace_back(std::move(obstacles), std::move(data)).data;
}

std::shared_ptr<Surface> surfaceWith(const MeshFile& file, std::vector<std::deque<BuiltTile>>& built,
                                     const std::vector<Solid>& obstacles, const Surface& bare) {
    constexpr float margin = 1;  // metres: a body's radius and the border of a tile
    std::vector<Tile> tiles = file.tiles;
    built.resize(tiles.size());
    for (size_t i = 0; i < tiles.size(); i++) {
        Tile& tile = tiles[i];
        vec3 low = file.origin + vec3(float(tile.x), 0, float(tile.z)) * tileSize - margin;
        float wide = tileSize + margin * 2;
        std::vector<Solid> here;
        std::copy_if(obstacles.begin(), obstacles.end(), std::back_inserter(here), [&](const Solid& o) {
            return o.high.x > low.x && o.low.x < low.x + wide && o.high.z > low.z && o.low.z < low.z + wide;
        });
        if (!here.empty()) tile.data = tileWith(file, tile, std::move(here), built[i]);
    }
    std::shared_ptr<Surface> made = makeSurface(std::move(tiles), file.origin, &bare);
    if (made) made->obstacles = obstacles;
    return made;
}
}  // namespace

int addObstacle(vec3 centre, vec3 size, float yawDegrees, float seconds) {
    static int number = 0;
    if (!land()) return ++number;
    Ground box;
    box.addBox(centre, size, yawDegrees);
    land()->obstacles.push_back({++number, box.solids[0], seconds > 0 ? timeNow() + double(seconds) : 1e300});
    land()->changed = true;
    return number;
}

void removeObstacle(int number) {
    if (land() && std::erase_if(land()->obstacles, [&](const Obstacle& o) { return o.number == number; }))
        land()->changed = true;
}

int groundNow() { return land() ? land()->surfaces : 0; }

namespace {
bool crossesBox(vec3 from, vec3 to, vec3 low, vec3 high) {
    float enters = 0, leaves = 1;
    for (int axis = 0; axis < 3; axis++) {
        const float way = to[axis] - from[axis];
        if (std::abs(way) < 1e-6f) {
            if (from[axis] < low[axis] || from[axis] > high[axis]) return false;
            continue;
        }
        const float one = (low[axis] - from[axis]) / way, other = (high[axis] - from[axis]) / way;
        enters = std::max(enters, std::min(one, other));
        leaves = std::min(leaves, std::max(one, other));
    }
    return enters <= leaves;
}
}  // namespace

bool isObstructed(vec3 from, vec3 to, int since) {
    if (!land()) return false;
    constexpr vec3 body(bodyRadius + cellSize * 2, bodyHeight, bodyRadius + cellSize * 2);
    return std::any_of(land()->obstacles.begin(), land()->obstacles.end(), [&](const Obstacle& o) {
        return o.since > since && crossesBox(from, to, o.solid.low - body, o.solid.high + body);
    });
}

void step() {
    if (!land()) return;
    Land& l = *land();
    if (std::erase_if(l.obstacles, [](const Obstacle& o) { return o.until <= timeNow(); })) l.changed = true;
    // The new surface is always taken over the same number of frames later, so that runs repeat.
    if (l.work.valid() && frameNumber() >= l.workDue)
        if (auto surface = l.work.get()) {
            l.before = std::exchange(l.surface, std::move(surface));
            l.surfaces++;
            for (Obstacle& o : l.obstacles)
                if (o.since == 0 && o.number <= l.lastHeeded) o.since = l.surfaces;
        }
    if (!l.changed || l.work.valid()) return;
    l.changed = false;
    l.workDue = frameNumber() + rebuildFrames;
    l.lastHeeded = l.obstacles.empty() ? 0 : l.obstacles.back().number;
    std::vector<Solid> solids;
    for (const Obstacle& o : l.obstacles) solids.push_back(o.solid);
    // Sorted, so that the same obstacles make the same ground in whatever order they came.
    std::sort(solids.begin(), solids.end(), [](const Solid& a, const Solid& b) {
        return std::tie(a.low.x, a.low.z, a.low.y, a.high.x, a.high.z, a.high.y) <
               std::tie(b.low.x, b.low.z, b.low.y, b.high.x, b.high.z, b.high.y);
    });
    l.work = std::async(std::launch::async, [&l, solids = std::move(solids), before = l.before] {
        return before && before->obstacles == solids ? before : surfaceWith(l.file, l.built, solids, *l.bare);
    });
}

// --- loading

bool use(const Bytes& bytes) {
    auto made = std::make_unique<Land>();
    if (!made->file.read(bytes)) return false;
    made->surface = makeSurface(made->file.tiles, made->file.origin, nullptr);
    if (!made->surface) return false;
    made->surface->graph.setSignposts(std::move(made->file.signposts));
    made->bare = made->surface;
    land() = std::move(made);
    return true;
}

bool load(const std::string& scene) {
    clear();
    std::string name = folder() + "/" + scene + ".nav";
    std::ifstream file(name, std::ios::binary | std::ios::ate);
    if (!file) return false;
    Bytes bytes(size_t(file.tellg()));
    file.seekg(0).read(reinterpret_cast<char*>(bytes.data()), std::streamsize(bytes.size()));
    return file && use(bytes);
}

void clear() { land().reset(); }
bool loaded() { return bool(land()); }
}  // namespace nav
