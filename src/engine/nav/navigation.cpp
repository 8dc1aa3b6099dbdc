#include "engine/nav/navigation.h"

#include <DetourNavMeshQuery.h>

#include <filesystem>
#include <fstream>
#include <future>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/nav/mesh_file.h"
#include "engine/nav/straighten.h"
#include "engine/scene/scene.h"

namespace nav {
namespace {
constexpr float startReach = 2;  ///< who sits between desks stands this far off the mesh at most
constexpr float goalReach = 1;   ///< a goal counts as reached from here
constexpr long rebuildFrames = 15;

struct Obstacle {
    int number;
    Solid solid;
    double until;
};

struct FreeQuery {
    void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
};

/// The mesh in use. A new one for each scene.
struct Land {
    MeshFile file;
    MeshHandle mesh;
    std::unique_ptr<dtNavMeshQuery, FreeQuery> query;
    Graph graph;
    std::vector<uint32_t> way;

    std::vector<Obstacle> obstacles;
    std::vector<char> stale;   ///< by tile: what stands on it changed
    std::vector<Bytes> built;  ///< by tile: what is used in place of the tile from the file
    std::vector<dtTileRef> refs;
    std::future<std::vector<std::pair<size_t, Bytes>>> work;
    long workDue = 0;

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

/// The nearest point of the places that `fits` lets pass.
template <class Fits>
struct Nearest final : dtPolyQuery {
    const Land& land;
    vec3 centre;
    Fits fits;
    Spot best;
    Nearest(const Land& land, vec3 centre, Fits fits) : land(land), centre(centre), fits(fits) {}
    void process(const dtMeshTile*, dtPoly**, dtPolyRef* refs, int count) override {
        for (int i = 0; i < count; i++) {
            uint32_t place = land.graph.placeOf(*land.mesh, refs[i]);
            if (!fits(land.graph.places[place])) continue;
            vec3 point;
            bool over = false;
            if (dtStatusFailed(land.query->closestPointOnPoly(refs[i], &centre.x, &point.x, &over))) continue;
            if (!over) land.query->closestPointOnPolyBoundary(refs[i], &centre.x, &point.x);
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
Spot locate(const Land& land, vec3 point, float reach, Fits fits) {
    Nearest search(land, point, fits);
    for (float wide = 0.05f;; wide *= 5) {  // a small box first: most points lie on the mesh
        wide = std::min(wide, reach);
        vec3 half(wide, std::max(wide, 0.5f), wide);
        land.query->queryPolygons(&point.x, &half.x, &everything(), &search);
        if (wide >= reach || search.best.distance <= wide) break;
    }
    return search.best.distance <= reach ? search.best : Spot();
}

uint32_t islandOf(const Place& place, uint16_t areas) { return areas == open ? place.openIsland : place.island; }

/// Start and goal of a walk on the mesh.
struct Ends {
    Spot start, goal;
    uint16_t areas;
    bool reachable = false;
};

Ends findEnds(const Land& land, vec3 from, vec3 to, uint16_t areas) {
    Ends ends;
    ends.start = locate(land, from, startReach, [](const Place& p) { return p.areas != 0; });
    if (!ends.start) return ends;
    const Place& start = land.graph.places[ends.start.place];
    ends.areas = start.areas & areas ? areas : uint16_t(all);  // who stands in the water may wade out of it
    uint32_t island = islandOf(start, ends.areas);
    auto reachable = [&](const Place& p) { return p.areas & areas && islandOf(p, ends.areas) == island; };
    ends.goal = locate(land, to, goalReach, [&](const Place& p) { return p.areas != 0; });
    if (ends.goal && !reachable(land.graph.places[ends.goal.place])) {
        // Somebody else's ground, or the edge of one's own? Behind a wall one's own is farther away than this.
        bool onTheMesh = ends.goal.distance < bodyRadius;
        ends.goal = locate(land, to, onTheMesh ? 0.1f : goalReach, reachable);
    }
    ends.reachable = bool(ends.goal);
    return ends;
}

void findNearestEnd(const Land& land, vec3 to, Ends& ends, uint16_t areas) {
    uint32_t island = islandOf(land.graph.places[ends.start.place], ends.areas);
    ends.goal =
        locate(land, to, 5000, [&](const Place& p) { return p.areas & areas && islandOf(p, ends.areas) == island; });
    if (!ends.goal) ends.goal = ends.start;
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
    if (!land()) return;
    Land& l = *land();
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
}

bool canReach(vec3 from, vec3 to, uint16_t areas) { return land() && findEnds(*land(), from, to, areas).reachable; }

bool nearest(vec3 point, float radius, vec3& found, uint16_t areas) {
    if (!land()) return false;
    Spot spot = locate(*land(), point, radius, [&](const Place& p) { return (p.areas & areas) != 0; });
    if (!spot) return false;
    found = spot.point;
    return true;
}

bool randomPoint(vec3 around, float radius, vec3& found, uint16_t areas) {
    if (!land()) return false;
    const Land& l = *land();
    Spot here = locate(l, around, startReach, [&](const Place& p) { return (p.areas & areas) != 0; });
    if (!here) return false;
    uint32_t island = islandOf(l.graph.places[here.place], areas);
    auto fits = [&](const Place& p) { return p.areas & areas && islandOf(p, areas) == island; };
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
    const Land& l = *land();
    Spot start = locate(l, from, startReach, [&](const Place& p) { return (p.areas & areas) != 0; });
    if (!start) return from;
    dtQueryFilter filter;
    filter.setIncludeFlags(areas);
    dtPolyRef passed[256];
    dtRaycastHit hit{};
    hit.path = passed;
    hit.maxPath = 256;
    l.query->raycast(start.ref, &start.point.x, &to.x, &filter, 0, &hit);
    vec3 end = start.point + (to - start.point) * std::min(hit.t, 1.f);
    if (hit.pathCount) l.query->getPolyHeight(passed[hit.pathCount - 1], &end.x, &end.y);
    return end;
}

// --- obstacles

namespace {
void touchTiles(Land& l, const Solid& solid) {
    constexpr float margin = 1;  // a body's radius and the border of a tile
    for (size_t i = 0; i < l.file.tiles.size(); i++) {
        vec3 low = l.file.origin + vec3(float(l.file.tiles[i].x), 0, float(l.file.tiles[i].z)) * tileSize;
        if (solid.high.x + margin > low.x && solid.low.x - margin < low.x + tileSize && solid.high.z + margin > low.z &&
            solid.low.z - margin < low.z + tileSize)
            l.stale[i] = true;
    }
}

/// Builds what is stale on another thread. It is always taken over the same number of frames later, so that runs
/// repeat.
void beginWork(Land& l) {
    std::vector<size_t> tiles;
    for (size_t i = 0; i < l.stale.size(); i++)
        if (std::exchange(l.stale[i], false)) tiles.push_back(i);
    if (tiles.empty()) return;
    std::vector<Solid> solids;
    for (const Obstacle& o : l.obstacles) solids.push_back(o.solid);
    l.workDue = frameNumber() + rebuildFrames;
    l.work = std::async(std::launch::async, [file = &l.file, tiles = std::move(tiles), solids = std::move(solids)] {
        std::vector<std::pair<size_t, Bytes>> done;
        for (size_t i : tiles)
            done.emplace_back(i, buildTile(file->ground, file->origin, file->tiles[i].x, file->tiles[i].z, solids));
        return done;
    });
}

void takeOver(Land& l) {
    for (auto& [i, data] : l.work.get()) {
        l.mesh->removeTile(l.refs[i], nullptr, nullptr);
        l.built[i] = std::move(data);
        if (!l.built[i].empty()) l.mesh->addTile(l.built[i].data(), int(l.built[i].size()), 0, l.refs[i], &l.refs[i]);
    }
    l.graph.read(*l.mesh);
}
}  // namespace

int addObstacle(vec3 centre, vec3 size, float yawDegrees, float seconds) {
    static int number = 0;
    if (!land()) return ++number;
    Ground box;
    box.addBox(centre, size, yawDegrees);
    land()->obstacles.push_back({++number, box.solids[0], seconds > 0 ? timeNow() + double(seconds) : 1e300});
    touchTiles(*land(), box.solids[0]);
    return number;
}

void removeObstacle(int number) {
    if (!land()) return;
    std::erase_if(land()->obstacles, [&](const Obstacle& o) {
        if (o.number == number) touchTiles(*land(), o.solid);
        return o.number == number;
    });
}

void step() {
    if (!land()) return;
    Land& l = *land();
    for (size_t i = l.obstacles.size(); i-- > 0;)
        if (l.obstacles[i].until <= timeNow()) removeObstacle(l.obstacles[i].number);
    if (l.work.valid()) {
        if (frameNumber() >= l.workDue) takeOver(l);
    } else {
        beginWork(l);
    }
}

// --- loading

bool use(const Bytes& bytes) {
    auto made = std::make_unique<Land>();
    if (!made->file.read(bytes)) return false;
    made->mesh = joinTiles(made->file.tiles, made->file.origin);
    made->query.reset(dtAllocNavMeshQuery());
    if (!made->mesh || dtStatusFailed(made->query->init(made->mesh.get(), 64))) return false;
    made->graph.read(*made->mesh);
    made->graph.setSignposts(std::move(made->file.signposts));
    made->stale.resize(made->file.tiles.size());
    made->built.resize(made->file.tiles.size());
    for (const Tile& tile : made->file.tiles) made->refs.push_back(made->mesh->getTileRefAt(tile.x, tile.z, 0));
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
    if (file && use(bytes)) return true;
    logFault(name + " is damaged or of another version");
    return false;
}

void clear() { land().reset(); }
bool loaded() { return bool(land()); }
}  // namespace nav
