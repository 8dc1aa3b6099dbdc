#include "engine/render/things.h"

#include "engine/render/cameras.h"
#include "engine/render/figure.h"
#include "engine/render/renderers.h"
#include "engine/render/stock.h"
#include "engine/scene/scene.h"

using namespace stock;

namespace {
constexpr double settlesAfter = 4;  // seconds without a move, after which a thing goes into a batch

void loosen(int number) {
    Thing& t = all.things[size_t(number)];
    t.movedAt = timeNow();
    t.moves = true;
    if (!t.batch) return;
    gather(number);
    all.loose.push_back(number);
}

void takeChanges() {
    for (const ObjectRef& object : Scene::takeMoved(Object::drawing)) {
        if (!object) continue;
        object->matrix();
        Renderer* r = object->get<Renderer>().get();
        if (r && RenderParts::thing(*r) >= 0) loosen(RenderParts::thing(*r));
    }
    auto& changes = RenderParts::changes();
    // A scene begins: everything goes into its batch at once.
    const bool opening = all.unused.size() == all.things.size();
    for (const Ref<Renderer>& changed : changes) {
        Renderer* r = changed.get();
        if (!r) continue;
        RenderParts::forget(*r);
        int number = RenderParts::thing(*r);
        bool shows = RenderParts::shows(*r) && !r->mesh()->wornBy;
        if (number >= 0 && (!shows || all.things[size_t(number)].batch)) things::remove(number), number = -1;
        if (number >= 0) {
            all.things[size_t(number)].mesh = r->mesh();
            all.things[size_t(number)].movedAt = timeNow();
        }
        if (!shows || number >= 0) continue;
        number = newThing();
        all.things[size_t(number)] = {.renderer = r, .mesh = r->mesh(), .movedAt = opening ? -1e9 : timeNow()};
        RenderParts::setThing(*r, number);
        all.loose.push_back(number);
        if (r->darkensGround) all.darkening.push_back(number);
    }
    changes.clear();
}

const Material* pictureOf(const Renderer& r) {
    for (const MaterialRef& material : RenderParts::materials(r))
        if (material->picture) return &*material;
    return nullptr;
}

void settleThoseAtRest() {
    const double now = timeNow();
    size_t kept = 0;
    for (int number : all.loose) {
        Thing& t = all.things[size_t(number)];
        if (!t.renderer || t.batch) continue;  // it was removed, or has settled
        if (now - t.movedAt > settlesAfter && !RenderParts::ownsMaterial(*t.renderer) && !pictureOf(*t.renderer))
            settle(number);
        else
            all.loose[kept++] = number;
    }
    all.loose.resize(kept);
}

/// Looks at some things in each frame: if a shared material got other colours, everything that uses it has changed.
void watchMaterials() {
    static size_t next = 0;
    for (int i = 0; i < 60 && !all.things.empty(); i++) {
        next = (next + 1) % all.things.size();
        Thing& t = all.things[next];
        if (!t.batch || t.batch->stale || t.looks == looksOf(*t.renderer)) continue;
        t.batch->stale = true;
    }
}

/// Two boxes for the shape of a thing, like a car's bonnet and cabin.
const painting::Boxes& outlineOf(Thing& t) {
    const Mesh& mesh = *t.mesh;
    if (std::exchange(t.outlined, &mesh) == &mesh) return t.outline;
    const float bonnet = glm::mix(mesh.low.y, mesh.high.y, 0.64f);
    painting::Boxes& boxes =
        t.outline = {.low = mesh.high, .high = mesh.low, .upperLow = mesh.high, .upperHigh = mesh.low};
    for (const Vertex& v : mesh.vertices) {
        const bool isUpper = v.position.y > bonnet;
        vec3 &low = isUpper ? boxes.upperLow : boxes.low, &high = isUpper ? boxes.upperHigh : boxes.high;
        low = glm::min(low, v.position);
        high = glm::max(high, v.position);
    }
    return boxes;
}

/// True if a person holds a thing, in a hand or in front of the body. A tray hangs beside the figure, not from its
/// bones.
bool isHeld(const Object& thing) {
    for (ObjectRef above = thing.parent(); above; above = above->parent()) {
        if (above->get<Figure>()) return true;
        for (const Object& part : above->children())
            if (part.get<Figure>()) return true;
    }
    return false;
}

/// Tells whether a camera sees a thing in this frame, directly or reflected in the ground.
class InSight {
public:
    InSight() {
        for (const Ref<Camera>& camera : cameras()) {
            if (!camera) continue;
            View& view = views_.emplace_back();
            view.matrix = camera->projection() * camera->view();
            view.findPlanes();
        }
    }
    bool has(const Thing& t) const {
        const vec3 below(t.middle.x, 2 * painting::frame().mirrorHeight - t.middle.y, t.middle.z);
        return std::any_of(views_.begin(), views_.end(), [&](const View& view) {
            return view.sees(t.middle, t.radius) || view.sees(below, t.radius);
        });
    }

private:
    std::vector<View> views_;
};

/// Writes the vertices of everything that moves, for this frame.
void writeMoving() {
    const InSight inSight;
    const Ref<Camera> camera = Camera::main();
    const vec3 eye = camera ? camera->object().position() : vec3(0);
    const bool cuts = camera && camera->cuts != Camera::uncut;
    auto write = [&](const Thing& t) {
        constexpr float near = 5;  // metres; a wall that is left out is never farther away
        const size_t from = all.moved.points.size();
        const float away = std::max(glm::distance(t.middle, eye) - t.radius, 0.f);
        all.moved.add(*t.renderer, *t.mesh, finenessAt(away, painting::frame().detail));
        if (cuts && glm::distance(t.middle, eye) < near && isHeld(t.renderer->object())) all.moved.hold(from);
    };
    all.moved.clear();
    all.movedCorners.clear();
    all.pictured.clear();
    for (int number : all.loose) {  // things with a picture first, each by itself
        Thing& t = all.things[size_t(number)];
        place(t);
        const Material* picture = pictureOf(*t.renderer);
        if (!picture) continue;
        write(t);
        const auto from = uint32_t(all.movedCorners.size());
        for (auto& list : all.moved.corners) {
            all.movedCorners.insert(all.movedCorners.end(), list.begin(), list.end());
            list.clear();
        }
        all.pictured.push_back({picture, from, uint32_t(all.movedCorners.size()) - from});
    }
    for (int number : all.loose) {
        Thing& t = all.things[size_t(number)];
        t.reach = reachOf(*t.renderer, t.radius);
        t.near = !t.reach || glm::distance(t.middle, eye) < t.reach + t.radius;
        if (!t.near) continue;
        if (!pictureOf(*t.renderer) && inSight.has(t)) write(t);
        // Only cars and carts cast a soft shadow. Smaller things are in somebody's hand, and doors are too thin. Things
        // that turn about their own middle hang in the air, like a Ferris wheel.
        const mat4& at = t.renderer->object().matrix();
        if (t.radius <= 0.9f || t.mesh->width <= 0.4f || !t.renderer->castsShadow ||
            t.middle.y - at[3].y <= 0.1f * t.radius)
            continue;
        painting::castShadow(at, outlineOf(t), true);
    }
    constexpr float far = 80;
    for (int number : all.darkening) {  // at rest, their full shadow is in the shadow map
        Thing& t = all.things[size_t(number)];
        if (t.batch && glm::distance(t.middle, eye) < far && inSight.has(t))
            painting::castShadow(t.renderer->object().matrix(), outlineOf(t), false);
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
    std::erase(all.darkening, number);
    all.unused.push_back(number);
}

void things::update() {
    takeChanges();
    settleThoseAtRest();
    watchMaterials();
    buildStale();
    if (all.order.size() != all.batches.size()) {
        all.order.clear();
        for (auto& [key, batch] : all.batches) all.order.push_back(&batch);
    }
    writeMoving();
}
