/*
 * Keeps a component's running state in step with its own flag and its object's, and hands every
 * change to the scene. Switching and dozing both set their flags first and then call
 * Scene::takeTurns, so the scene finds the new state. The table of type names that asset files use
 * is also kept here.
 */
#include "engine/scene/component.h"

#include <unordered_map>

#include "engine/base/log.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"

Component::~Component() = default;

void Component::setEnabled(bool on) {
    enabled_ = on;
    updateRuns();
}

void Component::updateRuns() {
    bool runs = enabled_ && object_->active_;
    if (!object_->active_) stopAll();  // switching an object off ends its routines; disabling a component doesn't
    if (runs == runs_) return;
    // Set before onSwitched is called, so a nested updateRuns finds the new state and returns
    // early.
    runs_ = runs;
    stir();
    Scene::takeTurns(*this);
    if (runs && !started_) Scene::enlist(*this);
    Scene::guarded(*this, [&] { onSwitched(runs); });
}

void Component::doze() {
    dozes_ = true;
    Scene::takeTurns(*this);
}

void Component::doze(float seconds) {
    doze();
    later(seconds, &Component::takeTurnsAgain);
}

void Component::endDoze() {
    cancel(&Component::takeTurnsAgain);
    takeTurnsAgain();
}

void Component::takeTurnsAgain() {
    dozes_ = false;
    Scene::takeTurns(*this);
}

void Component::keepRoutine(std::shared_ptr<routines::Root> root) {
    // Ended routines are swept out only when the vector would have to grow.
    if (routines_.size() >= 8 && routines_.size() == routines_.capacity())
        std::erase_if(routines_, [](auto& old) { return Running(old).done(); });
    routines_.push_back(std::move(root));
}

namespace {
auto& types() {
    // Built on first use and never freed, so other files can add types during static
    // initialisation in any order.
    static auto* all = new std::unordered_map<std::string, ComponentTypes::GetOrAdd>;
    return *all;
}
}  // namespace

void ComponentTypes::add(std::string_view name, GetOrAdd get) {
    if (!types().emplace(name, get).second) logFault("two component types are called " + std::string(name));
}

ComponentTypes::GetOrAdd ComponentTypes::find(std::string_view name) {
    auto found = types().find(std::string(name));
    return found == types().end() ? nullptr : found->second;
}
