// In which areas somebody is; the zone sensor keeps these.
#pragma once
#include <string>

struct Places {
    bool inWater = false, isSwim = false, inPool = false;  ///< in any water, deep water, the school's pool
    bool inMensToilet = false, inWomensToilet = false, inDressingArea = false, inBasement = false;
    float hidFor = 0;  ///< seconds in the player's basement
    bool inBeach = false, inShrine = false, inSki = false, inAmuse = false, inIsland = false, inTennisCourt = false;
    bool inBuffets = false;
    bool isIndoors = false;                                    ///< at school, from the hall with the shoe lockers on
    bool inOnsen = false, inOnsen2 = false, inOnsen3 = false;  ///< the hot spring, and its baths for girls and for boys
    bool isBus = false;                                        ///< on a floor that moves: the bus, the wheel
    std::string busName;                                       ///< which one it is
    float rideRangeX = 0, rideRangeZ = 0, rideFloorY = 0;      ///< how far one may walk there, and how high it is
};

/// In one of the two baths of the hot spring.
inline bool isInBaths(const Places& who) { return who.inOnsen2 || who.inOnsen3; }
