/*
 * Builds a walking mesh from a ground and turns it into bytes and back. `buildMesh` makes the
 * tiles on several threads, joins a copy of them to work out the signposts, and ends in `write`.
 * `write` and `read` pass through the same fields in the same order, so a change to one needs the
 * same in the other, and a new `version`. `read` checks the hash at the end before it takes in the
 * ground or any tile.
 */
#include "engine/nav/mesh_file.h"

#include <atomic>
#include <bit>
#include <cstring>
#include <span>
#include <thread>

#include "engine/base/log.h"

namespace nav {
namespace {
constexpr uint32_t version = 8;  // a new one makes the build write all meshes again

struct Writer {
    Bytes out;
    template <class T>
    void put(const T& value) {
        static_assert(std::is_trivially_copyable_v<T>);
        auto* from = reinterpret_cast<const unsigned char*>(&value);
        out.insert(out.end(), from, from + sizeof(T));
    }
    // The length comes first, in 32 bits, then the elements as they lie in memory. They must hold
    // no pointers, and no padding either, or equal lists could hash differently.
    template <class T>
    void put(const std::vector<T>& list) {
        put(uint32_t(list.size()));
        auto* from = reinterpret_cast<const unsigned char*>(list.data());
        out.insert(out.end(), from, from + list.size() * sizeof(T));
    }
};

struct Reader {
    const Bytes& in;
    size_t at = 0;
    bool good = true;
    template <class T>
    void get(T& value) {
        // `at` never passes the end, so the subtraction can't wrap. After one failure every later
        // `get` leaves its value alone.
        good = good && in.size() - at >= sizeof(T);
        if (!good) return;
        std::memcpy(static_cast<void*>(&value), in.data() + at, sizeof(T));
        at += sizeof(T);
    }
    template <class T>
    void get(std::vector<T>& list) {
        uint32_t count = 0;
        get(count);
        // The division can't overflow as `count * sizeof(T)` might, and it comes before `resize`,
        // so that a wrong count claims no memory.
        good = good && (in.size() - at) / sizeof(T) >= count;
        if (!good) return;
        list.resize(count);
        if (count) std::memcpy(static_cast<void*>(list.data()), in.data() + at, count * sizeof(T));
        at += count * sizeof(T);
    }
};

uint64_t hash(std::span<const unsigned char> bytes) {
    uint64_t sum = 14695981039346656037u;
    for (unsigned char byte : bytes) sum = (sum ^ byte) * 1099511628211u;
    return sum;
}

void putGround(Writer& w, const Ground& ground) {
    w.put(ground.solids);
    w.put(ground.points);
    w.put(ground.corners);
    w.put(ground.marks);
}
}  // namespace

uint64_t fingerprint(const Ground& ground) {
    Writer w;
    w.put(version);
    putGround(w, ground);
    return hash(w.out);
}

Bytes MeshFile::write() const {
    Writer w;
    w.put(fingerprint);
    w.put(version);
    w.put(origin);
    putGround(w, ground);
    w.put(uint32_t(tiles.size()));
    for (const Tile& tile : tiles) {
        w.put(tile.x);
        w.put(tile.z);
        w.put(tile.data);
    }
    w.put(signposts.count);
    w.put(signposts.gates);
    w.put(signposts.distances);
    // This must stay last, since `read` expects it in the final eight bytes.
    w.put(hash(w.out));
    return std::move(w.out);
}

bool MeshFile::read(const Bytes& bytes) {
    Reader r{bytes};
    uint32_t theirs = 0, count = 0;
    r.get(fingerprint);
    r.get(theirs);
    if (!r.good || theirs != version) return false;
    // The rest is used unchecked, also by the navigation library, where one wrong byte could end the game.
    uint64_t sum = 0;
    // Twelve bytes have been read by now, so this can't drop below zero.
    const size_t end = bytes.size() - sizeof sum;
    std::memcpy(&sum, bytes.data() + end, sizeof sum);
    if (sum != hash({bytes.data(), end})) return false;
    r.get(origin);
    r.get(ground.solids);
    r.get(ground.points);
    r.get(ground.corners);
    r.get(ground.marks);
    r.get(count);
    for (uint32_t i = 0; i < count && r.good; i++) {
        Tile& tile = tiles.emplace_back();
        r.get(tile.x);
        r.get(tile.z);
        r.get(tile.data);
    }
    r.get(signposts.count);
    r.get(signposts.gates);
    r.get(signposts.distances);
    return r.good && signposts.distances.size() == size_t(signposts.count) * signposts.gates;
}

MeshHandle joinTiles(std::vector<Tile>& tiles, vec3 origin) {
    // A polygon reference has 22 bits for tile and polygon. Obstacles may add some polygons, but never tiles.
    int tileBits = std::bit_width(std::max<size_t>(tiles.size(), 2) - 1);
    // For 100 tiles `tileBits` is 7, which gives room for 128 tiles of up to 32768 polygons.
    dtNavMeshParams p{};
    p.orig[0] = origin.x, p.orig[1] = origin.y, p.orig[2] = origin.z;
    p.tileWidth = p.tileHeight = tileSize;
    p.maxTiles = 1 << tileBits;
    p.maxPolys = 1 << (22 - tileBits);
    MeshHandle mesh(dtAllocNavMesh());
    if (dtStatusFailed(mesh->init(&p))) return nullptr;
    // A tile that an obstacle fills is left out, and its number stays free.
    for (unsigned i = 0; i < tiles.size(); i++) {
        Bytes& data = tiles[i].data;
        // Asks for slot `i`, so a tile keeps its index in `tiles` as its number even after empty
        // ones. With flags 0 the mesh never frees the data.
        dtTileRef number = mesh->encodePolyId(1, i, 0);
        if (!data.empty() && dtStatusFailed(mesh->addTile(data.data(), int(data.size()), 0, number, nullptr)))
            return nullptr;
    }
    return mesh;
}

Bytes buildMesh(const Ground& ground) {
    MeshFile file;
    file.ground = ground;
    file.fingerprint = fingerprint(ground);
    vec3 high;
    ground.bounds(file.origin, high);
    if (high.x <= file.origin.x) return file.write();
    file.origin -= vec3(1, 0.5f, 1);
    // Tiles are 32 wide: a ground 100 wide ends 101 from the shifted origin and needs 4 across.
    int across = int((high.x - file.origin.x) / tileSize) + 1, along = int((high.z - file.origin.z) / tileSize) + 1;
    std::vector<Tile> all(size_t(across) * size_t(along));
    std::atomic<int> next = 0;
    auto work = [&] {
        // Each thread draws the next free number, so no two write the same element and no lock is
        // needed.
        for (int i; (i = next++) < int(all.size());)
            all[size_t(i)] = {i % across, i / across, buildTile(ground, file.origin, i % across, i / across)};
    };
    std::vector<std::jthread> helpers;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) helpers.emplace_back(work);
    work();
    // Waits for the helpers, which may still be writing to `all`.
    helpers.clear();
    for (Tile& tile : all)
        if (!tile.data.empty()) file.tiles.push_back(std::move(tile));
    std::vector<Tile> joined = file.tiles;  // joining writes links into the data
    if (MeshHandle mesh = joinTiles(joined, file.origin)) {
        Graph graph;
        graph.read(*mesh);
        file.signposts = Graph::makeSignposts(graph, 96);
    } else {
        logFault("the tiles of a walking mesh don't fit together");
    }
    return file.write();
}
}  // namespace nav
