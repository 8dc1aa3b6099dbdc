// The state of a person's ride: vehicle, snowboard or lift.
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
    ObjectRef carrier;                ///< what carries them, see rides.h
    std::optional<Holding> strapped;  ///< keeps them in a fixed place aboard
    int ridesWith = -1;               ///< slot of the person who took them along

    bool isSki = false;  ///< true while they ride a snowboard
    Ref<Body> skiRb;
    ObjectRef skiBall;    ///< the board on which others ride down the slope
    int rideLiftNo = -1;  ///< number of their cabin of the ropeway or the Ferris wheel; -1 none

    // Driving a vehicle, see vehicles.h
    bool isMobile = false;
    int mobileNo = 0;
    std::vector<ObjectRef> mobiles;  ///< all vehicles the player can drive, by number
    ObjectRef Mobile;
    Ref<Mover> MobileCC;
    /// Places for hands, feet and body, and the point the driver looks at. The grips also serve for trays.
    ObjectRef BikeRightGrip, BikeLeftGrip, BikeRightFoot, BikeLeftFoot, gravity, BikeLookAt;
    ObjectRef BikePedal, BikeHandle, BikeZenrin, BikeKourin;   ///< turning parts: pedals, handlebar, wheels
    ObjectRef CarZenrinL, CarZenrinR, CarKourinL, CarKourinR;  ///< the wheels of a car
    float bikeAngle = 0;                                       ///< angle of the wheels, in degrees
};

/// True for drivers and snowboarders: their legs don't walk.
inline bool isDriving(const Riding& who) { return who.isMobile || who.isSki; }
