// Chooses what a view sees of all things, and draws it.
#include "engine/render/renderers.h"
#include "engine/render/stock.h"
#include "engine/render/things.h"

using namespace stock;

// Must run before `has`, `draw`, `drawLarge` and `testHidden` for the same view, because they read
// the lists it fills.
void things::choose(const View& view) {
    all.seen.clear();
    all.boxes.clear();
    all.detail = painting::frame().detail;
    const bool tests = view.main && !view.mirrored;
    if (tests) hidden::look(view);
    for (Batch* b : all.order) {
        // `from` holds running offsets, so a last entry of 0 means the batch has no corners.
        if (!b->from.back()) continue;
        // The nearest point of the box, not its middle, decides the distance; it is 0 when the eye
        // is inside.
        vec3 nearest = glm::clamp(view.eye, b->low, b->high);
        float away = glm::distance(nearest, view.eye);
        if (b->reach && away > b->reach) continue;
        // A polished floor only reflects its room, a wet street only large things. Neither reflects what is hidden from
        // the camera itself.
        if (view.mirrored && (b->sight.hidden || away > (b->reach ? b->reach / 3 : view.open > 0.5f ? 150 : 25)))
            continue;
        if (!view.sees(b->low, b->high)) continue;
        if (tests && away > 0.5f) {
            // The box is noted before the hidden test, so that a hidden batch is asked about again
            // and can come back.
            all.boxes.push_back({&b->sight, b->low - 0.1f, b->high + 0.1f});
            if (hidden::isHidden(b->sight)) continue;
        }
        all.seen.push_back({away, b});
        b->shown = true;
        if (b->watched)
            for (int number : b->things) RenderParts::announce(*all.things[size_t(number)].renderer, view);
    }
    // Loose things don't enter `seen`, because `writeMoving` has already written their corners for
    // the frame. Here their renderers only learn that this view sees them.
    for (int number : all.loose) {
        Thing& t = all.things[size_t(number)];
        if (t.near && view.sees(t.middle, t.radius)) RenderParts::setDrawn(*t.renderer, view);
    }
    std::sort(all.seen.begin(), all.seen.end());
}

// Each surface owns `Mesh::finenesses` lists in a row, and equal offsets at both ends mean they
// are empty. Moving things count whichever view is current.
bool things::has(Surface surface) {
    const size_t first = listOf(surface), end = first + Mesh::finenesses;
    if (all.movedFrom[end] > all.movedFrom[first]) return true;
    return std::any_of(all.seen.begin(), all.seen.end(),
                       [&](auto& s) { return s.second->from[end] > s.second->from[first]; });
}

namespace {
void startList() {
    all.counts.clear();
    all.offsets.clear();
    all.bases.clear();
}

/// Adds a range of a batch's corners to the list.
void list(const Batch& b, uint32_t from, uint32_t to) {
    if (to == from) return;
    all.counts.push_back(GLsizei(to - from));
    // OpenGL wants a byte offset, and a corner index takes 4 bytes: `cornerAt` 1000 and `from` 200
    // give 4800.
    all.offsets.push_back(reinterpret_cast<const void*>(size_t(b.cornerAt + from) * 4));
    // Added to each index by OpenGL, so a batch's corners can count from its own first point.
    all.bases.push_back(GLint(b.pointAt));
}

void drawList() {
    if (all.counts.empty()) return;
    glBindVertexArray(all.standing);
    glMultiDrawElementsBaseVertex(GL_TRIANGLES, all.counts.data(), GL_UNSIGNED_INT, all.offsets.data(),
                                  GLsizei(all.counts.size()), all.bases.data());
    painting::drawn().calls += int(all.counts.size());
    for (GLsizei count : all.counts) painting::drawn().triangles += int(count) / 3;
}
}  // namespace

// Takes just the last fineness list of each surface, hence one range per surface instead of one
// per batch.
void things::drawLarge(Surface first, Surface end, float nearest) {
    startList();
    for (auto [away, b] : all.seen)
        for (size_t surface = size_t(first); away > nearest && surface < size_t(end); surface++)
            list(*b, b->from[listOf(Surface(surface), Mesh::finenesses - 1)], b->from[listOf(Surface(surface + 1))]);
    drawList();
}

void things::draw(Surface first, Surface end, float nearest, float farthest) {
    startList();
    for (auto [away, b] : all.seen) {
        // `seen` is sorted by distance, so nothing after this batch can be near enough.
        if (away > farthest) break;
        // The near limit is excluded and the far one included, so calls for up to 30 m and from 30
        // m don't draw a batch twice.
        if (away <= nearest) continue;
        // Surfaces lie one after another, so one range reaches up to `end`. Only the first
        // surface's lists before the chosen fineness are skipped.
        list(*b, b->from[listOf(first, finenessAt(away, all.detail))], b->from[listOf(end)]);
    }
    drawList();
    uint32_t from = all.movedFrom[listOf(first)], to = all.movedFrom[listOf(end)];
    if (to == from || nearest >= 0) return;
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

// `shown` gathers over all views since the last call, and renderers are told only when it changed.
// Calling this between views would split one frame into two.
void things::noteDrawn() {
    for (Batch* b : all.order) {
        if (b->shown != b->wasShown)
            for (int number : b->things) RenderParts::keepDrawn(*all.things[size_t(number)].renderer, b->shown);
        b->wasShown = b->shown;
        b->shown = false;
    }
}

void things::testHidden(const View& view) {
    if (view.main && !view.mirrored) hidden::ask(all.boxes);
}

void things::drawPictured(void (*bind)(const Material& material)) {
    // Each entry needs its own call, since `bind` may change the texture. The ranges are those
    // `writeMoving` put at the front of `movedCorners`.
    for (auto [material, from, count] : all.pictured) {
        bind(*material);
        glBindVertexArray(all.moving);
        glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, reinterpret_cast<const void*>(size_t(from) * 4));
    }
}

size_t things::batches() { return all.order.size(); }

// Works without `choose`, but overwrites the shared draw list. `batch` indexes `all.order`, so it
// must be below `batches()`, and `update` may renumber it. True can also come back when only the
// skipped first lists have corners.
bool things::drawBatch(size_t batch, const View& view, Surface first, Surface end) {
    const Batch* b = all.order[batch];
    if (b->from[listOf(end)] == b->from[listOf(first)] || !b->casts || (b->reach && b->reach < 60) ||
        !view.sees(b->low, b->high))
        return false;
    startList();
    for (size_t surface = size_t(first); surface < size_t(end); surface++)  // wires are too thin for a shadow
        list(*b, b->from[listOf(Surface(surface), 1)], b->from[listOf(Surface(surface + 1))]);
    drawList();
    return true;
}
