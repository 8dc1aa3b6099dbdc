// What people do where they spend a free day. Each place is a table of pastimes, and one loop runs them all.
#pragma once
#include <span>

#include "character/character.h"
#include "character/poses.h"

struct Pastime {
    int share;  ///< weight in the draw among the place's pastimes
    Routine<> (*begin)(Character& who, const Pastime& pastime) = nullptr;  ///< none: they only stroll
    float shortest = 0, longest = 0;                                       ///< in seconds
    Pose pose = Pose::stand;
};

struct Outing {
    size_t middle;  ///< landmark
    float reach;    ///< radius of the strolls; 0: people go straight from one pastime to the next
    std::span<const Pastime> pastimes;
    std::span<const int> stands = {};  ///< numbers of the stands that sell sweets there
    float eats = 0.2f, buys = 0.2f;    ///< chances that a hungry person eats their own food, or buys sweets
    void (*dress)(Character&) = nullptr;
    float appetite = 10;  ///< how hungry a person must be to buy something
};

/// Spends the time at a place until somebody calls the person away or the day ends.
Routine<> spendTime(Character& who, const Outing& outing);
/// Announces the destination and walks there, if it is far. False if no path leads there.
Routine<bool> goThere(Character& who, const Outing& outing, std::string word);
/// Walks to the place and spends the time there.
Routine<> visit(Character& who, const Outing& outing, std::string word);

/// True if nobody is too close for this pose. Lying takes more room than the others.
bool hasRoom(const Character& who, vec3 place, Pose pose);

// Pastimes that need no special place.
Routine<> rest(Character& who, const Pastime& pastime);  ///< stands, sits or lies on the spot
Routine<> strikePose(Character& who, const Pastime& pastime);
/// Sits or lies on the nearest of these places that is free. Does nothing if all are taken.
Routine<> restOn(Character& who, const std::vector<ObjectRef>& places, const Pastime& pastime);

/// True at night, when everybody from the school has to be home.
bool isBedtime(const Character& who);
/// The activity for somebody bound for the shrine: sometimes the amusement park at a weekend.
int shrineOrPark(const Character& who);
