// The world of objects: making them, finding them, and the order in which they take their steps.
#pragma once
#include <functional>

#include "engine/scene/object.h"

/// Length of a frame of the game, in seconds. It stays the same on a slow display.
inline constexpr float frameTime = 1 / 60.f;
inline constexpr float physicsTime = 0.02f;

/// Seconds of frame time since the game started. Independent of the real clock.
double timeNow();
long frameNumber();

// --- making things
/// An empty object.
ObjectRef createObject(Name name, ObjectRef parent = nullptr);
/// Creates a stored model by its resource name: create("foods/Tuna", position). The copy has the model's plain name
/// ("Tuna"). A missing model is reported, and a visible stand-in takes its place.
ObjectRef create(std::string_view model, vec3 position = vec3(0), const quat& rotation = quat(1, 0, 0, 0));
ObjectRef create(std::string_view model, ObjectRef parent);
bool modelExists(std::string_view model);
/// Does nothing if the object is gone already. If several delays are given, the earliest counts.
inline void destroy(ObjectRef object, float afterSeconds = 0) {
    if (object) object->destroy(afterSeconds);
}

// --- finding things
/// Finds an active object by its exact path: "/Canvas/Game/StatusText". Without a leading slash, the path may begin at
/// any active object.
ObjectRef find(std::string_view path);
/// Finds switched-off objects, too.
ObjectRef findAny(std::string_view path);
/// Active objects with a tag, in the order of the hierarchy, so that every run gives the same order.
std::vector<ObjectRef> withTag(std::string_view tag);
std::vector<ObjectRef> topLevel();
/// Every component of a type, in the order of the hierarchy. Skips switched-off objects unless `alsoOff`.
template <class T>
std::vector<Ref<T>> everyOf(bool alsoOff = false) {
    std::vector<Ref<T>> all;
    for (ObjectRef top : topLevel())
        if (alsoOff || top->isOn())
            for (Ref<T> one : top->getAllBelow<T>(alsoOff)) all.push_back(one);
    return all;
}

// --- scenes
/// Asks for another scene, which is loaded at the end of the frame. Of several requests the last one counts.
void loadScene(std::string_view name);
std::string sceneName();

struct Turn;

/// The parts of a frame that concern objects. Only the frame loop (engine.cpp) and tests call these.
class Scene {
public:
    static void physicsSteps();  ///< `onPhysicsStep` of everyone
    static void starts();
    static void frames();
    static void delayedCalls();
    static void poses();
    static void lateFrames();
    static void endOfFrame();  ///< destroys objects whose time is up, and frees memory
    static void clear();       ///< destroys everything
    static bool takeRequest(std::string& name);
    static bool ends();  ///< true if another scene was asked for
    static void tick();
    static void restartTime();  ///< a new run counts from 0, so that the same seed gives the same game
    static int objectCount();
    /// Objects that moved since the last call. The caller has to read the `matrix()` of each at once, or further moves
    /// of what hangs below it aren't reported. The list is valid until the next call.
    static std::vector<ObjectRef>& takeMoved(Object::Mirror mirror);
    /// The people who moved, for physics; `takeMoved` leaves them out. People move all the time, but most queries are
    /// about walls.
    static std::vector<ObjectRef>& takeMovedPeople();
    /// Counts changes of parents, so that others notice when what they remember may be outdated.
    static inline uint32_t reparented = 0;

    /// Calls `body` and reports what it throws instead of ending the game.
    template <class F>
    static void guarded(const Component& who, F&& body) {
        try {
            body();
        } catch (const std::exception& error) {
            report(who, error.what());
        }
    }
    static void report(const Component& who, const char* error);

    static ObjectRef make(Name name, Object* parent);

private:
    friend class Object;
    friend class Component;
    static void enlist(Component& component);
    /// Adds the component to its step lists, or skips it there while it is off or dozes.
    static void takeTurns(Component& component);
    static void everyone(const std::vector<Turn>& list, void (Component::*step)());
    static void adopt(Object& object);
    static void release(Object& object);
    static void tell(Object& object);  ///< notes that an object moved
    static std::vector<ObjectRef>& take(std::vector<ObjectRef>& list, std::vector<ObjectRef>& taken,
                                        Object::Mirror mirror);
    static void tidy(Object& object);  ///< notes that its lists have gaps, which the end of the frame closes
    static void planDestruction(Object& object);
};
