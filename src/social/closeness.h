// How near two people may come to each other: each deed has a row in the table of closeness.cpp. The deed asks its row
// before it is offered, when it begins, and for as long as it lasts.
//
// The other rules that keep people private:
//     combat/afflictions.h          nobody is helpless but in public
//     player/actions/seats.cpp      who may lie down where, and that guests leave
//     character/privacy.h           who may follow and visit whom, and where no picture is taken
//     costume/occasions.h           where swimwear, bathrobes and pajamas are worn
#pragma once
#include <string>

class Character;

enum class Closeness {
    court,       ///< hearts, compliments and chocolate
    holdHands,   ///< two lovers who walk together
    confess,     ///< one tells the other
    kiss,        ///< hugs, too
    carry,       ///< the first has the second in the arms
    piggyback,   ///< the first rides on the second's back
    shareSaddle  ///< the first sits close behind the second on two wheels
};

/// True if the two have all that the deed needs.
bool may(Closeness deed, const Character& one, const Character& other);
/// The first thing that is missing, "Confess: not in the water". Empty if nothing is missing, or if nobody can change
/// it: then the deed isn't offered.
std::string whyNot(Closeness deed, const Character& one, const Character& other);

bool isGrownUp(const Character& who);
/// Two students, or two grown-ups, by who they are. How they look doesn't matter.
bool areOfOneAge(const Character& one, const Character& other);
