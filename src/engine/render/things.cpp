#include "engine/render/things.h"

#include <map>

#include "engine/render/hidden.h"
#include "engine/render/points.h"
#include "engine/render/renderers.h"
#include "engine/scene/scene.h"

namespace {
constexpr double settlesAfter = 4;  // seconds without a move
constexpr float reaches[] = {30, 60, 120, 240, 0};

struct Batch;
struct Piece {
    uint32_t first, count;  ///< corners within the batch
    uint8_t list;
};
struct Thing {
    Renderer* renderer = nullptr;
    MeshRef mesh;            ///< its renderer's, or one room of it
    int next = -1;           ///< the next room
    Batch* batch = nullptr;  ///< none: drawn anew each frame
    std::vector<Piece> pieces;
    vec3 middle{0};
    float radius = 0, reach = 0;
    double movedAt = 0;
    bool near = true;    ///< the eye is near enough for it
    bool moves = false;  ///< it moved before: then it settles apart from what never does
};

struct Batch {
    std::vector<int> things;
    std::array<uint32_t, listCount + 1> from{};  ///< first corner of each list
    std::vector<uint32_t> corners;
    uint32_t pointAt = 0, points = 0, cornerAt = 0;
    vec3 middle{0}, low{0}, high{0};
    float radius = 0, reach = 0;
    bool casts = true, stale = false;
    bool shown = false, wasShown = false;  ///< by any view of this frame, and of the last
    Sight sight;
};

/// Room in a buffer, handed out in ranges.
class Room {
public:
    uint32_t take(uint32_t count) {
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
    void giveBack(uint32_t at, uint32_t count) {
        if (!count) return;
        auto next = free_.upper_bound(at);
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
    uint32_t end = 0;

private:
    std::map<uint32_t, uint32_t> free_;
};

/// A buffer that keeps its content when it grows.
struct Store {
    GLuint name = 0;
    size_t bytes = 0;
    bool fit(size_t wanted) {
        if (wanted <= bytes) return false;
        size_t more = std::max(wanted + wanted / 4, size_t(1) << 20);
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
    void write(size_t at, const void* data, size_t count) const {
        glBindBuffer(GL_COPY_WRITE_BUFFER, name);
        glBufferSubData(GL_COPY_WRITE_BUFFER, GLintptr(at), GLsizeiptr(count), data);
    }
};

struct {
    std::vector<Thing> things;
    std::vector<int> unused, loose;
    std::map<std::array<int, 5>, Batch> batches;  ///< by square, storey, reach, and what else keeps things apart
    std::vector<Batch*> order;
    Room pointRoom, cornerRoom;
    Store points, corners;
    GLuint standing = 0, moving = 0;
    gl::Stream movingPoints, movingCorners;
    Points scratch, moved;
    std::array<uint32_t, listCount + 1> movedFrom{};
    std::vector<uint32_t> movedCorners;
    struct Pictured {
        int texture;
        uint32_t from, count;
    };
    std::vector<Pictured> pictured;  ///< those that show a texture of their own
    int version = 0;
    float shore = -1e6f;

    // What the view in hand sees.
    float detail = 1e9f;  ///< metres from which on fine things are left out
    std::vector<std::pair<float, const Batch*>> seen;
    std::vector<hidden::Box> boxes;
    std::vector<GLsizei> counts;
    std::vector<const void*> offsets;
    std::vector<GLint> bases;
} all;

/// Where a surface begins, without what is too fine.
size_t listOf(Surface surface, size_t fine = 0) { return size_t(surface) * Mesh::finenesses + fine; }

void describePoints() {
    auto part = [](GLuint slot, GLint count, GLenum kind, size_t at) {
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, count, kind, kind != GL_FLOAT, sizeof(Point), reinterpret_cast<void*>(at));
    };
    part(0, 3, GL_FLOAT, offsetof(Point, position));
    part(1, 3, GL_BYTE, offsetof(Point, normal));
    part(2, 4, GL_FLOAT, offsetof(Point, paint));
    part(3, 4, GL_UNSIGNED_BYTE, offsetof(Point, red));
}

/// How far away a thing of this size is still worth drawing.
float reachOf(const Renderer& r, float radius) {
    float wanted = r.farthest > 0 ? r.farthest : radius > 2.2f ? 0 : radius * 120 + 15;
    if (wanted > 0)
        for (float reach : reaches)
            if (reach >= wanted) return reach;
    return 0;
}

void place(Thing& t) {
    const Mesh& mesh = *t.mesh;
    const mat4& at = t.renderer->object().matrix();
    t.middle = vec3(at * vec4(mesh.middle, 1));
    t.radius = mesh.radius * std::max({glm::length(vec3(at[0])), glm::length(vec3(at[1])), glm::length(vec3(at[2]))});
}

/// Large enough to matter for roofs and shadows far and wide.
bool isBuilding(const Thing& t) { return t.radius > 3 && !t.moves && t.renderer->castsShadow; }

/// Takes a thing out of its batch without building that anew: its triangles lose their size.
void hide(Thing& t) {
    if (!t.batch) return;
    static std::vector<uint32_t> nothing;
    for (auto [first, count, list] : t.pieces) {
        nothing.resize(std::max(nothing.size(), size_t(count)), 0);
        std::fill_n(&t.batch->corners[first], count, 0);
        all.corners.write((t.batch->cornerAt + first) * 4, nothing.data(), count * 4);
    }
    std::erase(t.batch->things, int(&t - all.things.data()));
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

/// Takes a thing with all its rooms out of their batches; it is one piece again.
void gather(int number) {
    for (int room = number; room >= 0;) {
        Thing& t = all.things[size_t(room)];
        hide(t);
        int next = std::exchange(t.next, -1);
        if (room != number) t = {}, all.unused.push_back(room);
        room = next;
    }
    all.things[size_t(number)].mesh = all.things[size_t(number)].renderer->mesh();
}

void loosen(int number) {
    Thing& t = all.things[size_t(number)];
    t.movedAt = timeNow();
    t.moves = true;
    if (!t.batch) return;
    gather(number);
    all.loose.push_back(number);
}

void settle(int number, float reach) {
    Thing& t = all.things[size_t(number)];
    place(t);
    t.reach = reach;
    // Small things stand in smaller squares, storey by storey: whoever is in one room does not see the next.
    const float square = t.reach == 0 || t.reach > 60 ? 25 : 12.5f;
    const int storey = t.radius < 12 ? int(std::floor(t.middle.y / 3.7f)) : 0;
    std::array<int, 5> key{int(std::floor(t.middle.x / square)), int(std::floor(t.middle.z / square)), storey,
                           int(t.reach), t.renderer->castsShadow + 2 * t.moves};
    Batch& batch = all.batches[key];
    batch.reach = t.reach;
    batch.casts = t.renderer->castsShadow;
    batch.stale = true;
    batch.things.push_back(number);
    t.batch = &batch;
    if (isBuilding(t)) all.version++;
}

void settleAll(int number) {
    const MeshRef whole = all.things[size_t(number)].mesh;
    place(all.things[size_t(number)]);
    const float reach = reachOf(*all.things[size_t(number)].renderer, all.things[size_t(number)].radius);
    for (size_t i = 1; i < whole->rooms.size(); i++) {
        const int room = newThing();
        Thing& first = all.things[size_t(number)];
        all.things[size_t(room)] = {
            .renderer = first.renderer, .mesh = whole->rooms[i], .next = first.next, .moves = first.moves};
        first.next = room;
        settle(room, reach);
    }
    if (!whole->rooms.empty()) all.things[size_t(number)].mesh = whole->rooms[0];
    settle(number, reach);
}

void build(Batch& batch) {
    Points& s = all.scratch;
    s.clear();
    batch.low = vec3(1e9f);
    batch.high = vec3(-1e9f);
    for (int number : batch.things) {
        Thing& t = all.things[size_t(number)];
        std::array<size_t, listCount> before;
        for (size_t k = 0; k < listCount; k++) before[k] = s.corners[k].size();
        s.add(*t.renderer, *t.mesh);
        t.pieces.clear();
        for (size_t k = 0; k < listCount; k++)
            if (s.corners[k].size() > before[k])
                t.pieces.push_back({uint32_t(before[k]), uint32_t(s.corners[k].size() - before[k]), uint8_t(k)});
    }
    for (const Point& p : s.points) {
        batch.low = glm::min(batch.low, p.position);
        batch.high = glm::max(batch.high, p.position);
    }
    if (!s.corners[listOf(Surface::cards)].empty() || !s.corners[listOf(Surface::cards, 2)].empty())
        batch.low -= 2.f, batch.high += 2.f;  // leaves are wider than their middles
    const auto oldCorners = uint32_t(batch.corners.size());
    batch.corners.clear();
    for (size_t k = 0; k < listCount; k++) {
        batch.from[k] = uint32_t(batch.corners.size());
        batch.corners.insert(batch.corners.end(), s.corners[k].begin(), s.corners[k].end());
    }
    batch.from[listCount] = uint32_t(batch.corners.size());
    for (int number : batch.things)
        for (Piece& piece : all.things[size_t(number)].pieces) piece.first += batch.from[piece.list];
    for (uint32_t corner : s.corners[listOf(Surface::sea, 2)])
        all.shore = std::max(all.shore, s.points[corner].position.z);

    batch.middle = (batch.low + batch.high) / 2.f;
    batch.radius = glm::distance(batch.middle, batch.high);
    all.pointRoom.giveBack(batch.pointAt, batch.points);
    all.cornerRoom.giveBack(batch.cornerAt, oldCorners);
    batch.points = uint32_t(s.points.size());
    batch.pointAt = all.pointRoom.take(batch.points);
    batch.cornerAt = all.cornerRoom.take(uint32_t(batch.corners.size()));
    bool grew = all.points.fit(all.pointRoom.end * sizeof(Point));
    grew |= all.corners.fit(all.cornerRoom.end * 4);
    if (grew) {
        glBindVertexArray(all.standing);
        glBindBuffer(GL_ARRAY_BUFFER, all.points.name);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, all.corners.name);
        describePoints();
        glBindVertexArray(0);
    }
    all.points.write(batch.pointAt * sizeof(Point), s.points.data(), s.points.size() * sizeof(Point));
    all.corners.write(batch.cornerAt * 4, batch.corners.data(), batch.corners.size() * 4);
    batch.stale = batch.wasShown = false;
}

void takeChanges() {
    for (const ObjectRef& object : Scene::takeMoved(Object::drawing)) {
        if (!object) continue;
        object->matrix();
        Renderer* r = object->get<Renderer>().get();
        if (r && RenderParts::thing(*r) >= 0) loosen(RenderParts::thing(*r));
    }
    auto& changes = RenderParts::changes();
    const bool opening = all.unused.size() == all.things.size();  // a scene begins: everything takes its place at once
    for (const Ref<Renderer>& changed : changes) {
        Renderer* r = changed.get();
        if (!r) continue;
        RenderParts::forget(*r);
        int number = RenderParts::thing(*r);
        bool shows = RenderParts::shows(*r) && !r->skinned() && !r->mesh()->wornBy;
        if (number >= 0 && (!shows || all.things[size_t(number)].batch)) things::remove(number), number = -1;
        if (!shows || number >= 0) continue;
        number = newThing();
        all.things[size_t(number)] = {.renderer = r, .mesh = r->mesh(), .movedAt = opening ? -1e9 : timeNow()};
        RenderParts::setThing(*r, number);
        all.loose.push_back(number);
    }
    changes.clear();
}

int pictureOf(const Renderer& r) {
    for (const MaterialRef& material : RenderParts::materials(r))
        if (material->picture) return material->picture;
    return 0;
}

void settleThoseAtRest() {
    const double now = timeNow();
    size_t kept = 0;
    for (int number : all.loose) {
        Thing& t = all.things[size_t(number)];
        if (!t.renderer || t.batch) continue;  // left meanwhile
        if (now - t.movedAt > settlesAfter && !RenderParts::ownsMaterial(*t.renderer) && !pictureOf(*t.renderer))
            settleAll(number);
        else
            all.loose[kept++] = number;
    }
    all.loose.resize(kept);
}

/// What moves, placed and sorted for this frame.
void writeMoving() {
    const Ref<Camera> camera = Camera::main();
    const vec3 eye = camera ? camera->object().position() : vec3(0);
    all.moved.clear();
    all.movedCorners.clear();
    all.pictured.clear();
    for (int number : all.loose) {  // pictures first, each for itself
        Thing& t = all.things[size_t(number)];
        int picture = pictureOf(*t.renderer);
        if (!picture) continue;
        all.moved.add(*t.renderer, *t.mesh);
        const auto from = uint32_t(all.movedCorners.size());
        for (auto& list : all.moved.corners) {
            all.movedCorners.insert(all.movedCorners.end(), list.begin(), list.end());
            list.clear();
        }
        all.pictured.push_back({picture, from, uint32_t(all.movedCorners.size()) - from});
    }
    for (int number : all.loose) {
        Thing& t = all.things[size_t(number)];
        place(t);
        t.reach = reachOf(*t.renderer, t.radius);
        t.near = !t.reach || glm::distance(t.middle, eye) < t.reach + t.radius;
        if (!t.near) continue;
        if (!pictureOf(*t.renderer)) all.moved.add(*t.renderer, *t.mesh);
        if (t.radius > 0.9f && t.renderer->castsShadow)  // cars and carts; smaller things are in somebody's hand
            painting::castShadow({t.middle.x, t.renderer->object().position().y, t.middle.z}, t.radius,
                                 t.radius * 0.6f);
    }
    for (size_t k = 0; k < listCount; k++) {
        all.movedFrom[k] = uint32_t(all.movedCorners.size());
        all.movedCorners.insert(all.movedCorners.end(), all.moved.corners[k].begin(), all.moved.corners[k].end());
    }
    all.movedFrom[listCount] = uint32_t(all.movedCorners.size());
    if (all.movedCorners.empty()) return;
    glBindVertexArray(all.moving);
    all.movingPoints.send(GL_ARRAY_BUFFER, std::span<const Point>(all.moved.points));
    all.movingCorners.send(GL_ELEMENT_ARRAY_BUFFER, std::span<const uint32_t>(all.movedCorners));
    describePoints();
    glBindVertexArray(0);
}
}  // namespace

void things::start() {
    glGenVertexArrays(1, &all.standing);
    glGenVertexArrays(1, &all.moving);
    hidden::start();
}

void things::remove(int number) {
    gather(number);
    Thing& t = all.things[size_t(number)];
    RenderParts::setThing(*t.renderer, -1);
    t = {};
    std::erase(all.loose, number);
    all.unused.push_back(number);
}

void things::update() {
    takeChanges();
    settleThoseAtRest();
    for (auto& [key, batch] : all.batches)
        if (batch.stale) build(batch);
    if (all.order.size() != all.batches.size()) {
        all.order.clear();
        for (auto& [key, batch] : all.batches) all.order.push_back(&batch);
    }
    writeMoving();
}

void things::choose(const View& view) {
    all.seen.clear();
    all.boxes.clear();
    all.detail = painting::frame().detail;
    const bool tests = view.main && !view.mirrored;
    if (tests) hidden::look(view);
    for (Batch* b : all.order) {
        if (b->corners.empty()) continue;
        vec3 nearest = glm::clamp(view.eye, b->low, b->high);
        float away = glm::distance(nearest, view.eye);
        if (b->reach && away > b->reach) continue;
        // A floor shows its room, a wet street what is large; neither shows what is hidden from the eye itself.
        if (view.mirrored && (b->sight.hidden || away > (b->reach ? b->reach / 3 : view.open > 0.5f ? 150 : 25)))
            continue;
        if (!view.sees(b->middle, b->radius)) continue;
        if (tests && away > 0.5f) {
            all.boxes.push_back({&b->sight, b->low - 0.1f, b->high + 0.1f});
            if (hidden::isHidden(b->sight)) continue;
        }
        all.seen.push_back({away, b});
        b->shown = true;
    }
    for (int number : all.loose) {
        Thing& t = all.things[size_t(number)];
        if (t.near && view.sees(t.middle, t.radius)) RenderParts::setDrawn(*t.renderer);
    }
    std::sort(all.seen.begin(), all.seen.end());
}

bool things::has(Surface surface) {
    const size_t first = listOf(surface), end = first + Mesh::finenesses;
    if (all.movedFrom[end] > all.movedFrom[first]) return true;
    return std::any_of(all.seen.begin(), all.seen.end(),
                       [&](auto& s) { return s.second->from[end] > s.second->from[first]; });
}

void things::draw(Surface first, Surface end, float farthest) {
    all.counts.clear();
    all.offsets.clear();
    all.bases.clear();
    for (auto [away, b] : all.seen) {
        if (away > farthest) break;
        size_t fine = away < all.detail ? 0 : away < all.detail * 3.5f ? 1 : 2;
        uint32_t from = b->from[listOf(first, fine)], to = b->from[listOf(end)];
        if (to == from) continue;
        all.counts.push_back(GLsizei(to - from));
        all.offsets.push_back(reinterpret_cast<const void*>(size_t(b->cornerAt + from) * 4));
        all.bases.push_back(GLint(b->pointAt));
        painting::drawn().triangles += int(to - from) / 3;
    }
    if (!all.counts.empty()) {
        glBindVertexArray(all.standing);
        glMultiDrawElementsBaseVertex(GL_TRIANGLES, all.counts.data(), GL_UNSIGNED_INT, all.offsets.data(),
                                      GLsizei(all.counts.size()), all.bases.data());
        painting::drawn().calls += int(all.counts.size());
    }
    uint32_t from = all.movedFrom[listOf(first)], to = all.movedFrom[listOf(end)];
    if (to == from) return;
    glBindVertexArray(all.moving);
    glDrawElements(GL_TRIANGLES, GLsizei(to - from), GL_UNSIGNED_INT, reinterpret_cast<const void*>(size_t(from) * 4));
    painting::drawn().triangles += int(to - from) / 3;
    painting::drawn().calls++;
}

void things::drawOne() {
    if (all.order.empty()) return;
    glBindVertexArray(all.standing);
    glDrawElements(GL_TRIANGLES, 3, GL_UNSIGNED_INT, nullptr);
}

void things::noteDrawn() {
    for (Batch* b : all.order) {
        if (b->shown != b->wasShown)
            for (int number : b->things) RenderParts::keepDrawn(*all.things[size_t(number)].renderer, b->shown);
        b->wasShown = b->shown;
        b->shown = false;
    }
}

void things::testHidden(const View& view) {
    if (view.main && !view.mirrored) hidden::ask(view, all.boxes);
}

void things::drawPictured(void (*bind)(int texture)) {
    for (auto [texture, from, count] : all.pictured) {
        bind(texture);
        glBindVertexArray(all.moving);
        glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<const void*>(size_t(from) * 4));
    }
}

size_t things::batches() { return all.order.size(); }

bool things::drawBatch(size_t batch, const View& view, Surface first, Surface end) {
    const Batch* b = all.order[batch];
    uint32_t from = b->from[listOf(first)], to = b->from[listOf(end)];
    if (to == from || !b->casts || (b->reach && b->reach < 60) || !view.sees(b->middle, b->radius)) return false;
    glBindVertexArray(all.standing);
    glDrawElementsBaseVertex(GL_TRIANGLES, GLsizei(to - from), GL_UNSIGNED_INT,
                             reinterpret_cast<const void*>(size_t(b->cornerAt + from) * 4), GLint(b->pointAt));
    return true;
}

void things::bounds(vec3& low, vec3& high) {
    low = vec3(1e9f);
    high = vec3(-1e9f);
    for (const Thing& t : all.things)
        if (t.batch && t.radius < 200) {  // not the sea, nor the hills beyond
            low = glm::min(low, t.middle - t.radius);
            high = glm::max(high, t.middle + t.radius);
        }
}

std::vector<things::Pane> things::panes(Surface surface) {
    std::vector<Pane> found;
    for (const Thing& t : all.things) {
        if (!t.batch) continue;
        const Mesh& mesh = *t.mesh;
        const mat4& at = t.renderer->object().matrix();
        for (const Mesh::Part& part : mesh.parts) {
            if (part.surface != surface) continue;
            for (uint32_t i = part.first; i < part.first + part.count; i += 3) {
                auto corner = [&](uint32_t k) {
                    return vec3(at * vec4(mesh.vertices[mesh.indices[i + k]].position, 1));
                };
                vec3 a = corner(0), b = corner(1), c = corner(2);
                const vec3 out = glm::cross(c - a, b - a);
                const Vertex& v = mesh.vertices[mesh.indices[i]];
                found.push_back({(a + b + c) / 3.f, normalized(out), glm::length(out) / 2,
                                 uint32_t(v.red << 16 | v.green << 8 | v.blue)});
            }
        }
    }
    return found;
}

float things::floorBelow(vec3 point, float otherwise) {
    float best = 4;
    for (const Batch* b : all.order) {
        if (point.x < b->low.x || point.z < b->low.z || point.x > b->high.x || point.z > b->high.z ||
            b->low.y > point.y || b->high.y < point.y - best)
            continue;
        for (int number : b->things) {
            const Thing& t = all.things[size_t(number)];
            if (flatDistance(t.middle, point) > t.radius) continue;
            const vec3 eye = t.renderer->object().toLocal(point);
            for (const Mesh::Part& part : t.mesh->parts) {
                if (part.surface != Surface::boards && part.surface != Surface::tiles &&
                    part.surface != Surface::asphalt && part.surface != Surface::court)
                    continue;
                for (uint32_t i = part.first; i < part.first + part.count; i += 3) {
                    auto corner = [&](uint32_t k) { return t.mesh->vertices[t.mesh->indices[i + k]].position; };
                    const vec3 a = corner(0), b = corner(1), c = corner(2);
                    if (std::abs(a.y - b.y) + std::abs(a.y - c.y) > 0.01f || a.y > eye.y || eye.y - a.y > best)
                        continue;
                    auto side = [&](vec3 p, vec3 q) {
                        return (q.x - p.x) * (eye.z - p.z) - (q.z - p.z) * (eye.x - p.x);
                    };
                    const float u = side(a, b), v = side(b, c), w = side(c, a);
                    if ((u >= 0 && v >= 0 && w >= 0) || (u <= 0 && v <= 0 && w <= 0)) best = eye.y - a.y;
                }
            }
        }
    }
    return best < 4 ? point.y - best : otherwise;
}

int things::version() { return all.version; }
float things::shore() { return all.shore; }
