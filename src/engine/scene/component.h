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

/// A contact of two colliders, as reported to each side.
struct Touch {
    Ref<Collider> mine;
    Ref<Collider> other;  ///< null if the other collider was destroyed; then only `onTouchEnd` is called
    ObjectRef otherObject;
    vec3 point{0}, normal{0};  ///< in a solid contact, the normal points towards `mine`
    float speed = 0;           ///< at which the two met, in metres a second
    bool trigger = false;      ///< at least one of the two is a trigger, which lets things through
};

class Component : public Tracked {
public:
    virtual ~Component();

    Object& object() const { return *object_; }
    bool enabled() const { return enabled_; }
    void setEnabled(bool on);
    /// True if the component is enabled and its object and all ancestors are on.
    bool runs() const { return runs_; }

    /// Skips this component's frame steps until it is touched, switched on again or woken by `stir`. Called from within
    /// a step by a component that has to wait for something. Delayed calls and routines go on. Anything else that gives
    /// the component work has to call `stir`.
    void doze();
    void doze(float seconds);  ///< at most this long
    void stir() {
        if (dozes_) endDoze();
    }

    // The steps of a frame, in order. Which of them a type overrides is worked out when a component is added.
    virtual void onCreate() {}       ///< during the call that adds the component; its fields still have their defaults
    virtual void onPhysicsStep() {}  ///< every 0.02 s
    virtual void onTouch(const Touch&) {}      ///< two colliders met
    virtual void onTouchStay(const Touch&) {}  ///< once a physics step while they touch
    virtual void onTouchEnd(const Touch&) {}   ///< also when the other is hidden or destroyed
    virtual void onStart() {}                  ///< once, before its first frame; its fields are set by now
    virtual void onFrame() {}                  ///< every 1/60 s
    virtual void onPose() {}  ///< between animation and drawing: sets targets for hands, feet and head (see animator.h)
    virtual void onLateFrame() {}   ///< after everybody has moved: cameras, touch controls, faces
    virtual void onWillRender() {}  ///< for every camera that is about to draw this object
    virtual void onSwitched(bool /*runs*/) {}
    virtual void onHidden(bool /*hidden*/) {}
    virtual void onDestroy() {}  ///< the object is still complete, but handles to this component are already null
    /// Reads its fields from an asset file, between `onCreate` and `onStart`.
    virtual void read(const Data&) {}

    // A routine belongs to the component that starts it, even if it moves somebody else.
    Running start(Routine<> routine) { return routines::start(this, std::move(routine)); }
    void stopAll() { routines::stopAll(this); }

    /// Calls a method after so much frame time. One method may be pending several times. Pending calls survive
    /// `stopAll` and end with the component.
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

    /// Bits for the steps that a type overrides.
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
    /// True if the component has exactly this type, not a derived one. Compares addresses, which suffices within one
    /// program: comparing names costs more than most look-ups.
    template <class T>
    bool is() const {
        return &typeid(*this) == &typeid(T);
    }
    /// The layers whose touches this type is told of. A type with many components narrows them, which saves time:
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
    void endDoze();  ///< also cancels the planned end of a timed doze
    void takeTurnsAgain();

    Object* object_ = nullptr;
    std::vector<std::shared_ptr<routines::Root>> routines_;
    uint16_t steps_ = 0;
    uint32_t hears_ = 0;
    uint32_t turn_ = 0;  ///< order in which components take their steps: the order of creation
    bool enabled_ = true, runs_ = false, started_ = false, announced_ = false, dozes_ = false;
    bool isCalled_ = false;  ///< true once `later` was used: before that, no call can be pending
};

/// Types that asset files can name: `{"Door": {"angle": 90}}` adds a Door and lets it read its fields.
///     static ComponentType<Door> door("Door");
class ComponentTypes {
public:
    /// Returns the object's component of this type, or adds one.
    using GetOrAdd = Ref<Component> (*)(Object&);
    static void add(std::string_view name, GetOrAdd get);
    /// Null if no type has this name.
    static GetOrAdd find(std::string_view name);
};
template <class T>
struct ComponentType {
    explicit ComponentType(std::string_view name);
};
