// Seats, stalls, orders, somebody's attention: things of which there are few. Whoever takes one for an activity holds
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

/// A shared seat. Keep it for as long as somebody sits there, or is on the way.
struct Seat : Claim {
    Seat() = default;
    Seat(Claim&& claim, ObjectRef where) : Claim(std::move(claim)), place(std::move(where)) {}
    ObjectRef place;
};

/// Does somebody else still sit there? One may stay seated for a snack after the seat was given back.
bool isSatOn(const Object& seat, const Character& who);
/// The nearest free one of some shared seats, with its owners: `claimNearest(*this, main2->libChairs,
/// main2->libChairsOwn)`. None when all are taken.
Seat claimNearest(const Character& who, const std::vector<ObjectRef>& seats, std::vector<int>& owners);
/// This one, unless somebody has it.
Seat claim(const Character& who, ObjectRef seat, const std::vector<ObjectRef>& seats, std::vector<int>& owners);

/// Somebody who is kept from something, as long as this lives: `Holding still(*other, &Character::wait);`
class Holding {
public:
    Holding(Character& who, bool Character::* how);
    Holding(const Holding&) = delete;
    Holding& operator=(const Holding&) = delete;
    ~Holding();

private:
    Ref<Character> who_;
    bool Character::* how_;
};
