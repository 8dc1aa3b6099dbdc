// The areas in which a person is. The zone sensor updates these fields.
#pragma once
#include <string>

struct Places {
    bool inWater = false, isSwim = false, inPool = false;  ///< in any water, in deep water, and in the school's pool
    bool inMensToilet = false, inWomensToilet = false, inDressingArea = false, inBasement = false;
    float hidFor = 0;  ///< seconds in the player's basement
    bool inBeach = false, inShrine = false, inSki = false, inAmuse = false, inIsland = false, inTennisCourt = false;
    bool inBuffets = false;
    bool isIndoors = false;  ///< inside the school, beyond the hall with the shoe lockers
    bool inOnsen = false, inOnsen2 = false, inOnsen3 = false;  ///< the hot spring, and its baths for girls and for boys
    bool isBus = false;                                    ///< on a moving floor, such as the bus or the Ferris wheel
    std::string busName;                                   ///< the name of that vehicle
    float rideRangeX = 0, rideRangeZ = 0, rideFloorY = 0;  ///< half the size of the floor there, and its height
};

/// True in one of the two baths of the hot spring.
inline bool isInBaths(const Places& who) { return who.inOnsen2 || who.inOnsen3; }
