/*
 * Keeps the tree of objects: who hangs below whom, what is on or hidden, where things are and
 * which components they carry. Being on and being hidden are pushed down the tree as soon as they
 * change, while matrices are only marked stale and worked out when somebody asks. Each living
 * object is also listed under its name, which lets look-ups give up early. Removal has two stages:
 * objects and components perish at once, and the scene is then asked to clear up.
 */
#include "engine/scene/object.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/scene.h"

Object::Object(Name name) : name_(name) {
    auto& bearers = name_.entry().bearers;
    bearerIndex_ = uint32_t(bearers.size());
    bearers.push_back(this);
}

Object::~Object() {
    for (Component* c : components_) delete c;
}

// Moves the last bearer into this object's slot, which saves a search but doesn't keep the order.
// The moved bearer has to learn its new index, or its own removal would hit the wrong slot.
void Object::forgetName() {
    auto& bearers = name_.entry().bearers;
    bearers[bearerIndex_] = bearers.back();
    bearers[bearerIndex_]->bearerIndex_ = bearerIndex_;
    bearers.pop_back();
}

void Object::rename(Name name) {
    if (name == name_) return;
    // perishAll has already taken the object off its name's list, so only the name itself changes.
    if (perished()) {
        name_ = name;
        return;
    }
    forgetName();
    name_ = name;
    auto& bearers = name_.entry().bearers;
    bearerIndex_ = uint32_t(bearers.size());
    bearers.push_back(this);
}

void Object::setLayer(Layer layer, bool withChildren) {
    layer_ = layer;
    for (Component* c : components_)
        if (c) c->onSwitched(c->runs());  // colliders read their new layer here
    if (withChildren)
        for (Object& child : children()) child.setLayer(layer, true);
}

// --- hierarchy

ObjectRef Object::root() {
    Object* top = this;
    while (top->parent_) top = top->parent_;
    return top;
}

// An object counts as below itself, so setParent also refuses an object as its own parent.
bool Object::isBelow(const Object& ancestor) const {
    for (const Object* o = this; o; o = o->parent_)
        if (o == &ancestor) return true;
    return false;
}

int Object::childCount() const {
    if (!gaps_) return int(children_.size());
    return int(children_.size() - size_t(std::count(children_.begin(), children_.end(), nullptr)));
}

// Null when the index is negative or past the last child.
ObjectRef Object::child(int index) const {
    for (Object& child : children())
        if (index-- == 0) return child;
    return nullptr;
}

ObjectRef Object::childNamed(std::string_view name) const {
    // A name without an entry belongs to no object. With one, comparing the entries' addresses
    // replaces comparing text.
    const Name::Entry* known = Name::known(name);
    if (!known) return nullptr;
    for (Object& child : children())
        if (&child.name_.entry() == known) return child;
    return nullptr;
}

int Object::siblingIndex() const {
    int index = 0;
    for (const Object* sibling : siblings()) {
        if (sibling == this) return index;
        // Emptied slots aren't counted.
        if (sibling) index++;
    }
    return -1;
}

// Keeps the object's place, rotation and size in the world where the new parent allows it.
void Object::setParent(ObjectRef newParent) {
    Object* parent = newParent.get();
    if (parent == parent_) return;
    if (parent && parent->isBelow(*this)) {
        logFault(path() + " can't hang below itself");
        return;
    }
    // Read before parent_ changes, because they are worked out through the old parent.
    vec3 at = position(), worldSize = size(), oldOuter = parent_ ? parent_->size() : vec3(1);
    quat turn = rotation();
    unlink();
    parent_ = parent;
    if (parent)
        parent->children_.push_back(this);
    else
        Scene::adopt(*this);
    vec3 outer = parent ? parent->size() : vec3(1);
    // World size 2 below a parent of size 4 gives local size 0.5. Where the old parent's size was
    // 0 the world size is 0 too, and dividing it would wipe out the local size.
    for (int i = 0; i < 3; i++)  // a parent of size 0, such as a bag, leaves the object's size as it is
        if (outer[i] != 0 && oldOuter[i] != 0) localSize_[i] = worldSize[i] / outer[i];
    // The setters in setPose do nothing when the local values happen to stay equal, but the matrix
    // is out of date all the same under a new parent.
    moved();
    setPose(at, turn);
    Scene::reparented++;
    updateActive();
    updateHidden();
}

// The slot is emptied, not erased, so the other children keep their places in the list. parent_ is
// left as it is: setParent replaces it, and during destroy the components can still reach the
// parent.
void Object::unlink() {
    if (!parent_) return Scene::release(*this);
    auto& list = parent_->children_;
    *std::find(list.begin(), list.end(), this) = nullptr;
    Scene::tidy(*parent_);
}

// --- on and off

void Object::setOn(bool on) {
    if (on_ == on) return;
    on_ = on;
    updateActive();
}

// An unchanged result ends the walk, since everything below depends on it alone and on its own
// flags.
void Object::updateActive() {
    bool active = on_ && (!parent_ || parent_->active_);
    if (active == active_) return;
    active_ = active;
    // Goes by index because onSwitched may add components, and the vector may then move its
    // contents.
    for (size_t i = 0; i < components_.size(); i++)
        if (components_[i]) components_[i]->updateRuns();
    for (Object& child : children()) child.updateActive();
}

void Object::setHidden(bool hidden) {
    hidden_ = hidden;
    updateHidden();
}

void Object::updateHidden() {
    bool unseen = hidden_ || (parent_ && parent_->unseen_);
    if (unseen == unseen_) return;
    unseen_ = unseen;
    for (size_t i = 0; i < components_.size(); i++)
        if (components_[i]) components_[i]->onHidden(unseen);
    for (Object& child : children()) child.updateHidden();
}

// --- place

void Object::moved() {
    // Stands before the early return, so that an object already stale still informs mirrors that
    // haven't been told.
    if (mirrors_ & ~told_) Scene::tell(*this);
    if (stale_) return;  // then everything below is stale already
    stale_ = true;
    for (Object* child : children_)
        if (child) child->moved();
}

void Object::tellMoves(Mirror mirror) {
    mirrors_ |= mirror;
    Scene::tell(*this);
}

// Asks the parent first, so an object with a fresh matrix never has a stale parent; moved relies
// on this when it stops at a stale object. The placer comes before the local values are read, so
// that any change it makes to them counts.
void Object::setMatrix() const {
    if (parent_) parent_->matrix();
    if (placer_) placer_->place();
    rotation_ = localRotation_;
    size_ = localSize_;
    if (parent_) {
        rotation_ = parent_->rotation_ * localRotation_;
        size_ = parent_->size_ * localSize_;
    }
    mat4 local = glm::mat4_cast(localRotation_);
    // Scales the columns of the rotation, so a point is sized first, then turned, then shifted.
    for (int i = 0; i < 3; i++) local[i] *= localSize_[i];
    local[3] = vec4(localPosition_, 1);
    matrix_ = parent_ ? parent_->matrix_ * local : local;
    stale_ = false;
}

vec3 Object::size() const {
    if (!stale_) return size_;
    // Needs neither position nor rotation, so the matrix stays stale.
    return parent_ ? parent_->size() * localSize_ : localSize_;
}

vec3 Object::toLocal(vec3 point) const {
    const mat4& m = matrix();
    vec3 away = point - vec3(m[3]), local(0);
    glm::mat3 axes(m);
    float determinant = glm::determinant(axes);
    if (std::abs(determinant) > 1e-12f) return glm::inverse(axes) * away;
    // With axes of length 2, 0 and 1, a point 4 along the first gives 2 * 4 / 4 = 2 there; the
    // axis of size 0 gives 0.
    for (int i = 0; i < 3; i++) {  // an axis has size 0, so there is no inverse: solve for the other axes
        float length = glm::dot(axes[i], axes[i]);
        if (length > 1e-12f) local[i] = glm::dot(axes[i], away) / length;
    }
    return local;
}

void Object::setLocalPosition(vec3 position) {
    if (position == localPosition_) return;
    localPosition_ = position;
    moved();
}
void Object::setLocalRotation(const quat& rotation) {
    if (rotation == localRotation_) return;
    localRotation_ = rotation;
    moved();
}
void Object::setLocalSize(vec3 size) {
    if (size == localSize_) return;
    localSize_ = size;
    moved();
}
// One call of moved covers all three values.
void Object::setLocalPose(vec3 position, const quat& rotation, vec3 size) {
    if (position == localPosition_ && rotation == localRotation_ && size == localSize_) return;
    localPosition_ = position;
    localRotation_ = rotation;
    localSize_ = size;
    moved();
}
void Object::setPosition(vec3 position) { setLocalPosition(parent_ ? parent_->toLocal(position) : position); }
void Object::setRotation(const quat& rotation) {
    // Undoes the parent's rotation, so that multiplying by it in setMatrix gives the rotation
    // asked for.
    setLocalRotation(parent_ ? glm::inverse(parent_->rotation()) * rotation : rotation);
}
void Object::setPose(vec3 position, const quat& rotation) {
    setPosition(position);
    setRotation(rotation);
}
void Object::lookAt(vec3 point) { setRotation(lookRotation(point - position(), rotation())); }

// --- components

void Object::attach(Component* component, uint16_t steps, uint32_t hears) {
    component->object_ = this;
    component->steps_ = steps;
    component->hears_ = hears;
    components_.push_back(component);
    changed_ = true;
    Scene::enlist(*component);
    Scene::guarded(*component, [&] { component->onCreate(); });
    if (!component->perished()) component->updateRuns();
    // Colliders keep note of who listens for touches, and renderers of who overrides `onWillRender`: update both.
    if (steps & (Component::touch | Component::willRender) && mirrors_ & ~told_) Scene::tell(*this);
}

// Pending work ends first, then handles become null, and only then do onSwitched and onDestroy
// run. A component of another object is left alone.
void Object::remove(Ref<Component> ref) {
    Component* component = ref.get();
    if (!component || component->object_ != this) return;
    component->stopAll();
    component->cancelAll();
    component->perish();
    changed_ = true;
    // A component that wasn't running gets no onSwitched, only onDestroy.
    const bool ran = std::exchange(component->runs_, false);
    Scene::takeTurns(*component);
    if (ran) {
        Scene::guarded(*component, [&] { component->onSwitched(false); });
    }
    Scene::guarded(*component, [&] { component->onDestroy(); });
    Scene::tidy(*this);
}

// --- look-ups

ObjectRef Object::findContaining(std::string_view part) const {
    if (!on_) return nullptr;
    if (name_.contains(part)) return const_cast<Object*>(this);
    for (Object& child : children())
        if (ObjectRef found = child.findContaining(part)) return found;
    return nullptr;
}

ObjectRef Object::findNamed(std::string_view name, bool alsoOff) const {
    const Name::Entry* known = Name::known(name);
    if (!known || known->bearers.empty()) return nullptr;
    // A lambda can't name itself, so it is passed to itself as an argument.
    auto search = [&](auto& self, const Object& here) -> Object* {
        if (!here.on_ && !alsoOff) return nullptr;
        if (&here.name_.entry() == known) return const_cast<Object*>(&here);
        for (Object& child : here.children())
            if (Object* found = self(self, child)) return found;
        return nullptr;
    };
    return search(search, *this);
}

// For "Lid/Hinge", each child called Lid is searched for Hinge in turn, so a Lid without one
// doesn't end the search.
ObjectRef Object::findPath(std::string_view path, bool alsoOff) const {
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    std::string_view rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    const Name::Entry* known = Name::known(first);
    if (!known) return nullptr;
    for (Object& child : children()) {
        if (&child.name_.entry() != known || (!child.on_ && !alsoOff)) continue;
        if (rest.empty()) return child;
        if (ObjectRef found = child.findPath(rest, alsoOff)) return found;
    }
    return nullptr;
}

std::string Object::path() const { return (parent_ ? parent_->path() : "") + "/" + name_.text(); }

// --- the end

void Object::perishAll() {
    leaving_ = true;
    for (size_t i = 0; i < components_.size(); i++)
        if (Component* c = components_[i]; c && !c->perished()) remove(c);
    for (Object& child : children()) child.perishAll();
    forgetName();
    perish();
}

void Object::destroy() {
    // leaving_ catches a component that destroys its own object again from onDestroy.
    if (perished() || leaving_) return;
    // A component added while the object is going finds it inactive and doesn't start to run.
    active_ = false;
    unlink();
    perishAll();
    Scene::planDestruction(*this);
}

void Object::destroy(float afterSeconds) {
    if (perished()) return;
    if (afterSeconds <= 0) return destroy();
    double at = timeNow() + double(afterSeconds);
    // The earlier time wins: with 5 seconds left, asking for 8 changes nothing, while asking for 3
    // does. A negative destroyAt_ means that no time is set.
    if (destroyAt_ >= 0 && destroyAt_ <= at) return;
    destroyAt_ = at;
    Scene::planDestruction(*this);
}
