// How close two people may come. Each kind of closeness has a row of conditions in closeness.cpp. They are checked
// before a button is offered, at the start, and for as long as it lasts.
//
// The other rules that keep people private:
//     combat/afflictions.h          who may be drugged, frozen or dragged, and where
//     player/actions/seats.cpp      who may lie down where, and that guests leave
//     character/privacy.h           how private a place is, who may follow others there, and who takes pictures
//     costume/occasions.h           where swimwear, bathrobes and pajamas are worn
#pragma once
#include <string>

class Character;

enum class Closeness {
    court,       ///< hearts, compliments and chocolate
    holdHands,   ///< partners who walk together
    confess,     ///< one tells the other about their love
    kiss,        ///< hugs, too
    carry,       ///< the first person carries the second in the arms
    piggyback,   ///< the first person rides on the second one's back
    shareSaddle  ///< the first person sits close behind the second on a bicycle or motorbike
};

/// True if the two people meet all conditions.
bool may(Closeness deed, const Character& one, const Character& other);
/// The first condition that isn't met: "Confess: not in the water". Empty if all are met, or if the player can't change
/// it; then the button isn't offered at all.
std::string whyNot(Closeness deed, const Character& one, const Character& other);

bool isGrownUp(const Character& who);
/// Two students, or two adults. This depends on who they are, not on how they look.
bool areOfOneAge(const Character& one, const Character& other);
