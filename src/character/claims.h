// Orders, turns, somebody's attention: things of which there are few. Whoever takes one for an activity holds
// it through a guard, which gives it back however the activity ends.
#pragma once
#include <utility>
#include <vector>

#include "engine/scene/object.h"

class Character;

/// A number somewhere that says whose something is.
class Claim {
public:
    Claim() = default;
    /// Writes `mine` there. `keeper` owns the number: when that is gone, nothing is left to give back.
    Claim(Ref<Component> keeper, int& number, int mine, int free = -1);
    Claim(Claim&& other) noexcept { *this = std::move(other); }
    Claim& operator=(Claim&& other) noexcept;
    ~Claim() { giveBack(); }

    explicit operator bool() const { return number_ != nullptr; }
    void giveBack();
    /// Does a guard hold it? Its owner may still be on the way there.
    static bool isHeld(const int& number);

private:
    static inline std::vector<const int*> held_;
    Ref<Component> keeper_;
    int* number_ = nullptr;
    int mine_ = -1, free_ = -1;
};

/// Somebody who is kept from something, as long as this lives: `Holding still(*other, &Character::wait);`
class Holding {
public:
    Holding(Character& who, bool Character::* how);
    Holding(const Holding&) = delete;
    Holding& operator=(const Holding&) = delete;
    ~Holding();
    /// Free again, unless a guard still holds this person: for who begins anew, whatever it was that kept them.
    static void release(Character& who, bool Character::* how);
    static void release(Character& who);  ///< free of both, `wait` and `freeze`

private:
    Ref<Character> who_;
    bool Character::* how_;
};
