#include "social/courtship.h"

#include "character/privacy.h"
#include "combat/bodies.h"
#include "costume/outfits.h"
#include "costume/size.h"
#include "social/together.h"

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

/// Anybody smaller looks like a child, or like a toy.
bool isTallEnough(const Character& who) { return isOfUsualSize(who) && who.height > 0.92f; }

/// The face of one is before the other one's chest.
bool towersOver(const Character& one, const Character& other) { return isLarger(one, other, 1.25f); }
}  // namespace

bool isGrownUp(const Character& who) { return ageOf(who) == Age::grownUp; }

bool areOfOneAge(const Character& one, const Character& other) {
    return &one != &other && ageOf(one) != Age::none && ageOf(one) == ageOf(other);
}

bool passesForGrownUp(const Character& who) { return !isGrownUp(who) && isDressedAsGrownUp(who); }

bool lookOfOneAge(const Character& one, const Character& other) {
    return areOfOneAge(one, other) && !passesForGrownUp(one) && !passesForGrownUp(other);
}

bool mayCourt(const Character& one, const Character& other) {
    auto isAble = [](const Character& who) {
        return isUp(who) && !isCaptive(who) && !carriesSomebody(who) && isTallEnough(who) && !isUndisturbed(who);
    };
    return lookOfOneAge(one, other) && !towersOver(one, other) && !towersOver(other, one) && isAble(one) &&
           isAble(other);
}
