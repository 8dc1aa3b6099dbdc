// What an object does. A component overrides only the steps it needs; the others cost nothing.
#pragma once
#include <memory>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/maths.h"
#include "engine/base/name.h"
#include "engine/routine/routine.h"
#include "engine/scene/ref.h"

class Object;
class Collider;
class Data;
using ObjectRef = Ref<Object>;

/// Two colliders that touch, as told to each of the two sides.
struct Touch {
    Ref<Collider> mine;
    Ref<Collider> other;  ///< may answer "none" when the other side was destroyed: then only `onTouchEnd` comes
    ObjectRef otherObject;
    vec3 point{0}, normal{0};  ///< of a solid contact, the normal points at us
    float speed = 0;           ///< with which the two met
    bool trigger = false;      ///< at least one of the two lets things through
};

class Component : public Tracked {
public:
    virtual ~Component();

    Object& object() const { return *object_; }
    bool enabled() const { return enabled_; }
    void setEnabled(bool on);
    /// Enabled, and the object and all its ancestors are on.
    bool runs() const { return runs_; }

    /// For whoever has nothing to do until something happens, from within a step: no more steps of the frame until it
    /// is touched, switched on again, or woken. Messages, delayed calls and routines go on. Whatever else would give it
    /// something to do has to wake it.
    void doze();
    void doze(float seconds);  ///< for so long at most
    void stir() {
        if (dozes_) endDoze();
    }

    // The steps of a frame, in their order. Which of them a type overrides is found out when it is added.
    virtual void onCreate() {}       ///< inside the call that creates it; its fields still have their first values
    virtual void onPhysicsStep() {}  ///< every 0.02 s
    virtual void onTouch(const Touch&) {}      ///< two colliders met
    virtual void onTouchStay(const Touch&) {}  ///< once a physics step while they touch
    virtual void onTouchEnd(const Touch&) {}   ///< also when the other is hidden or destroyed
    virtual void onStart() {}                  ///< once, before its first frame; the fields are filled by now
    virtual void onFrame() {}                  ///< every 1/60 s
    virtual void onPose() {}        ///< between animation and drawing: goals for hands, feet and head (see animator.h)
    virtual void onLateFrame() {}   ///< after everybody has moved: cameras, pads, faces
    virtual void onWillRender() {}  ///< for every camera that is about to draw this object
    virtual void onSwitched(bool /*runs*/) {}
    virtual void onHidden(bool /*hidden*/) {}
    virtual void onDestroy() {}  ///< the object is still whole; handles to it already answer "none"
    /// Fields from an asset file, between `onCreate` and `onStart`.
    virtual void read(const Data&) {}

    // Routines belong to the component on which they are started, whomever they act on.
    Running start(Routine<> routine) { return routines::start(this, std::move(routine)); }
    void stopAll() { routines::stopAll(this); }

    /// Calls a method later, in frame time. Several calls of one method may be pending; they survive `stopAll` and die
    /// with the object.
    template <class T>
    void later(float seconds, void (T::*method)()) {
        callLater(seconds, 0, static_cast<void (Component::*)()>(method));
    }
    template <class T>
    void repeat(float first, float every, void (T::*method)()) {
        callLater(first, every, static_cast<void (Component::*)()>(method));
    }
    template <class T>
    void cancel(void (T::*method)()) {
        cancelCalls(static_cast<void (Component::*)()>(method));
    }
    void cancelAll() {
        cancelCalls(nullptr);
        if (dozes_) takeTurnsAgain();
    }

    // For the scheduler of the routines.
    void keepRoutine(std::shared_ptr<routines::Root> root);
    std::vector<std::shared_ptr<routines::Root>> takeRoutines() { return std::exchange(routines_, {}); }

    /// Which steps a type overrides.
    enum Step : uint16_t {
        physicsStep = 1,
        touch = 2,
        touchStay = 4,
        frame = 8,
        pose = 16,
        lateFrame = 32,
        willRender = 64,
        startStep = 128
    };
    uint16_t steps() const { return steps_; }
    /// Exactly this type. In one program the addresses tell; comparing names costs more than most look-ups.
    template <class T>
    bool is() const {
        return &typeid(*this) == &typeid(T);
    }
    /// The layers that a type wants to hear of when they touch it. A type of which there are many names them:
    ///     static constexpr uint32_t hears = seesZones;
    static constexpr uint32_t hears = ~0u;
    uint32_t heard() const { return steps_ & touch ? hears_ : 0; }

    template <class T>
    static constexpr uint16_t stepsOf() {
        uint16_t s = 0;
        if (!std::is_same_v<decltype(&T::onPhysicsStep), void (Component::*)()>) s |= physicsStep;
        if (!std::is_same_v<decltype(&T::onTouch), void (Component::*)(const Touch&)>) s |= touch;
        if (!std::is_same_v<decltype(&T::onTouchEnd), void (Component::*)(const Touch&)>) s |= touch;
        if (!std::is_same_v<decltype(&T::onTouchStay), void (Component::*)(const Touch&)>) s |= touch | touchStay;
        if (!std::is_same_v<decltype(&T::onFrame), void (Component::*)()>) s |= frame;
        if (!std::is_same_v<decltype(&T::onPose), void (Component::*)()>) s |= pose;
        if (!std::is_same_v<decltype(&T::onLateFrame), void (Component::*)()>) s |= lateFrame;
        if (!std::is_same_v<decltype(&T::onWillRender), void (Component::*)()>) s |= willRender;
        if (!std::is_same_v<decltype(&T::onStart), void (Component::*)()>) s |= startStep;
        return s;
    }

private:
    friend class Object;
    friend class Scene;
    void callLater(float first, float every, void (Component::*method)());
    void cancelCalls(void (Component::*method)());
    void updateRuns();
    void endDoze();  ///< before its time
    void takeTurnsAgain();

    Object* object_ = nullptr;
    std::vector<std::shared_ptr<routines::Root>> routines_;
    uint16_t steps_ = 0;
    uint32_t hears_ = 0;
    uint32_t turn_ = 0;  ///< its place among all who take steps
    bool enabled_ = true, runs_ = false, started_ = false, announced_ = false, dozes_ = false;
    bool isCalled_ = false;  ///< by `later`, or was; else none is due
};

/// Types that asset files can name: `{"Door": {"angle": 90}}` adds a Door and lets it read its fields.
///     static ComponentType<Door> door("Door");
class ComponentTypes {
public:
    /// Gives the object's component of the type, or adds one.
    using GetOrAdd = Ref<Component> (*)(Object&);
    static void add(std::string_view name, GetOrAdd get);
    /// Null for a name nobody registered.
    static GetOrAdd find(std::string_view name);
};
template <class T>
struct ComponentType {
    explicit ComponentType(std::string_view name);
};
