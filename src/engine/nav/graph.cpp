#include "engine/nav/graph.h"

#include <queue>

#include "engine/nav/ground.h"
#include "engine/nav/navigation.h"

namespace nav {
namespace {
constexpr float greed = 1.06f;  ///< paths may be this much longer than the shortest, which saves a third of the search
constexpr float smallestIsland = 6;  ///< square metres; anything smaller is the top of a long table
constexpr float smallestYard = 1;    ///< square metres; anything smaller is a gap between obstacles

vec3 corner(const dtMeshTile& tile, int index) {
    const float* v = tile.verts + index * 3;
    return {v[0], v[1], v[2]};
}

vec3 middleOf(const dtMeshTile& tile, const dtPoly& poly) {
    vec3 sum(0);
    for (int i = 0; i < poly.vertCount; i++) sum += corner(tile, poly.verts[i]);
    return sum / float(poly.vertCount);
}

float flatArea(vec3 a, vec3 b, vec3 c) { return (b.x - a.x) * (c.z - a.z) - (c.x - a.x) * (b.z - a.z); }
}  // namespace

dtPolyRef Graph::refOf(const dtNavMesh& mesh, uint32_t place) const {
    auto next = std::upper_bound(tileStart_.begin(), tileStart_.end(), place);
    int tile = int(next - tileStart_.begin()) - 1;
    return mesh.getPolyRefBase(mesh.getTile(tile)) | (place - tileStart_[size_t(tile)]);
}

void Graph::read(const dtNavMesh& mesh, const std::function<bool(vec3)>& isGround) {
    places.clear(), gates.clear(), tileStart_.clear(), gateStart_.clear();
    countPlaces(mesh);
    std::vector<Extent> extents(places.size());
    for (int t = 0; t < mesh.getMaxTiles(); t++) {
        gateStart_.push_back(uint32_t(gates.size()));
        const dtMeshTile* tile = mesh.getTile(t);
        if (!tile->header) continue;
        for (int p = 0; p < tile->header->polyCount; p++) {
            const uint32_t place = tileStart_[size_t(t)] + uint32_t(p);
            const float turn = measure(*tile, p, places[place]);
            extents[place] = {std::abs(turn) * 0.5f, middleOf(*tile, tile->polys[p])};
            findGates(mesh, *tile, p, place, turn > 0);
        }
    }
    sortGates();
    steps_.assign(gates.size() + 1, {0, 0, nowhere, nowhere, nowhere, 0});
    round_ = 0;
    findIslands(false, extents, isGround);
    findIslands(true, extents, isGround);
    findDeadEnds();
    findWalks();
    findKnown();
}

void Graph::countPlaces(const dtNavMesh& mesh) {
    uint32_t count = 0;
    for (int t = 0; t < mesh.getMaxTiles(); t++) {
        tileStart_.push_back(count);
        if (const dtMeshTile* tile = mesh.getTile(t); tile->header) count += uint32_t(tile->header->polyCount);
    }
    places.resize(count);
}

/// Fills in what is known of a polygon. Returns twice its area, negative if its corners run the other way round.
float Graph::measure(const dtMeshTile& tile, int polygon, Place& place) {
    const dtPoly& poly = tile.polys[polygon];
    place.areas = poly.flags;
    place.reluctance = poly.getArea() == homeGround ? 20 : place.areas == planned ? 3 : 1;
    const vec3 first = corner(tile, poly.verts[0]), second = corner(tile, poly.verts[1]),
               third = corner(tile, poly.verts[2]);
    const vec3 normal = glm::cross(second - first, third - first);
    float turn = 0;
    for (int i = 2; i < poly.vertCount; i++) {
        const vec3 last = corner(tile, poly.verts[i]);
        turn += flatArea(first, corner(tile, poly.verts[i - 1]), last);
        if (std::abs(glm::dot(normal, last - first)) > 0.05f * std::abs(normal.y)) place.uneven = true;
    }
    if (tile.detailMeshes[polygon].vertCount) place.uneven = true;
    return turn;
}

/// Adds the polygon's edges to neighbours with a higher number, so that each gate is added once.
void Graph::findGates(const dtNavMesh& mesh, const dtMeshTile& tile, int polygon, uint32_t me, bool turnsLeft) {
    const dtPoly& poly = tile.polys[polygon];
    for (uint32_t l = poly.firstLink; l != DT_NULL_LINK; l = tile.links[l].next) {
        const dtLink& link = tile.links[l];
        const uint32_t other = placeOf(mesh, link.ref);
        if (other <= me) continue;
        vec3 a = corner(tile, poly.verts[link.edge]), b = corner(tile, poly.verts[(link.edge + 1) % poly.vertCount]);
        // Only a part of the edge is shared, between two tiles.
        if (link.side != 0xFF && (link.bmin != 0 || link.bmax != 255)) {
            const vec3 whole = b - a;
            b = a + whole * (float(link.bmax) / 255);
            a += whole * (float(link.bmin) / 255);
        }
        // Which end is the left one, seen from inside, depends on the way round in which the polygon's corners run.
        if (turnsLeft) std::swap(a, b);
        gates.push_back({a, b, me, other});
    }
}

/// Lists the gates of each polygon, one polygon after another.
void Graph::sortGates() {
    for (const Gate& gate : gates) {
        places[gate.from].gates++;
        places[gate.to].gates++;
    }
    uint32_t next = 0;
    for (Place& place : places) {
        place.firstGate = next;
        next += std::exchange(place.gates, uint16_t(0));
    }
    gatesOf_.assign(next, 0);
    middles_.clear();
    for (uint32_t g = 0; g < gates.size(); g++) {
        for (uint32_t side : {gates[g].from, gates[g].to}) {
            Place& place = places[side];
            gatesOf_[place.firstGate + place.gates++] = g;
        }
        middles_.push_back((gates[g].left + gates[g].right) * 0.5f);
    }
}

/// From each side of a gate, finds the ways to the next polygons where the path can branch.
void Graph::findWalks() {
    walks_.clear(), firstOf_.clear(), walkStart_.clear();
    for (uint32_t g = 0; g < gates.size(); g++)
        for (uint32_t place : {gates[g].to, gates[g].from}) {
            walkStart_.push_back(uint32_t(walks_.size()));
            for (uint32_t k = 0; k < places[place].gates; k++) {
                const uint32_t next = gatesOf_[places[place].firstGate + k];
                if (next == g || isDeadEnd(next, place)) continue;
                walks_.push_back(walkOn(g, place, next));
                firstOf_.push_back(next);
            }
        }
    walkStart_.push_back(uint32_t(walks_.size()));
}

/// Follows a way to the next branch. Where it comes out of a dead end, two ways lead on, so that is a branch, too.
Graph::Walk Graph::walkOn(uint32_t from, uint32_t place, uint32_t gate) const {
    float length = effort(place, from, gate);
    uint32_t into = beyond(gate, place), through = places[into].areas;
    while (places[into].choices == 2 && into != place && !isDeadEnd(gate, into)) {
        const uint32_t on = goOn(gate, into);
        length += effort(into, gate, on);
        into = beyond(on, into);
        gate = on;
        through |= places[into].areas;
    }
    return {gate * 2 + (gates[gate].from == into), through, length};
}

/// For each gate, finds the one whose signpost distances it uses: itself if it existed when they were set, otherwise
/// the nearest one of its tile.
void Graph::findKnown() {
    known_.assign(gates.size(), nowhere);
    const Signposts& posts = *posts_;
    if (posts.gates == 0) return;
    for (size_t t = 0; t < gateStart_.size(); t++) {
        const uint32_t begin = gateStart_[t], oldBegin = posts.tiles[t];
        const uint32_t end = t + 1 < gateStart_.size() ? gateStart_[t + 1] : uint32_t(gates.size());
        const uint32_t oldEnd = t + 1 < posts.tiles.size() ? posts.tiles[t + 1] : posts.gates;
        for (uint32_t g = begin; g < end; g++) {
            const uint32_t same = oldBegin + (g - begin);
            if (same < oldEnd && posts.middles[same] == middles_[g]) {
                known_[g] = same;
                continue;
            }
            float best = 1e9f;
            for (uint32_t old = oldBegin; old < oldEnd; old++)
                if (float d = glm::distance(posts.middles[old], middles_[g]); d < best) best = d, known_[g] = old;
        }
    }
}

void Graph::findIslands(bool openOnly, const std::vector<Extent>& extents, const std::function<bool(vec3)>& isGround) {
    const auto isCutOff = [&](uint32_t place) { return isGround(extents[place].middle); };
    std::vector<uint32_t> island(places.size()), stack;
    uint32_t number = 0;
    for (uint32_t first = 0; first < places.size(); first++) {
        if (island[first] || (openOnly && !(places[first].areas & open))) continue;
        float size = 0;
        std::vector<uint32_t> members{first};
        island[first] = ++number;
        for (size_t i = 0; i < members.size(); i++) {
            const Place& place = places[members[i]];
            size += extents[members[i]].size;
            for (uint32_t k = 0; k < place.gates; k++) {
                const Gate& gate = gates[gatesOf_[place.firstGate + k]];
                uint32_t other = gate.from == members[i] ? gate.to : gate.from;
                if (island[other] || (openOnly && !(places[other].areas & open))) continue;
                island[other] = number;
                members.push_back(other);
            }
        }
        if (openOnly || size >= smallestIsland) continue;
        if (!isGround || size < smallestYard || std::none_of(members.begin(), members.end(), isCutOff))
            for (uint32_t member : members) places[member].areas = 0;
    }
    for (uint32_t p = 0; p < places.size(); p++)
        (openOnly ? places[p].openIsland : places[p].island) = places[p].areas ? island[p] : 0;
}

/// Finds rooms and nooks that have only one gate. Searches enter them only when the goal lies inside.
void Graph::findDeadEnds() {
    std::vector<uint32_t> left(places.size()), ends;
    for (uint32_t p = 0; p < places.size(); p++)
        if ((left[p] = places[p].gates) == 1) ends.push_back(p);
    for (size_t i = 0; i < ends.size(); i++) {
        Place& place = places[ends[i]];
        for (uint32_t k = 0; k < place.gates; k++) {
            uint32_t gate = gatesOf_[place.firstGate + k], other = beyond(gate, ends[i]);
            if (places[other].outward == gate) continue;  // that is a nook of this one
            place.outward = gate;
            if (--left[other] == 1) ends.push_back(other);
        }
    }
    for (uint32_t p = 0; p < places.size(); p++) {
        uint16_t choices = 0;
        for (uint32_t k = 0; k < places[p].gates; k++) choices += !isDeadEnd(gatesOf_[places[p].firstGate + k], p);
        places[p].choices = places[p].outward == nowhere ? choices : 0;
    }
    signs_.assign(places.size(), {0, 0, 0});
}

float Graph::effort(uint32_t place, uint32_t from, uint32_t to) const {
    return glm::distance(middles_[from], middles_[to]) * places[place].reluctance;
}

uint32_t Graph::goOn(uint32_t gate, uint32_t place) const {
    for (uint32_t k = 0; k < places[place].gates; k++)
        if (uint32_t next = gatesOf_[places[place].firstGate + k]; next != gate && !isDeadEnd(next, place)) return next;
    return gate;
}

/// Marks the polygons from which a search would otherwise walk past the goal, with the gate that leads to it.
void Graph::pointTo(uint32_t goal) {
    while (places[goal].outward != nowhere) {
        uint32_t gate = places[goal].outward;
        goal = beyond(gate, goal);
        signs_[goal] = {round_, gate, 0};
    }
    if (places[goal].choices != 2) return;
    uint32_t first = goOn(nowhere, goal);
    for (uint32_t gate : {first, goOn(first, goal)}) {
        float length = 0;
        for (uint32_t place = goal; (place = beyond(gate, place)) != goal;) {
            Sign& sign = signs_[place];
            if (sign.round != round_ || length < sign.length) sign = {round_, gate, length};
            if (places[place].choices != 2) break;
            uint32_t next = goOn(gate, place);
            length += glm::distance(middles_[gate], middles_[next]);
            gate = next;
        }
    }
}

// --- signposts

std::vector<float> Graph::walkFrom(uint32_t start) const {
    std::vector<float> cost(gates.size(), 1e9f);
    using Entry = std::pair<float, uint32_t>;
    std::priority_queue<Entry, std::vector<Entry>, std::greater<>> queue;
    cost[start] = 0;
    queue.emplace(0.f, start);
    while (!queue.empty()) {
        auto [so, gate] = queue.top();
        queue.pop();
        if (so > cost[gate]) continue;
        for (uint32_t side : {gates[gate].from, gates[gate].to})
            for (uint32_t k = 0; k < places[side].gates; k++) {
                uint32_t next = gatesOf_[places[side].firstGate + k];
                float c = so + effort(side, gate, next);
                if (c >= cost[next]) continue;
                cost[next] = c;
                queue.emplace(c, next);
            }
    }
    return cost;
}

Signposts Graph::makeSignposts(const Graph& graph, uint32_t count) {
    Signposts posts;
    posts.gates = uint32_t(graph.gates.size());
    if (!posts.gates) return posts;
    std::unordered_map<uint32_t, uint32_t> sizes;
    uint32_t most = 0, next = 0;  // signposts stand on the largest island
    for (uint32_t g = 0; g < posts.gates; g++)
        if (uint32_t size = ++sizes[graph.places[graph.gates[g].from].island]; size > most) most = size, next = g;
    std::vector<float> nearest(posts.gates, 1e8f);
    // Each as far as possible from those before.
    for (float farthest = 1; posts.count < count && farthest > 0; posts.count++) {
        std::vector<float> cost = graph.walkFrom(next);
        farthest = 0;
        for (uint32_t g = 0; g < posts.gates; g++) {
            posts.distances.push_back(cost[g] > 6500 ? Signposts::unknown : uint16_t(cost[g] * 10));
            nearest[g] = std::min(nearest[g], cost[g]);
            if (nearest[g] < 1e8f && nearest[g] > farthest) farthest = nearest[g], next = g;
        }
    }
    return posts;
}

void Graph::setSignposts(Signposts posts) {
    if (posts.gates != gates.size()) posts = {};
    posts.overview.resize(posts.distances.size());
    constexpr uint32_t block = 32;  // copies in blocks that fit into the cache
    for (uint32_t begin = 0; begin < posts.gates; begin += block)
        for (uint32_t i = 0; i < posts.count; i++)
            for (uint32_t g = begin; g < std::min(begin + block, posts.gates); g++)
                posts.overview[size_t(g) * posts.count + i] = posts.distances[size_t(i) * posts.gates + g];
    posts.middles = middles_;
    posts.tiles = gateStart_;
    if (posts.gates)
        for (uint32_t g = 0; g < gates.size(); g++) known_[g] = g;
    posts_ = std::make_shared<const Signposts>(std::move(posts));
}

// --- the search

/// Picks the two signposts that give the best estimates for a search: one behind the goal, one behind the start.
Graph::Bearings Graph::takeBearings(uint32_t from, uint32_t to, vec3 goal) const {
    Bearings found{.goal = goal};
    const Signposts& posts = *posts_;
    if (!posts.gates || !places[from].gates || !places[to].gates) return found;
    const uint32_t a = known_[gatesOf_[places[from].firstGate]], b = known_[gatesOf_[places[to].firstGate]];
    if (a != nowhere && b != nowhere) {
        const uint16_t *here = posts.overview.data() + size_t(a) * posts.count,
                       *there = posts.overview.data() + size_t(b) * posts.count;
        int most = 0, least = 0;
        for (uint32_t i = 0; i < posts.count; i++) {
            if (here[i] == Signposts::unknown || there[i] == Signposts::unknown) continue;
            const int difference = int(here[i]) - int(there[i]);
            const uint16_t* row = posts.distances.data() + size_t(i) * posts.gates;
            if (difference > most) most = difference, found.beyondGoal = row;
            if (difference < least) least = difference, found.beyondStart = row;
        }
    }
    found.goalFar = 1e9f;
    for (uint32_t k = 0; k < places[to].gates; k++) {
        const uint32_t gate = gatesOf_[places[to].firstGate + k], entry = known_[gate];
        if (entry == nowhere) continue;
        const float last = glm::distance(middles_[gate], goal);
        if (found.beyondGoal) found.goalFar = std::min(found.goalFar, float(found.beyondGoal[entry]) * 0.1f + last);
        if (found.beyondStart) found.goalNear = std::max(found.goalNear, float(found.beyondStart[entry]) * 0.1f - last);
    }
    return found;
}

/// Estimates the distance from a gate to the goal. It is never longer than the real one.
float Graph::estimate(uint32_t gate, const Bearings& by) const {
    const uint32_t entry = known_[gate];
    float least = glm::distance(middles_[gate], by.goal);
    if (entry == nowhere) return least;
    if (by.beyondGoal) least = std::max(least, float(by.beyondGoal[entry]) * 0.1f - by.goalFar);
    if (by.beyondStart) least = std::max(least, by.goalNear - float(by.beyondStart[entry]) * 0.1f);
    return least;
}

void Graph::beginRound() {
    open_.clear();
    if (++round_ != 0) return;
    for (Step& step : steps_) step.round = 0;
    round_ = 1;
}

/// Notes a way to this side of a gate, if it is the shortest so far.
void Graph::reach(uint32_t side, uint32_t before, uint32_t walk, float cost, const Bearings& by) {
    const uint32_t gate = side / 2;
    Step& step = steps_[gate];
    if (step.round != round_) {
        step.rest = gate == gates.size() ? 0 : estimate(gate, by) * greed;
        step.round = round_;
    } else if (step.cost <= cost) {
        return;
    }
    step.cost = cost, step.before = before, step.walk = walk, step.side = side;
    open_.push_back({cost + step.rest, gate, cost});
    std::push_heap(open_.begin(), open_.end());
}

/// Lists the gates of the path that was found, in order.
void Graph::trace(uint32_t from, std::vector<uint32_t>& way) const {
    for (uint32_t gate = steps_[gates.size()].before; gate != nowhere; gate = steps_[gate].before) {
        const size_t begin = way.size();
        const Step& step = steps_[gate];
        uint32_t place = step.before == nowhere ? from : placeAt(steps_[step.before].side);
        for (uint32_t passed = step.walk == nowhere ? gate : firstOf_[step.walk];; passed = goOn(passed, place)) {
            way.push_back(passed);
            if (passed == gate) break;
            place = beyond(passed, place);
        }
        std::reverse(way.begin() + long(begin), way.end());
    }
    std::reverse(way.begin(), way.end());
}

bool Graph::search(uint32_t from, vec3 start, uint32_t to, vec3 goal, uint16_t areas, std::vector<uint32_t>& way) {
    way.clear();
    looked = 0;
    if (from == to) return true;

    const Bearings by = takeBearings(from, to, goal);
    beginRound();
    pointTo(to);
    const uint32_t end = uint32_t(gates.size());  // this number stands for the goal itself
    auto leave = [&](uint32_t place, uint32_t gate, uint32_t before, float cost) {
        const bool back = gates[gate].to == place;
        if (places[beyond(gate, place)].areas & areas) reach(gate * 2 + back, before, nowhere, cost, by);
    };
    for (uint32_t k = 0; k < places[from].gates; k++) {
        const uint32_t gate = gatesOf_[places[from].firstGate + k];
        leave(from, gate, nowhere, glm::distance(start, middles_[gate]));
    }
    while (!open_.empty()) {
        std::pop_heap(open_.begin(), open_.end());
        const Open best = open_.back();
        open_.pop_back();
        if (best.gate == end) break;
        const Step step = steps_[best.gate];
        if (best.cost > step.cost) continue;
        looked++;
        const uint32_t here = placeAt(step.side);
        if (here == to) reach(end * 2, best.gate, nowhere, step.cost + glm::distance(middles_[best.gate], goal), by);
        if (const Sign& sign = signs_[here]; sign.round == round_ && sign.gate != best.gate)
            leave(here, sign.gate, best.gate, step.cost + glm::distance(middles_[best.gate], middles_[sign.gate]));
        for (uint32_t k = walkStart_[step.side]; k < walkStart_[step.side + 1]; k++)
            if (const Walk& walk = walks_[k]; !(walk.areas & ~areas))
                reach(walk.side, best.gate, k, step.cost + walk.length, by);
    }
    if (steps_[end].round != round_) return false;
    trace(from, way);
    return true;
}
}  // namespace nav
