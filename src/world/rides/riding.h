// The vehicle, board or lift that carries somebody.
#pragma once
#include <optional>
#include <vector>

#include "engine/scene/component.h"
#include "npc/claims.h"

class Body;
class Line;
class Mover;

namespace vehicle {
/// Numbers of the player's vehicles, in `mobileNo` and `mobiles`.
enum Code : int { bicycle, scooter, boat, car, helicopter, car2, motorbike, car3, motorbike2 };
}  // namespace vehicle

struct Riding {
    ObjectRef carrier;                ///< what carries it: see rides.h
    std::optional<Holding> strapped;  ///< as long as it stays in its place there
    int ridesWith = -1;               ///< slot of whoever took it along
    bool isMobile = false;            ///< Riding a vehicle
    int mobileNo = 0;                 ///< VehicleCode of the vehicle ridden
    /// The rideable vehicles, found by path in the player's start step; index = vehicleCode
    std::vector<ObjectRef> mobiles;
    ObjectRef Mobile;  ///< Vehicle being ridden, and its controller
    Ref<Mover> MobileCC;
    /// Pedal pivot, handlebar, front wheel and rear wheel of the ridden vehicle
    ObjectRef BikePedal, BikeHandle, BikeZenrin, BikeKourin;
    /// IK goals on the ridden vehicle (grips, foot rests, body centre, look point); grips are also used for carried
    /// trays
    ObjectRef BikeRightGrip, BikeLeftGrip, BikeRightFoot, BikeLeftFoot, gravity, BikeLookAt;
    ObjectRef CarZenrinL, CarZenrinR, CarKourinL, CarKourinR;  ///< Front and rear wheels of a car being driven
    float bikeAngle = 0;  ///< Turning angle of pedals and wheels, wrapped at 360 degrees
    bool isSki = false;   ///< Skiing
    Ref<Body> skiRb;      ///< Rigid body of the ski board the player rides
    ObjectRef skiBall;    ///< The board that carries the character down the ski slope
    int rideLiftNo = -1;  ///< Number of the lift chair or Ferris-wheel gondola being ridden, -1 none
};
