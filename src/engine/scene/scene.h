// The world of objects: making them, finding them, and the order in which they take their steps.
#pragma once
#include <functional>

#include "engine/scene/object.h"

/// Length of a frame of the game. Never longer, however slow the display.
inline constexpr float frameTime = 1 / 60.f;
inline constexpr float physicsTime = 0.02f;

/// Frame time since the game started, in seconds. Never the clock on the wall.
double timeNow();
long frameNumber();

// --- making things
/// An empty object.
ObjectRef createObject(Name name, ObjectRef parent = nullptr);
/// A stored model by its resource name: create("foods/Tuna", position). The copy bears the model's plain name ("Tuna").
/// A model that is missing is reported and gives a visible stand-in of that name.
ObjectRef create(std::string_view model, vec3 position = vec3(0), const quat& rotation = quat(1, 0, 0, 0));
ObjectRef create(std::string_view model, ObjectRef parent);
bool modelExists(std::string_view model);
/// Harmless on what is gone already. With several delays the earliest date stands.
inline void destroy(ObjectRef object, float afterSeconds = 0) {
    if (object) object->destroy(afterSeconds);
}

// --- finding things
/// "/Canvas/Game/StatusText": active objects only, exact. Without a leading slash it starts at any active object of the
/// first name.
ObjectRef find(std::string_view path);
/// Sees switched-off objects too.
ObjectRef findAny(std::string_view path);
/// Active objects with a tag, in hierarchy order on every run.
std::vector<ObjectRef> withTag(std::string_view tag);
std::vector<ObjectRef> topLevel();
/// Every component of a type, in the order of the hierarchy, switched-off objects only when asked for.
template <class T>
std::vector<Ref<T>> everyOf(bool alsoOff = false) {
    std::vector<Ref<T>> all;
    for (ObjectRef top : topLevel())
        if (alsoOff || top->isOn())
            for (Ref<T> one : top->getAllBelow<T>(alsoOff)) all.push_back(one);
    return all;
}

// --- scenes
/// Asks for another scene; it is loaded at the end of the frame. Many requests for one scene are one.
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
    static void endOfFrame();  ///< destroys what is due and frees memory
    static void clear();       ///< destroys everything
    static bool takeRequest(std::string& name);
    static bool ends();  ///< another scene was asked for
    static void tick();
    static void restartTime();  ///< a new run counts from 0, so that the same seed gives the same game
    static int objectCount();
    /// Objects that moved since the last call; they are to be read (`matrix()`) now. The list is good until the next
    /// call.
    static std::vector<ObjectRef>& takeMoved(Object::Mirror mirror);
    /// For physics, which isn't told of people above: most questions are about walls, and people move all the time.
    static std::vector<ObjectRef>& takeMovedPeople();
    static inline uint32_t reparented = 0;  ///< how often anything was hung elsewhere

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
    static void takeTurns(Component& component);  ///< or leaves them out, while it does not run or dozes
    static void everyone(const std::vector<Turn>& list, void (Component::*step)());
    static void adopt(Object& object);
    static void release(Object& object);
    static void tell(Object& object);  ///< it moved
    static std::vector<ObjectRef>& take(std::vector<ObjectRef>& list, std::vector<ObjectRef>& taken,
                                        Object::Mirror mirror);
    static void tidy(Object& object);  ///< its lists have gaps, to be closed when the frame ends
    static void planDestruction(Object& object);
};
