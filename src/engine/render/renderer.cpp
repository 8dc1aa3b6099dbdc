/*
 * Keeps an object's mesh and materials, and the lists through which drawing code learns what
 * changed, what was drawn and what can be worn. Changes to mesh, material or visibility pass
 * through `tell`, which queues a renderer once until `forget` clears its mark. `setDrawn` gathers
 * renderers in a list of its own until `forgetDrawn` resets them. Slots without a material share
 * one bare material, which `own` copies before handing it out for changes.
 */
#include "engine/render/renderer.h"

#include "engine/engine.h"
#include "engine/files/data.h"
#include "engine/render/colours.h"
#include "engine/render/painting.h"
#include "engine/render/renderers.h"
#include "engine/render/shapes.h"
#include "engine/render/things.h"
#include "engine/scene/scene.h"

namespace {
const ComponentType<Renderer> type("Renderer");

const MaterialRef& bare() {
    static const auto one = std::make_shared<Material>();
    return one;
}

/// The mesh of a list of shapes; one stored model is built once, however often it stands in the world.
MeshRef meshOf(const Data& shapes) {
    // The key is the address of the stored JSON, not its content, so equal lists stored in two
    // places give two meshes. The map is never destroyed and stays usable while the program ends.
    static auto* built = new std::unordered_map<const void*, MeshRef>;
    MeshRef& mesh = (*built)[&shapes.json()];
    if (!mesh) {
        Mesh fresh;
        addShapes(fresh, shapes);
        mesh = meshes::keep(std::move(fresh));
    }
    return mesh;
}
}  // namespace

std::vector<Renderer*>& RenderParts::worn() {
    static auto* list = new std::vector<Renderer*>;
    return *list;
}

void RenderParts::setWorn(Renderer& r, bool worn) {
    if (worn == (r.worn_ >= 0)) return;
    auto& list = RenderParts::worn();
    if (worn) {
        r.worn_ = int(list.size());
        list.push_back(&r);
        return;
    }
    // The last renderer moves into the gap, so removal takes no search but doesn't keep the order.
    // Removing A from A, B, C leaves C, B, with C now at index 0. The index of `r` is reset last
    // because `r` may itself be the last one.
    list.back()->worn_ = r.worn_;
    list[size_t(r.worn_)] = list.back();
    list.pop_back();
    r.worn_ = -1;
}

std::vector<Ref<Renderer>>& RenderParts::changes() {
    static auto* list = new std::vector<Ref<Renderer>>;
    return *list;
}

namespace {
std::vector<Ref<Renderer>> drawnNow;
}

void RenderParts::setDrawn(Renderer& r, const View& view) {
    // A second camera in the same frame doesn't list it again, but its components are still told.
    // One marked by `keepDrawn` isn't listed either, so `forgetDrawn` leaves its mark alone.
    if (!r.drawn_) drawnNow.push_back(r);
    r.drawn_ = true;
    announce(r, view);
}

void RenderParts::announce(const Renderer& r, const View& view) {
    if (view.mirrored) return;  // a reflection doesn't count as a camera
    for (Component* c : r.object().components())
        if (c && c->steps() & Component::willRender && c->runs()) Scene::guarded(*c, [&] { c->onWillRender(); });
}

// Unlike `announce`, this also counts components that aren't running at the moment.
bool RenderParts::isWatched(const Renderer& r) {
    const auto components = r.object().components();
    return std::any_of(components.begin(), components.end(),
                       [](const Component* c) { return c && c->steps() & Component::willRender; });
}

void RenderParts::forgetDrawn() {
    // A renderer may have been destroyed since it was listed, so each reference is tested first.
    for (const Ref<Renderer>& r : drawnNow)
        if (r) r->drawn_ = false;
    drawnNow.clear();
}

void RenderParts::tell(Renderer& r) {
    // Whoever takes the list must call `forget` on each renderer, or its later changes are never
    // queued.
    if (r.changed_ || drawsNothing()) return;
    r.changed_ = true;
    changes().push_back(r);
}

void Renderer::onCreate() {
    if (!drawsNothing()) object().tellMoves(Object::drawing);
}

// The worn list holds plain pointers, so a renderer has to leave it before its memory goes.
void Renderer::onDestroy() {
    if (thing_ >= 0) things::remove(thing_);
    RenderParts::setWorn(*this, false);
}

void Renderer::onSwitched(bool runs) {
    // Cleared at once, so that `wasDrawn` is false without waiting for the next `forgetDrawn`.
    if (!runs) drawn_ = false;
    RenderParts::tell(*this);
}

// Showing an object again counts as switching on only if the renderer itself runs.
void Renderer::onHidden(bool hidden) { onSwitched(!hidden && runs()); }

bool Renderer::visible() const { return visible_ && !object().isHidden(); }

void Renderer::setMesh(MeshRef mesh) {
    mesh_ = std::move(mesh);
    RenderParts::setWorn(*this, mesh_ && mesh_->wornBy);
    // Counts up to the highest slot in use: vertices in slots 0 and 2 need three materials. An
    // empty mesh still gets one.
    size_t slots = 1;
    if (mesh_)
        for (const Vertex& v : mesh_->vertices) slots = std::max(slots, size_t(v.slot) + 1);
    // The lists only grow, so materials set earlier survive a change to a mesh with fewer slots.
    // Both lists must keep the same length.
    if (materials_.size() < slots) {
        materials_.resize(slots, bare());
        owned_.resize(slots, false);
    }
    RenderParts::tell(*this);
}

MaterialRef Renderer::material(int slot) const {
    return slot >= 0 && size_t(slot) < materials_.size() ? materials_[size_t(slot)] : bare();
}

// A negative slot is ignored, a slot past the end makes the lists grow, and a null material
// becomes the bare one.
void Renderer::setMaterial(int slot, MaterialRef material) {
    if (slot < 0) return;
    if (materials_.size() <= size_t(slot)) {
        materials_.resize(size_t(slot) + 1, bare());
        owned_.resize(size_t(slot) + 1, false);
    }
    materials_[size_t(slot)] = material ? std::move(material) : bare();
    owned_[size_t(slot)] = false;
    RenderParts::tell(*this);
}

Material& Renderer::own(int slot) {
    slot = std::max(slot, 0);
    if (size_t(slot) >= owned_.size() || !owned_[size_t(slot)]) {
        setMaterial(slot, std::make_shared<Material>(*material(slot)));
        // Has to come after `setMaterial`, which marks the slot as shared. Later calls find the
        // mark and return the same copy without passing through `tell`.
        owned_[size_t(slot)] = true;
    }
    return *materials_[size_t(slot)];
}

void Renderer::setVisible(bool on) {
    if (visible_ == on) return;
    visible_ = on;
    if (!on) drawn_ = false;
    RenderParts::tell(*this);
}

void Renderer::read(const Data& data) {
    if (data.has("mesh"))
        setMesh(meshes::get(data.text("mesh"), data));
    else if (data.has("shapes"))
        setMesh(meshOf(data.field("shapes")));
    // Comes before the colours, which are laid over the material in slot 0 and would be lost if it
    // were set afterwards.
    if (data.has("material")) {
        int slot = 0;
        for (const Data& one : data.field("material").list()) setMaterial(slot++, materials::get(one.asText()));
    }
    // A colour's place in the mesh's list of names is its palette index, so the third name
    // replaces colour 2. Each round starts from the material the last one made, so several
    // replacements add up.
    for (const auto& [name, value] : data.field("colours").fields()) {
        const auto& names = mesh_ ? mesh_->colours : std::vector<std::string>{};
        auto found = std::find(names.begin(), names.end(), name);
        if (found == names.end())
            value.complain("this mesh has no colour " + name + " to replace");
        else
            setMaterial(0, materials::coloured(material(), int(found - names.begin()), readColour(value, 0)));
    }
    // Fields that are absent keep their present values.
    farthest = data.number("farthest", farthest);
    castsShadow = data.flag("castsShadow", castsShadow);
    darkensGround = data.flag("darkensGround", darkensGround);
    setVisible(data.flag("visible", visible_));
}
