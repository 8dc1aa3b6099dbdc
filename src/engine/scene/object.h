// A thing in the world: a name, a place, a parent, children, and components that say what it does.
#pragma once
#include <span>

#include "engine/scene/component.h"

/// Who sees whom: see physics.h.
enum class Layer : uint8_t { standard, ignoreRaycast, zone, item, effect, count };

/// Knows where a group of objects lies, but works it out only when somebody asks: an animated body and its bones.
class Placer {
public:
    virtual void place() = 0;  ///< to be done with `Object::placed`

protected:
    ~Placer() = default;
};

class alignas(64) Object final : public Tracked {
public:
    ~Object();

    // --- what it is
    Name name() const { return name_; }
    void rename(Name name);
    Name tag() const { return tag_; }
    void setTag(Name tag);
    Layer layer() const { return layer_; }
    void setLayer(Layer layer, bool withChildren = false);

    // --- where it hangs
    ObjectRef parent() const { return parent_; }
    /// World place, rotation and size stay as they are; callers then set a local pose. None: to the top level.
    void setParent(ObjectRef parent);
    ObjectRef root();
    bool isBelow(const Object& ancestor) const;  ///< itself included

    /// Children in their order. Bears that children are destroyed, moved or added while it is walked.
    class Children {
    public:
        struct Iterator {
            const std::vector<Object*>* list;
            size_t i;
            void skip() {
                while (i < list->size() && !(*list)[i]) i++;
            }
            Object& operator*() const { return *(*list)[i]; }
            Iterator& operator++() {
                i++;
                skip();
                return *this;
            }
            bool operator!=(std::nullptr_t) const { return i < list->size(); }
        };
        explicit Children(const std::vector<Object*>& list) : list_(list) {}
        Iterator begin() const {
            Iterator first{&list_, 0};
            first.skip();
            return first;
        }
        std::nullptr_t end() const { return nullptr; }

    private:
        const std::vector<Object*>& list_;
    };
    Children children() const { return Children(children_); }
    int childCount() const;
    ObjectRef child(int index) const;
    ObjectRef childNamed(std::string_view name) const;  ///< a direct child, switched off or not
    int siblingIndex() const;

    // --- on and off
    bool isOn() const { return on_; }
    bool isActive() const { return active_; }  ///< itself and all its ancestors are on
    void setOn(bool on);
    /// Nothing of a hidden object is drawn, nor of whatever hangs below it; all else goes on.
    void setHidden(bool hidden);
    bool isHidden() const { return unseen_; }  ///< itself or one of its ancestors is hidden

    // --- place; world values are worked out when asked for, what stands still costs nothing
    vec3 position() const { return parent_ ? vec3(matrix()[3]) : localPosition_; }
    quat rotation() const {
        if (!parent_) return localRotation_;
        matrix();
        return rotation_;
    }
    vec3 size() const;
    const mat4& matrix() const {
        if (stale_) setMatrix();
        return matrix_;
    }
    vec3 localPosition() const { return localPosition_; }
    quat localRotation() const { return localRotation_; }
    vec3 localSize() const { return localSize_; }
    void setPosition(vec3 position);
    void setRotation(const quat& rotation);
    void setPose(vec3 position, const quat& rotation);
    void setLocalPosition(vec3 position);
    void setLocalRotation(const quat& rotation);
    void setLocalSize(vec3 size);
    void setLocalPose(vec3 position, const quat& rotation, vec3 size);
    void setLocalPose(vec3 position, const quat& rotation) { setLocalPose(position, rotation, localSize_); }
    vec3 angles() const { return eulerOf(rotation()); }
    vec3 localAngles() const { return eulerOf(localRotation_); }
    vec3 forward() const { return rotation() * vec3(0, 0, 1); }
    vec3 right() const { return rotation() * vec3(1, 0, 0); }
    vec3 up() const { return rotation() * vec3(0, 1, 0); }
    vec3 toWorld(vec3 localPoint) const { return vec3(matrix() * vec4(localPoint, 1)); }
    vec3 toLocal(vec3 worldPoint) const;  ///< a size of 0 on the way answers 0, never infinity
    void lookAt(vec3 point);
    /// Is asked before the world place of this object, or of anything below it, is read for the first time after
    /// `placeLater`. Local places aren't brought up to date by reading them.
    void setPlacer(Placer* placer) { placer_ = placer; }
    bool hasPlacer() const { return placer_; }
    void placeLater() { moved(); }
    /// For placers: sets a local pose without telling anybody; `placeLater` did that.
    void placed(vec3 position, const quat& rotation) {
        localPosition_ = position;
        localRotation_ = rotation;
    }
    /// Whoever mirrors world poses (physics, drawing) asks to be told of moves, and reads `Scene::takeMoved` once a
    /// frame: what stands still is never looked at.
    enum Mirror : uint8_t { physics = 1, drawing = 2 };
    void tellMoves(Mirror mirror);
    /// Did components come or go since physics asked last?
    bool takeChange() { return std::exchange(changed_, false); }

    // --- components
    template <class T>
    Ref<T> add() {
        auto* made = new T;
        attach(made, Component::stepsOf<T>(), T::hears);
        return made;
    }
    template <class T>
    Ref<T> get() const {
        for (Component* c : components_)
            if (T* found = as<T>(c)) return found;
        return nullptr;
    }
    template <class T>
    Ref<T> getOrAdd() {
        Ref<T> old = get<T>();
        return old ? old : add<T>();
    }
    /// In this object or the nearest one above it: "whose body is this?"
    template <class T>
    Ref<T> getAbove() const {
        for (const Object* o = this; o; o = o->parent_)
            if (Ref<T> found = o->get<T>()) return found;
        return nullptr;
    }
    /// The first in this object or below it, depth first, switched-off subtrees skipped unless `also off`.
    template <class T>
    Ref<T> getBelow(bool alsoOff = false) const {
        if (Ref<T> found = get<T>()) return found;
        for (Object& child : children())
            if (alsoOff || child.isOn())
                if (Ref<T> found = child.getBelow<T>(alsoOff)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<Ref<T>> getAllBelow(bool alsoOff = false) const {
        std::vector<Ref<T>> found;
        collect(found, alsoOff);
        return found;
    }
    std::span<Component* const> components() const { return components_; }  ///< may hold null while one is removed
    void remove(Ref<Component> component);

    // --- look-ups below this object: depth first, itself included, children in order, switched-off subtrees skipped
    ObjectRef findContaining(std::string_view part) const;
    ObjectRef findNamed(std::string_view name, bool alsoOff = false) const;
    /// "Text/Icon" from here; switched-off objects only when asked for.
    ObjectRef findPath(std::string_view path, bool alsoOff = false) const;

    /// From the call on it and everything below answer "none"; memory goes at the end of the frame. With several
    /// delays the earliest date stands.
    void destroy();
    void destroy(float afterSeconds);

    std::string path() const;  ///< "/Canvas/Game/StatusText"

private:
    friend class Scene;
    friend class Component;
    explicit Object(Name name);
    template <class T>
    static T* as(Component* component) {
        if (!component || component->perished()) return nullptr;
        if constexpr (std::is_final_v<T>)
            return component->is<T>() ? static_cast<T*>(component) : nullptr;
        else
            return dynamic_cast<T*>(component);
    }
    template <class T>
    void collect(std::vector<Ref<T>>& found, bool alsoOff) const {
        for (Component* c : components_)
            if (T* one = as<T>(c)) found.push_back(one);
        for (Object& child : children())
            if (alsoOff || child.isOn()) child.collect(found, alsoOff);
    }
    void attach(Component* component, uint16_t steps, uint32_t hears);
    void unlink();
    void updateActive();
    void updateHidden();
    void moved();
    void perishAll();
    void forgetName();
    void setMatrix() const;
    const std::vector<Object*>& siblings() const;

    // A frame mostly waits for memory, so what is asked together lies together, in the processor's pieces of 64 bytes.
    // First what everybody is asked all the time: where it stands, and whom its moves concern.
    uint8_t mirrors_ = 0, told_ = 0;
    mutable bool stale_ = true;
    bool active_ = false;
    Object* parent_ = nullptr;
    std::vector<Object*> children_;  ///< a child that left is null until the frame ends
    vec3 localPosition_{0}, localSize_{1};
    // Then how, and with what.
    quat localRotation_{1, 0, 0, 0};
    std::vector<Component*> components_;
    mutable vec3 size_{1};
    Layer layer_ = Layer::standard;
    bool on_ = true, gaps_ = false, hidden_ = false, unseen_ = false, changed_ = false;
    bool leaving_ = false;  ///< its components are just being told that it goes
    // Its place in the world, and the rest.
    mutable mat4 matrix_{1};
    mutable quat rotation_{1, 0, 0, 0};
    Placer* placer_ = nullptr;
    Name name_, tag_;
    double destroyAt_ = -1;
    uint32_t bearerIndex_ = 0;  ///< where the name keeps this object
};

template <class T>
ComponentType<T>::ComponentType(std::string_view name) {
    ComponentTypes::add(name, [](Object& object) -> Ref<Component> { return object.getOrAdd<T>(); });
}
