// A thing in the world: a name, a place, a parent, children, and components that say what it does.
#pragma once
#include <span>

#include "engine/scene/component.h"

/// Collision layers. The table in physics.h says what each holds and what sees it.
enum class Layer : uint8_t { standard, ignoreRaycast, zone, item, effect, count };

/// Computes the poses of a group of objects on demand: an animated body and its bones.
class Placer {
public:
    virtual void place() = 0;  ///< sets them with `Object::placed`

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
    /// Keeps the world position, rotation and size; callers then set a local pose. Null moves it to the top level.
    void setParent(ObjectRef parent);
    ObjectRef root();
    bool isBelow(const Object& ancestor) const;  ///< true for the ancestor itself, too

    /// The children in order. They may be destroyed, moved or added during the loop.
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
    /// Stops drawing the object and everything below it. Everything else goes on.
    void setHidden(bool hidden);
    bool isHidden() const { return unseen_; }  ///< itself or one of its ancestors is hidden

    // --- place; world poses are computed when they are read, so objects that stand still cost nothing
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
    vec3 toLocal(vec3 worldPoint) const;  ///< an axis of size 0 gives 0, never infinity
    void lookAt(vec3 point);
    /// The placer is called when the world pose of this object, or of anything below it, is read for the first time
    /// after `placeLater`. Reading a local pose doesn't call it.
    void setPlacer(Placer* placer) { placer_ = placer; }
    bool hasPlacer() const { return placer_; }
    void placeLater() { moved(); }
    /// For placers: sets the local pose without reporting a move, which `placeLater` has done.
    void placed(vec3 position, const quat& rotation) {
        localPosition_ = position;
        localRotation_ = rotation;
    }
    /// Physics and drawing keep copies of world poses. They ask to be told of moves and read `Scene::takeMoved` once a
    /// frame, so that objects that stand still cost nothing.
    enum Mirror : uint8_t { physics = 1, drawing = 2 };
    void tellMoves(Mirror mirror);
    /// True if components were added or removed since physics asked last.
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
    /// From this object or its nearest ancestor that has one: finds the person that a hand belongs to.
    template <class T>
    Ref<T> getAbove() const {
        for (const Object* o = this; o; o = o->parent_)
            if (Ref<T> found = o->get<T>()) return found;
        return nullptr;
    }
    /// The first one in this object or below it, depth first. Skips switched-off objects unless `alsoOff`.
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
    /// Removed ones stay in the list, perished, until the frame ends.
    std::span<Component* const> components() const { return components_; }
    void remove(Ref<Component> component);

    // --- look-ups in this object and below it: depth first, children in order, without what is switched off
    ObjectRef findContaining(std::string_view part) const;
    ObjectRef findNamed(std::string_view name, bool alsoOff = false) const;
    /// Finds "Text/Icon" below this object. Skips switched-off objects unless `alsoOff`.
    ObjectRef findPath(std::string_view path, bool alsoOff = false) const;

    /// Destroys this object and everything below it. Handles become null at once; the memory is freed at the end of the
    /// frame. If several delays are given, the earliest counts.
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

    // Fields that are read together lie together, in cache lines of 64 bytes, because a frame mostly waits for memory.
    // First the fields that are read all the time: position, and who is told of moves.
    uint8_t mirrors_ = 0, told_ = 0;
    mutable bool stale_ = true;
    bool active_ = false;
    Object* parent_ = nullptr;
    std::vector<Object*> children_;  ///< a child that left is null until the frame ends
    vec3 localPosition_{0}, localSize_{1};
    // Then rotation, size and components.
    quat localRotation_{1, 0, 0, 0};
    std::vector<Component*> components_;
    mutable vec3 size_{1};
    Layer layer_ = Layer::standard;
    bool on_ = true, gaps_ = false, hidden_ = false, unseen_ = false, changed_ = false;
    bool leaving_ = false;  ///< true while its components are told of its destruction
    // Then the world pose, and the rest.
    mutable mat4 matrix_{1};
    mutable quat rotation_{1, 0, 0, 0};
    Placer* placer_ = nullptr;
    Name name_, tag_;
    double destroyAt_ = -1;
    uint32_t bearerIndex_ = 0;  ///< index of this object in its name's list
};

template <class T>
ComponentType<T>::ComponentType(std::string_view name) {
    ComponentTypes::add(name, [](Object& object) -> Ref<Component> { return object.getOrAdd<T>(); });
}
