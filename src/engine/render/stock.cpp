/*
 * Keeps meshes in batches that share one buffer of points and one of corners. `settle` splits a
 * thing into its rooms, files each under a key of place, reach and flags, and marks the batches
 * stale; `buildStale` then writes these into ranges that `Room` hands out, after `Store` has grown
 * if need be. `gather` undoes `settle` and has to come before a thing is settled again, or its old
 * entries would remain. Things are known by their numbers in `all.things`, because that vector may
 * move when it grows.
 */
#include "engine/render/stock.h"

#include "engine/render/renderers.h"
#include "engine/scene/object.h"

namespace stock {
Stock all;

// Takes the lowest free range that is large enough and keeps the rest free: 20 out of a range of
// 50 at 100 returns 100 and leaves 30 at 120. If none fits, the end moves up.
uint32_t Room::take(uint32_t count) {
    for (auto it = free_.begin(); it != free_.end(); ++it) {
        auto [at, size] = *it;
        if (size < count) continue;
        free_.erase(it);
        if (size > count) free_[at + count] = size - count;
        return at;
    }
    end += count;
    return end - count;
}

// Joins the range with free neighbours on both sides, so that free ranges don't crumble into
// pieces too small to use.
void Room::giveBack(uint32_t at, uint32_t count) {
    // A batch that is built for the first time has nothing to give back; an empty range must not
    // get into the map.
    if (!count) return;
    auto next = free_.upper_bound(at);
    // With 30 free at 120, giving back 20 at 100 makes one range of 50 at 100.
    if (next != free_.end() && next->first == at + count) {
        count += next->second;
        next = free_.erase(next);
    }
    if (next != free_.begin())
        if (auto before = std::prev(next); before->first + before->second == at) {
            before->second += count;
            return;
        }
    free_[at] = count;
}

// True means that the buffer has a new name, so vertex arrays that refer to the old one have to be
// set up again.
bool Store::fit(size_t wanted) {
    if (wanted <= bytes) return false;
    // A sixteenth to spare, and at least 1 MiB, so that not every small addition copies the whole
    // buffer.
    size_t more = std::max(wanted + wanted / 16, size_t(1) << 20);
    GLuint fresh;
    glGenBuffers(1, &fresh);
    glBindBuffer(GL_COPY_WRITE_BUFFER, fresh);
    glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(more), nullptr, GL_STATIC_DRAW);
    if (name) {
        glBindBuffer(GL_COPY_READ_BUFFER, name);
        glCopyBufferSubData(GL_COPY_READ_BUFFER, GL_COPY_WRITE_BUFFER, 0, 0, GLsizeiptr(bytes));
        glDeleteBuffers(1, &name);
    }
    name = fresh;
    bytes = more;
    return true;
}

// The range has to lie within `bytes`, so `fit` comes first. The copy target leaves the corner
// buffer of a bound vertex array alone.
void Store::write(size_t at, const void* data, size_t count) const {
    glBindBuffer(GL_COPY_WRITE_BUFFER, name);
    glBufferSubData(GL_COPY_WRITE_BUFFER, GLintptr(at), GLsizeiptr(count), data);
}

void describePoints() {
    auto part = [](GLuint slot, GLint count, GLenum kind, size_t at) {
        glEnableVertexAttribArray(slot);
        // Whole numbers are scaled to -1..1 or 0..1, floats are passed on as they are. The buffer
        // is the one bound to `GL_ARRAY_BUFFER` now.
        glVertexAttribPointer(slot, count, kind, kind != GL_FLOAT, sizeof(Point), reinterpret_cast<void*>(at));
    };
    part(0, 3, GL_FLOAT, offsetof(Point, position));
    part(1, 4, GL_BYTE, offsetof(Point, normal));
    part(2, 4, GL_FLOAT, offsetof(Point, paint));
    part(3, 4, GL_UNSIGNED_BYTE, offsetof(Point, red));
}

// Distances are rounded up to a few steps, because the reach is part of a batch's key and odd
// values would make many small batches. A radius of 0.5 wants 75 m and gets 120; whatever wants
// more than 240 gets 0, which means any distance.
float reachOf(const Renderer& r, float radius) {
    float wanted = r.farthest > 0 ? r.farthest : radius > 2.2f ? 0 : radius * 120 + 15;
    constexpr float reaches[] = {30, 60, 120, 240};
    if (wanted > 0)
        for (float reach : reaches)
            if (reach >= wanted) return reach;
    return 0;
}

void place(Thing& t) {
    const Mesh& mesh = *t.mesh;
    const mat4& at = t.renderer->object().matrix();
    t.middle = vec3(at * vec4(mesh.middle, 1));
    // The largest of the three scales, so that the sphere still holds a mesh that is stretched one
    // way.
    t.radius = mesh.radius * std::max({glm::length(vec3(at[0])), glm::length(vec3(at[1])), glm::length(vec3(at[2]))});
}

size_t looksOf(const Renderer& r) {
    size_t sum = 0;
    auto add = [&](size_t value) { sum = (sum ^ value) * 0x9E3779B97F4A7C15u; };
    for (const MaterialRef& material : RenderParts::materials(r)) {
        for (uint32_t rgb : material->palette) add(rgb);
        // The cover goes into the upper half and the snow, in steps of 1/255, into the lower one,
        // so they don't mix.
        add(size_t(material->cover) << 32 | size_t(material->snow * 255));
    }
    return sum;
}

/// True for things that are large enough to matter for roofs and shadows far and wide.
static bool isBuilding(const Thing& t) { return t.radius > 3 && !t.moves && t.renderer->castsShadow; }

/// Takes a thing out of its batch without building the batch again: its triangles shrink to nothing.
static void hide(Thing& t) {
    if (!t.batch) return;
    static std::vector<uint32_t> nothing;
    for (auto [first, count, list] : t.pieces) {
        // Zeros make all corners of a triangle the same point, so it has no area. The list only
        // grows and is used again.
        nothing.resize(std::max(nothing.size(), size_t(count)), 0);
        all.corners.write((t.batch->cornerAt + first) * 4, nothing.data(), count * 4);
    }
    for (const Piece& piece : t.pieces) t.batch->gone += piece.count;
    // The number is worked out from the address, so `t` must be a reference into `all.things`,
    // never a copy.
    std::erase(t.batch->things, int(&t - all.things.data()));
    // More than a third gone makes a new build worthwhile: of 900 corners, 300 are not enough, 301
    // are. An empty batch is built again too, which gives its room back.
    if (t.batch->things.empty() || t.batch->gone * 3 > t.batch->from.back()) t.batch->stale = true;
    if (isBuilding(t)) all.version++;
    t.batch = nullptr;
    t.pieces.clear();
}

int newThing() {
    if (all.unused.empty()) {
        all.unused.push_back(int(all.things.size()));
        all.things.emplace_back();
    }
    int number = all.unused.back();
    all.unused.pop_back();
    return number;
}

void gather(int number) {
    for (int room = number; room >= 0;) {
        Thing& t = all.things[size_t(room)];
        hide(t);
        int next = std::exchange(t.next, -1);
        // The further rooms lose their numbers; the first one keeps its own, which is why `next`
        // was read before.
        if (room != number) t = {}, all.unused.push_back(room);
        room = next;
    }
    all.things[size_t(number)].mesh = all.things[size_t(number)].renderer->mesh();
}

static void settleRoom(int number, float reach) {
    Thing& t = all.things[size_t(number)];
    place(t);
    t.reach = reach;
    // Small things are grouped in smaller squares, and by storey: people in one room don't see the next.
    const float square = t.reach == 0 || t.reach > 60 ? 25 : 12.5f;
    // Rounded down, so a middle at 5 m gives storey 1 and one just below 0 gives -1. Things with a
    // radius of 12 or more share storey 0.
    const int storey = t.radius < 12 ? int(std::floor(t.middle.y / 3.7f)) : 0;
    std::array<int, 5> key{int(std::floor(t.middle.x / square)), int(std::floor(t.middle.z / square)), storey,
                           int(t.reach), t.renderer->castsShadow + 2 * t.moves};
    Batch& batch = all.batches[key];
    batch.reach = t.reach;
    batch.casts = t.renderer->castsShadow;
    batch.stale = true;
    batch.things.push_back(number);
    // A map doesn't move its entries when others are added, so this pointer stays valid.
    t.batch = &batch;
    if (isBuilding(t)) all.version++;
}

void settle(int number) {
    // Holds on to the whole mesh, because the thing's own reference is replaced by the first room
    // below.
    const MeshRef whole = all.things[size_t(number)].mesh;
    place(all.things[size_t(number)]);
    // Worked out once from the whole mesh, so that all its rooms vanish at the same distance.
    const float reach = reachOf(*all.things[size_t(number)].renderer, all.things[size_t(number)].radius);
    for (size_t i = 1; i < whole->rooms.size(); i++) {
        const int room = newThing();
        // Fetched again in each round, since `newThing` may have moved the vector.
        Thing& first = all.things[size_t(number)];
        all.things[size_t(room)] = {
            .renderer = first.renderer, .mesh = whole->rooms[i], .next = first.next, .moves = first.moves};
        first.next = room;
        settleRoom(room, reach);
    }
    if (!whole->rooms.empty()) all.things[size_t(number)].mesh = whole->rooms[0];
    settleRoom(number, reach);
}

/// Makes sure that this many points and corners can be stored.
static void fit(size_t points, size_t corners) {
    bool grew = all.points.fit(points * sizeof(Point));
    // Written so that both buffers are fitted even if the first one has already grown.
    grew |= all.corners.fit(corners * 4);
    if (!grew) return;
    glBindVertexArray(all.standing);
    glBindBuffer(GL_ARRAY_BUFFER, all.points.name);
    // This binding belongs to the vertex array, so the array has to be bound first.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, all.corners.name);
    describePoints();
    glBindVertexArray(0);
}

static void build(Batch& batch) {
    Points& s = all.scratch;
    s.clear();
    batch.low = vec3(1e9f);
    batch.high = vec3(-1e9f);
    batch.watched = false;
    for (int number : batch.things) {
        Thing& t = all.things[size_t(number)];
        std::array<size_t, listCount> before;
        // What each list holds before the thing is added; the growth afterwards is the thing's
        // piece.
        for (size_t k = 0; k < listCount; k++) before[k] = s.corners[k].size();
        s.add(*t.renderer, *t.mesh);
        t.pieces.clear();
        t.looks = looksOf(*t.renderer);
        batch.watched |= RenderParts::isWatched(*t.renderer);
        for (size_t k = 0; k < listCount; k++)
            if (s.corners[k].size() > before[k])
                t.pieces.push_back({uint32_t(before[k]), uint32_t(s.corners[k].size() - before[k]), uint8_t(k)});
    }
    for (const Point& p : s.points) {
        batch.low = glm::min(batch.low, p.position);
        batch.high = glm::max(batch.high, p.position);
    }
    if (!s.corners[listOf(Surface::cards, 1)].empty() || !s.corners[listOf(Surface::cards, 3)].empty())
        batch.low -= 2.f, batch.high += 2.f;  // leaves reach beyond their middles
    // Read before `from` is written anew, because the old size is needed to give the room back.
    const uint32_t oldCorners = batch.from.back();
    // Running sums: lists of 30, 0 and 12 corners begin at 0, 30 and 30 and end at 42. The pieces
    // are then shifted from their list to the batch.
    for (size_t k = 0; k < listCount; k++) batch.from[k + 1] = batch.from[k] + uint32_t(s.corners[k].size());
    for (int number : batch.things)
        for (Piece& piece : all.things[size_t(number)].pieces) piece.first += batch.from[piece.list];
    for (uint32_t corner : s.corners[listOf(Surface::sea, 3)])
        all.shore = std::max(all.shore, s.points[corner].position.z);

    // Given back before new room is taken, so that the batch can use its old place again.
    all.pointRoom.giveBack(batch.pointAt, batch.points);
    all.cornerRoom.giveBack(batch.cornerAt, oldCorners);
    batch.points = uint32_t(s.points.size());
    batch.pointAt = all.pointRoom.take(batch.points);
    batch.cornerAt = all.cornerRoom.take(batch.from.back());
    fit(all.pointRoom.end, all.cornerRoom.end);
    // Corners count from the batch's own first point, so they need no change wherever the points
    // end up.
    all.points.write(batch.pointAt * sizeof(Point), s.points.data(), s.points.size() * sizeof(Point));
    for (size_t k = 0; k < listCount; k++)
        if (!s.corners[k].empty())
            all.corners.write((batch.cornerAt + batch.from[k]) * 4, s.corners[k].data(), s.corners[k].size() * 4);
    batch.stale = batch.wasShown = false;
    batch.gone = 0;
}

void buildStale() {
    // Counts as if every stale batch went to the end, without the free ranges in between.
    size_t points = all.pointRoom.end, corners = all.cornerRoom.end;
    for (const auto& [key, batch] : all.batches) {
        if (!batch.stale) continue;
        for (int number : batch.things) {
            const Mesh& mesh = *all.things[size_t(number)].mesh;
            points += mesh.vertices.size();
            corners += mesh.indices.size();
        }
    }
    fit(points, corners);  // all at once, because growing copies everything
    for (auto& [key, batch] : all.batches)
        if (batch.stale) build(batch);
}
}  // namespace stock
