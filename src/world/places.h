// In which areas somebody is; the zone sensor keeps these.
#pragma once
#include <string>

struct Places {
    bool inWater = false, isSwim = false, inPool = false;  ///< In a water volume, swimming, in the pool
    /// Inside the boys' or girls' restroom, the changing room, the basement
    bool inMensToilet = false, inWomensToilet = false, inDressingArea = false, inBasement = false;
    /// Inside the beach, shrine, ski, amusement-park and tennis-court areas; free time reads them to pick
    /// area activities
    bool inBeach = false, inShrine = false, inSki = false, inAmuse = false, inTennisCourt = false;
    bool inOnsen = false, inOnsen2 = false, inOnsen3 = false;  ///< Inside the hot-spring areas
    bool inBuffets = false;                                    ///< Inside the buffet area
    /// Riding a carrier (the bus, a Ferris-wheel gondola), and the player's carrier name: "bus" or "FerrisWheel"
    bool isBus = false;
    std::string busName;
    /// Walkable half-extents and floor height inside the vehicle ridden
    float rideRangeX = 0, rideRangeZ = 0, rideFloorY = 0;
};
