// The vehicles that the player and the delinquents drive, one row each. Marks in the models are the places for the
// driver's hands, feet and hips, and for passengers.
#pragma once
#include "engine/scene/object.h"

class Character;

struct Vehicle {
    enum Kind : uint8_t { cycle, boat, car, helicopter };
    const char* name;  ///< name of the object
    Kind kind;
    float reach;        ///< metres within which people can get on
    float fastest;      ///< largest `speed`; it moves twice as many metres per second
    float lean;         ///< degrees by which it leans in a sharp turn
    float view;         ///< smallest distance of the camera in metres
    const char* sound;  ///< engine sound; none for the bicycle
    float pitch;        ///< pitch of the engine sound
    float push;         ///< force on barrels and boxes in the way; 0 for vehicles that never meet any
    /// Names of turning parts. Cycle: front, back and side wheel; the bicycle's turn by themselves. Car: front left,
    /// front right, back left, back right. Helicopter: both rotors.
    const char* turning[4];
};
extern const Vehicle vehicles[9];

/// The vehicle with this number; none if the world doesn't have it.
ObjectRef vehicleAt(int code);
/// The boat, if a camera at this place would look out of its hull.
ObjectRef boatRound(vec3 eye);
/// Slot of the driver; -1 none.
int driverOf(int code);

/// Takes the driver's place. The player's lover nearby and friends who follow take the other seats. Tiny people can't
/// get on.
void mountVehicle(Character& who, int code);
/// True if the person has a suitable size: tiny people don't reach the pedals, and giants ride no two-wheelers.
bool fitsOn(const Character& who, int code);
/// While the vehicle stands, lets passengers off who have to leave, and lets friends in who have caught up.
void changePassengers(Character& driver);
/// Ends the driver's control. Part of `getOff`.
void leaveVehicle(Character& who);
/// Moves the driver's hands and feet to their marks. Called from `onPose`.
void holdVehicle(const Character& driver);
/// True for a passenger on the driver's saddle, without a seat of their own.
bool sitsBehindDriver(const Character& passenger);
/// Makes a passenger on the saddle hold on to the driver.
void holdOnToDriver(const Character& passenger);
inline bool hasWheels(const Vehicle& row) { return row.kind == Vehicle::cycle || row.kind == Vehicle::car; }
/// Rotation of a vehicle with this yaw and lean, with its wheels on the slope below.
quat onGround(const ObjectRef& vehicle, const Vehicle& row, float heading, float lean = 0);
/// Rolls the wheels forwards by this angle.
void rollWheels(Character& driver, float degrees);
/// Turns the helicopter's rotors for one frame. They reach full speed after some seconds.
void turnRotors(Character& driver);
/// Updates the vehicle's entry, so that traffic brakes for it.
void tellTraffic(const Object& vehicle);
/// Called once a frame: lets vehicles without a driver down from the air, and rolls them out of the way of traffic.
void settleEmptyVehicles();
/// Called once a frame: seats the player's friends in the boat, and lets them off.
void seatFriendsInBoat();
