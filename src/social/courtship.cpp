#include "social/courtship.h"

#include "character/character.h"
#include "combat/bodies.h"

namespace {
enum class Age { student, grownUp, none };

Age ageOf(const Character& c) {
    switch (c.type) {
        case student:
        case badGirl:
        case badBoy:
            return Age::student;
        case killer:
        case zombie:
        case zombieGirl:
            return Age::none;
        default:
            return Age::grownUp;
    }
}
}  // namespace

bool isGrownUp(const Character& who) { return ageOf(who) == Age::grownUp; }

bool mayCourt(const Character& one, const Character& other) {
    if (isCaptive(one) || isCaptive(other)) return false;
    return &one != &other && ageOf(one) != Age::none && ageOf(one) == ageOf(other);
}
