// Handles to objects and components. When the target is destroyed, all handles to it become null.
#pragma once
#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>
#include <vector>

/// Thrown by `->` on a null handle. The frame loop reports it, drops the callback or routine that threw it, and the
/// game goes on.
struct NothingThere : std::runtime_error {
    explicit NothingThere(const char* type);
};
/// Throws `NothingThere`. It stays out of line because thousands of places call it and hardly any call ever runs.
[[noreturn, gnu::cold]] void reportNothing(const std::type_info& type);

/// Base of everything that handles can point to. `perish()` makes all its handles null.
class Tracked {
public:
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;
    bool perished() const { return slot_ == 0; }

protected:
    Tracked();
    ~Tracked() { perish(); }
    void perish();

private:
    template <class T>
    friend class Ref;
    struct Life {
        Tracked* thing = nullptr;
        uint32_t generation = 0;
    };
    static std::vector<Life>& lives();
    static inline Life* table_ = nullptr;  ///< lives().data(), kept here because every handle reads it
    uint32_t slot_ = 0;
};

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) {
        if (!thing || !static_cast<Tracked*>(thing)->slot_) return;
        slot_ = static_cast<Tracked*>(thing)->slot_;
        generation_ = Tracked::table_[slot_].generation;
    }
    Ref(T& thing) : Ref(&thing) {}
    template <class U>
        requires(std::is_base_of_v<T, U> && !std::is_same_v<T, U>)
    Ref(const Ref<U>& other) : slot_(other.slot_), generation_(other.generation_) {}

    T* get() const {
        if (!slot_) return nullptr;
        const Tracked::Life& life = Tracked::table_[slot_];
        return life.generation == generation_ ? static_cast<T*>(life.thing) : nullptr;
    }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* thing = get();
        if (!thing) reportNothing(typeid(T));
        return *thing;
    }
    explicit operator bool() const { return get() != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a.get(); }

private:
    template <class U>
    friend class Ref;
    uint32_t slot_ = 0, generation_ = 0;
};
