// Guards for things that only one person can have at a time: orders, turns, somebody's attention. A guard reserves the
// thing for an activity, and gives it back however the activity ends.
#pragma once
#include <utility>
#include <vector>

#include "engine/scene/object.h"

class Character;

/// Reserves something by writing its new owner into a number.
class Claim {
public:
    Claim() = default;
    /// Writes `mine` into `number`. `keeper` is the component that contains `number`; once it is destroyed, nothing has
    /// to be given back.
    Claim(Ref<Component> keeper, int& number, int mine, int free = -1);
    Claim(Claim&& other) noexcept { *this = std::move(other); }
    Claim& operator=(Claim&& other) noexcept;
    ~Claim() { giveBack(); }

    explicit operator bool() const { return number_ != nullptr; }
    void giveBack();
    /// True if a guard holds this number, even if the new owner is still on the way.
    static bool isHeld(const int& number);

private:
    static inline std::vector<const int*> held_;
    Ref<Component> keeper_;
    int* number_ = nullptr;
    int mine_ = -1, free_ = -1;
};

/// Holds a person still, or keeps them from acting, while this guard exists: `Holding still(*other, &Character::wait);`
class Holding {
public:
    Holding(Character& who, bool Character::* how);
    Holding(const Holding&) = delete;
    Holding& operator=(const Holding&) = delete;
    ~Holding();
    /// Frees a person unless a guard still holds them. For people who start something new, whatever held them before.
    static void release(Character& who, bool Character::* how);
    static void release(Character& who);  ///< frees both `wait` and `freeze`

private:
    Ref<Character> who_;
    bool Character::* how_;
};
