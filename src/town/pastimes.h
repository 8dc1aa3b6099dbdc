// What people do where they spend a free day. A place is a table of what it offers; one loop serves them all.
#pragma once
#include <span>

#include "character/character.h"
#include "character/poses.h"

struct Pastime {
    int share;  ///< how often people choose it, beside the others
    Routine<> (*begin)(Character& who, const Pastime& pastime) = nullptr;  ///< none: only a stroll
    float shortest = 0, longest = 0;                                       ///< in seconds
    Pose pose = Pose::stand;
};

struct Outing {
    size_t middle;  ///< landmark
    float reach;    ///< of the strolls around it; with none, people go from one thing to the next
    std::span<const Pastime> pastimes;
    std::span<const int> stands = {};  ///< that sell sweets there
    float eats = 0.2f, buys = 0.2f;    ///< how often somebody hungry does
    void (*dress)(Character&) = nullptr;
    float appetite = 10;  ///< with which one buys something
};

/// Until somebody calls, or the day ends.
Routine<> spendTime(Character& who, const Outing& outing);
/// Says where it goes, if that is far; false when there is no way.
Routine<bool> goThere(Character& who, const Outing& outing, std::string word);
/// Goes there, and spends its time.
Routine<> visit(Character& who, const Outing& outing, std::string word);

/// Is nobody too near to rest there like that? Whoever lies down needs more room.
bool hasRoom(const Character& who, vec3 place, Pose pose);

// What can be done anywhere.
Routine<> rest(Character& who, const Pastime& pastime);  ///< stands, sits or lies there
Routine<> strikePose(Character& who, const Pastime& pastime);
/// On the nearest free place, if there is any.
Routine<> restOn(Character& who, const std::vector<ObjectRef>& places, const Pastime& pastime);

/// Nobody from the school spends the night out.
bool isBedtime(const Character& who);
/// Its class has a lesson now: whoever is out gets back to that, except from the beach.
bool isMissedInClass(const Character& who);
/// Who would go to the shrine at a weekend goes to the amusement park now and then.
int shrineOrPark(const Character& who);
