// What the player drives, and the delinquents too: a row for each vehicle, by its number. The marks in the stored model
// say where hands, feet and hips of the driver belong, and where somebody sits behind or beside.
#pragma once
#include "engine/scene/object.h"

class Character;

struct Vehicle {
    enum Kind : uint8_t { cycle, boat, car, helicopter };
    const char* name;  ///< of the object
    Kind kind;
    float reach;        ///< metres from which one gets on
    float fastest;      ///< `speed` is never higher; the way in a second is twice as long
    float lean;         ///< degrees in a full turn
    float view;         ///< metres from which the camera follows, at least
    const char* sound;  ///< of its engine; none for the bicycle
    float pitch;        ///< of that sound
    float push;         ///< with which it flings away barrels and boxes; 0 for what doesn't meet any
    /// Wheels of a cycle: front, back, side; the bicycle's turn by themselves. Of a car: front left and right, back
    /// left and right. Or both rotors.
    const char* turning[4];
};
extern const Vehicle vehicles[9];

/// The vehicle of this number; none where the world has none.
ObjectRef vehicleAt(int code);
/// The boat, if an eye at this place would look out of its hull.
ObjectRef boatRound(vec3 eye);
/// Slot of whoever drives it; -1 when it is free.
int driverOf(int code);

/// Gets on at the front. The player's lover, when near, and friends who come along take the other seats. Tiny people
/// stay on foot.
void mountVehicle(Character& who, int code);
/// Nobody tiny reaches the pedals, and a giant rides no two wheels.
bool fitsOn(const Character& who, int code);
/// While the vehicle stands, whoever has to go gets off, and friends who were some steps behind get in.
void changePassengers(Character& driver);
/// What `getOff` does with the vehicle: it stays behind, solid and free.
void leaveVehicle(Character& who);
/// The driver's hands and feet, from `onPose`.
void holdVehicle(const Character& driver);
/// Close to the driver of two wheels, not in a seat of its own.
bool sitsBehindDriver(const Character& passenger);
/// Whoever sits behind holds on to the driver.
void holdOnToDriver(const Character& passenger);
inline bool hasWheels(const Vehicle& row) { return row.kind == Vehicle::cycle || row.kind == Vehicle::car; }
/// How a vehicle stands that heads there and leans so much: wheels follow the slope below them.
quat onGround(const ObjectRef& vehicle, const Vehicle& row, float heading, float lean = 0);
/// Wheels of a vehicle that has gone on, by so many degrees.
void rollWheels(Character& driver, float degrees);
/// One frame of the helicopter's; they reach their full speed after some seconds.
void turnRotors(Character& driver);
/// Whoever else drives in the streets brakes for this vehicle.
void tellTraffic(const Object& vehicle);
/// Called once a frame: lets vehicles without a driver down from the air, and rolls them out of the way of traffic.
void settleEmptyVehicles();
/// Called once a frame: seats the player's friends in the boat, and lets them off.
void seatFriendsInBoat();
