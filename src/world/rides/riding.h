// The vehicle, board or lift that carries somebody.
#pragma once
#include <optional>
#include <vector>

#include "character/claims.h"
#include "engine/scene/component.h"

class Body;
class Mover;

namespace vehicle {
/// Numbers of the player's vehicles, in `mobileNo` and `mobiles`.
enum Code : int { bicycle, scooter, boat, car, helicopter, car2, motorbike, car3, motorbike2 };
}  // namespace vehicle

struct Riding {
    ObjectRef carrier;                ///< what carries it: see rides.h
    std::optional<Holding> strapped;  ///< as long as it stays in its place there
    int ridesWith = -1;               ///< slot of whoever took it along

    bool isSki = false;  ///< on the player's board
    Ref<Body> skiRb;
    ObjectRef skiBall;    ///< what carries everybody else down the slope
    int rideLiftNo = -1;  ///< the gondola it sits in, or waits for

    // At the wheel of a vehicle, see vehicles.h
    bool isMobile = false;
    int mobileNo = 0;
    std::vector<ObjectRef> mobiles;  ///< all that the player can drive, by number
    ObjectRef Mobile;
    Ref<Mover> MobileCC;
    /// Where hands and feet belong, where the body sits, and what the driver looks at. The grips are also those of
    /// trays.
    ObjectRef BikeRightGrip, BikeLeftGrip, BikeRightFoot, BikeLeftFoot, gravity, BikeLookAt;
    ObjectRef BikePedal, BikeHandle, BikeZenrin, BikeKourin;   ///< what turns on a cycle: pedals, handlebar, wheels
    ObjectRef CarZenrinL, CarZenrinR, CarKourinL, CarKourinR;  ///< the wheels of a car
    float bikeAngle = 0;                                       ///< by which they have turned, in degrees
};

/// At the wheel or on skis: the legs don't walk.
inline bool isDriving(const Riding& who) { return who.isMobile || who.isSki; }
