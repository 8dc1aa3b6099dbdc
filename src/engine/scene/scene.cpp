/*
 * Holds the world's lists: objects at the top level, components that take part in each frame step,
 * delayed calls, moved objects and what waits to be freed. The static methods of `Scene` fill
 * these lists and work them off frame by frame. Removal during a frame only marks a place or sets
 * it to null, so that running loops keep their indices; `endOfFrame` closes the gaps and frees the
 * memory. Look-ups sort the bearers of a name or tag by hierarchy.
 */
#include "engine/scene/scene.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/scene/rhythm.h"

/// A component's place in the list of one frame step. A component that has nothing to do keeps its place, with `who`
/// null.
struct Turn {
    Component* who;
    // Given out in ascending order, so each list stays sorted and `turnOf` can search it by
    // halves.
    uint32_t number;
    bool isOver = false;          ///< the component was removed; the end of the frame deletes this place
    uint8_t oneIn = 1, beat = 0;  ///< the step runs in frames whose number modulo `oneIn` is `beat`
};

namespace {
struct Call {
    double due;
    long order;
    float every;
    Ref<Component> who;
    void (Component::*method)();
};
// The heap functions keep the greatest element in front, so the reversed comparison puts the
// earliest call there. Of two calls due at the same time, the one planned first wins.
struct Later {
    bool operator()(const Call& a, const Call& b) const { return a.due != b.due ? a.due > b.due : a.order > b.order; }
};

struct World {
    std::vector<Object*> top;
    /// The components that take part in each step of the frame, in the order of creation.
    std::vector<Turn> physics, frame, pose, late;
    uint32_t turns = 0;
    uint32_t taking = 0;  ///< number of the component that takes its step now
    std::vector<Ref<Component>> starting;
    std::vector<Call> calls;  ///< a heap, whose first call is the next one due
    long order = 0;
    std::vector<ObjectRef> movedPhysics, movedPeople, movedDrawing, takenPhysics, takenPeople, takenDrawing, timed;
    std::vector<Object*> untidy, dead;
    int objects = 0;
    bool topGaps = false;
    std::string name, wanted;
};
World& world() {
    static auto* all = new World;
    return *all;
}
/// Read all the time in every frame, so it stands outside of `World`, whose accessor first checks that it exists.
struct {
    double now = 0;
    long frame = 0;
    float step = frameTime;
} present;

/// Calls `body` with the list of each of these steps.
template <class F>
void forTurns(uint16_t steps, F&& body) {
    World& w = world();
    if (steps & Component::physicsStep) body(w.physics);
    if (steps & Component::frame) body(w.frame);
    if (steps & Component::pose) body(w.pose);
    if (steps & Component::lateFrame) body(w.late);
}
}  // namespace

double timeNow() { return present.now; }
long frameNumber() { return present.frame; }
float stepTime() { return present.step; }

void Scene::tick() {
    present.frame++;
    // Computed from the frame number rather than summed up, so rounding errors don't pile up.
    present.now = double(present.frame) / 60;
}

void Scene::restartTime() { present = {}; }

void Scene::report(const Component& who, const char* error) { logFault(who.object().path() + ": " + error); }

// --- objects

ObjectRef createObject(Name name, ObjectRef parent) { return Scene::make(name, parent.get()); }

ObjectRef Scene::make(Name name, Object* parent) {
    auto* object = new Object(name);
    world().objects++;
    object->parent_ = parent;
    if (parent)
        parent->children_.push_back(object);
    else
        adopt(*object);
    object->updateActive();
    object->updateHidden();
    return object;
}

void Scene::adopt(Object& object) { world().top.push_back(&object); }

void Scene::release(Object& object) {
    auto& top = world().top;
    auto place = std::find(top.begin(), top.end(), &object);
    // Leaves a null instead of closing the gap, so that a loop over the top level by index, as in
    // `clear`, skips nobody.
    if (place != top.end()) *place = nullptr;
    world().topGaps = true;
}

const std::vector<Object*>& Object::siblings() const { return parent_ ? parent_->children_ : world().top; }

int Scene::objectCount() { return world().objects; }

void Scene::tell(Object& object) {
    World& w = world();
    // `told_` holds the mirrors already told, so an object is listed once however often it moves.
    // With `mirrors_` 3 and `told_` 1, 3 & ~1 is 2: only drawing gets it.
    if (object.mirrors_ & ~object.told_ & Object::physics)
        (object.layer_ == Layer::ignoreRaycast ? w.movedPeople : w.movedPhysics).push_back(object);
    if (object.mirrors_ & ~object.told_ & Object::drawing) w.movedDrawing.push_back(object);
    object.told_ = object.mirrors_;
}

std::vector<ObjectRef>& Scene::take(std::vector<ObjectRef>& list, std::vector<ObjectRef>& taken,
                                    Object::Mirror mirror) {
    taken.clear();
    // New moves go into the emptied list while the caller reads the other. Clearing the mirror's
    // bit below lets the next move be noted again.
    std::swap(taken, list);
    for (ObjectRef& o : taken)
        if (o) o->told_ &= uint8_t(~mirror);
    return taken;
}
std::vector<ObjectRef>& Scene::takeMoved(Object::Mirror mirror) {
    World& w = world();
    return mirror == Object::physics ? take(w.movedPhysics, w.takenPhysics, mirror)
                                     : take(w.movedDrawing, w.takenDrawing, mirror);
}
std::vector<ObjectRef>& Scene::takeMovedPeople() {
    return take(world().movedPeople, world().takenPeople, Object::physics);
}

void Scene::tidy(Object& object) {
    if (object.gaps_) return;
    object.gaps_ = true;
    world().untidy.push_back(&object);
}

void Scene::planDestruction(Object& object) {
    // Handles to a perished object are null, so it is kept as a plain pointer. A living one is
    // kept by handle and drops out if it is destroyed earlier.
    if (object.perished())
        world().dead.push_back(&object);
    else
        world().timed.push_back(object);
}

namespace {
void bury(Object* object) {
    for (Object& child : object->children()) bury(&child);
    world().objects--;
    delete object;
}
}  // namespace

void Scene::endOfFrame() {
    World& w = world();
    for (size_t i = 0; i < w.timed.size(); i++)
        if (w.timed[i] && w.timed[i]->destroyAt_ <= present.now) w.timed[i]->destroy();
    std::erase_if(w.timed, [](const ObjectRef& o) { return !o; });
    if (!w.untidy.empty())  // a component may have been removed
        for (auto* list : {&w.physics, &w.frame, &w.pose, &w.late})
            std::erase_if(*list, [](const Turn& turn) { return turn.isOver; });
    // These are plain pointers, and some may belong to objects in `dead`, so the lists are tidied
    // before `bury` frees anything.
    for (Object* object : w.untidy) {
        object->gaps_ = false;
        std::erase(object->children_, nullptr);
        std::erase_if(object->components_, [](Component* c) {
            if (c && !c->perished()) return false;
            delete c;
            return true;
        });
    }
    w.untidy.clear();
    if (w.topGaps) std::erase(w.top, nullptr);
    w.topGaps = false;
    for (size_t i = 0; i < w.dead.size(); i++) bury(w.dead[i]);
    w.dead.clear();
}

void Scene::clear() {
    World& w = world();
    for (size_t i = 0; i < w.top.size(); i++)
        if (w.top[i]) w.top[i]->destroy();
    endOfFrame();
    w.calls.clear();
    w.starting.clear();
    // Numbers from 1 again, so that all games begin alike.
    if (w.physics.empty() && w.frame.empty() && w.pose.empty() && w.late.empty()) w.turns = 0;
}

// --- steps

void Scene::enlist(Component& c) {
    // The first call gives the component its number and idle places in its step lists; `takeTurns`
    // fills in `who` later. A further call, while it hasn't started, queues it for `starts`.
    World& w = world();
    if (!c.announced_) {
        c.announced_ = true;
        c.turn_ = ++w.turns;
        forTurns(c.steps_, [&](std::vector<Turn>& list) { list.push_back({nullptr, c.turn_}); });
    } else if (!c.started_) {
        w.starting.push_back(&c);
    }
}

namespace {
/// The component's place in the list, or where it would be inserted.
std::vector<Turn>::iterator turnOf(std::vector<Turn>& list, uint32_t turn) {
    return std::lower_bound(list.begin(), list.end(), turn,
                            [](const Turn& one, uint32_t number) { return one.number < number; });
}
}  // namespace

// Needs the places that `enlist` made, since what `turnOf` finds is written without a look at its
// number.
void Scene::takeTurns(Component& c) {
    forTurns(c.steps_, [&](std::vector<Turn>& list) {
        auto turn = turnOf(list, c.turn_);
        turn->who = c.runs_ && !c.dozes_ ? &c : nullptr;
        turn->isOver = c.perished();
    });
}

void Scene::starts() {
    auto& list = world().starting;
    // Components that an `onStart` creates are appended, and start in this loop.
    for (size_t i = 0; i < list.size(); i++) {
        Component* c = list[i].get();
        if (!c || c->started_ || !c->runs_) continue;
        // Set before the call, so that an `onStart` that throws isn't run a second time.
        c->started_ = true;
        if (c->steps_ & Component::startStep) guarded(*c, [&] { c->onStart(); });
    }
    list.clear();
}

void Scene::everyone(const std::vector<Turn>& list, void (Component::*step)()) {
    World& w = world();
    for (size_t i = 0; i < list.size(); i++) {  // the list may grow meanwhile; new components wait for their start
        // A copy, because a step that creates components can make the list grow and move in
        // memory.
        const Turn turn = list[i];
        Component* c = turn.who;
        if (!c || (turn.oneIn > 1 && present.frame % turn.oneIn != turn.beat) || !c->started_) continue;
        w.taking = turn.number;
        present.step = frameTime * turn.oneIn;
        guarded(*c, [&] { (c->*step)(); });
    }
    w.taking = 0;
    present.step = frameTime;
}

// Takes 1 to 255, as the value is a divisor and is kept in a byte. Called with 3 in frame 10, it
// sets `beat` to 10 % 3 = 1, so the next `onFrame` comes in frame 13. Outside of steps `taking` is
// 0, which no component has as its number, so nothing changes.
void stepOneIn(int frames) {
    World& w = world();
    if (present.step == frameTime * float(frames)) return;
    for (auto* list : {&w.frame, &w.pose, &w.late})
        if (auto turn = turnOf(*list, w.taking); turn != list->end() && turn->number == w.taking)
            turn->oneIn = uint8_t(frames), turn->beat = uint8_t(present.frame % frames);
}

void Scene::physicsSteps() { everyone(world().physics, &Component::onPhysicsStep); }
void Scene::frames() { everyone(world().frame, &Component::onFrame); }
void Scene::poses() { everyone(world().pose, &Component::onPose); }
void Scene::lateFrames() { everyone(world().late, &Component::onLateFrame); }

// --- delayed calls

void Component::callLater(float first, float every, void (Component::*method)()) {
    isCalled_ = true;
    World& w = world();
    // The microsecond taken off absorbs rounding. 0.1f is slightly more than 0.1, so a call
    // planned at time 0 with that delay would otherwise miss frame 6, at 6 / 60 = 0.1, and come in
    // frame 7.
    w.calls.push_back({present.now + double(first) - 1e-6, w.order++, every, this, method});
    std::push_heap(w.calls.begin(), w.calls.end(), Later());
}

void Component::cancelCalls(void (Component::*method)()) {
    if (!isCalled_) return;
    // Cancelled calls stay in the heap without a target, which leaves its order intact;
    // `delayedCalls` drops them when due. A null method cancels all calls of the component.
    for (Call& call : world().calls)
        if (call.who == this && (!method || call.method == method)) call.who = nullptr;
}

void Scene::delayedCalls() {
    auto& calls = world().calls;
    // Calls planned from within these calls get this number or a higher one, so one without delay
    // waits for the next run instead of keeping this loop busy forever.
    long newest = world().order;
    while (!calls.empty() && calls.front().due <= timeNow() && calls.front().order < newest) {
        std::pop_heap(calls.begin(), calls.end(), Later());
        Call call = calls.back();
        calls.pop_back();
        Component* who = call.who.get();
        if (!who) continue;
        // Planned again before the call, so that the method can cancel its own repetition. The
        // next time counts from now, not from when this call was due.
        if (call.every > 0) who->callLater(call.every, call.every, call.method);
        guarded(*who, [&] { (who->*call.method)(); });
    }
}

// --- finding

namespace {
/// Sibling indices from the top level down to the object. Sorting by them gives the order of the hierarchy.
std::vector<int> placeOf(const Object& object) {
    // Vectors compare element by element, and a prefix comes before the longer one, so {0, 2}
    // sorts before its child {0, 2, 1}, and both before {1}.
    std::vector<int> place;
    for (const Object* o = &object; o; o = o->parent().get()) place.push_back(o->siblingIndex());
    std::reverse(place.begin(), place.end());
    return place;
}

ObjectRef search(std::string_view path, bool alsoOff) {
    while (path.ends_with('/')) path.remove_suffix(1);
    bool absolute = path.starts_with('/');
    if (absolute) path.remove_prefix(1);
    size_t slash = path.find('/');
    // For "/Canvas/Game/StatusText", `first` is "Canvas", which must be at the top level, and
    // `rest` is "Game/StatusText", which `findPath` looks for below each bearer in turn until one
    // has it.
    std::string_view first = path.substr(0, slash);
    std::string_view rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    const Name::Entry* known = first.empty() ? nullptr : Name::known(first);
    if (!known) return nullptr;
    static std::vector<Object*> starts;  // static, so that look-ups, which are frequent, allocate no memory
    starts.clear();
    for (Object* bearer : known->bearers)
        if ((alsoOff || bearer->isActive()) && (!absolute || !bearer->parent())) starts.push_back(bearer);
    if (starts.size() > 1)
        std::sort(starts.begin(), starts.end(), [](Object* a, Object* b) { return placeOf(*a) < placeOf(*b); });
    for (Object* start : starts) {
        if (rest.empty()) return start;
        if (ObjectRef found = start->findPath(rest, alsoOff)) return found;
    }
    return nullptr;
}

std::unordered_map<Name, std::vector<ObjectRef>>& tags() {
    static auto* all = new std::unordered_map<Name, std::vector<ObjectRef>>;
    return *all;
}
}  // namespace

ObjectRef find(std::string_view path) { return search(path, false); }
ObjectRef findAny(std::string_view path) { return search(path, true); }

void Object::setTag(Name tag) {
    if (tag == tag_) return;
    if (!tag_.empty()) std::erase(tags()[tag_], this);
    tag_ = tag;
    if (!tag.empty()) tags()[tag].push_back(this);
}

std::vector<ObjectRef> withTag(std::string_view tag) {
    auto found = tags().find(tag);
    if (found == tags().end()) return {};
    // Handles of destroyed objects have become null; they go before the loop below uses `o->`,
    // which throws on null.
    std::erase_if(found->second, [](const ObjectRef& o) { return !o; });
    std::vector<std::pair<std::vector<int>, ObjectRef>> placed;
    for (ObjectRef& o : found->second)
        if (o->isActive()) placed.emplace_back(placeOf(*o), o);
    std::sort(placed.begin(), placed.end(), [](auto& a, auto& b) { return a.first < b.first; });
    std::vector<ObjectRef> all;
    for (auto& [place, o] : placed) all.push_back(o);
    return all;
}

std::vector<ObjectRef> topLevel() {
    std::vector<ObjectRef> all;
    for (Object* o : world().top)
        if (o) all.push_back(o);
    return all;
}

// --- scenes

void loadScene(std::string_view name) { world().wanted = name; }
std::string sceneName() { return world().name; }

bool Scene::ends() { return !world().wanted.empty(); }

bool Scene::takeRequest(std::string& name) {
    if (world().wanted.empty()) return false;
    // Taking the request empties it, so `ends` is false again until the next `loadScene`.
    name = world().name = std::exchange(world().wanted, {});
    return true;
}
