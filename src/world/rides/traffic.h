// Traffic in the streets. Cars, bus and tram know of each other: they keep their distance, and only one of them is on a
// crossing at a time.
#pragma once
#include <array>
#include <deque>
#include <vector>

#include "engine/scene/component.h"

class Body;
class Character;
class Main;

struct RoadUser {
    struct Size {
        float length, width;   ///< half the length and half the width, in metres
        bool onRails = false;  ///< the tram: it meets other vehicles only at crossings
    };
    const Component* who = nullptr;
    vec3 at{0}, ahead{0, 0, 1};
    Size size{};
    bool parked = false;       ///< without a driver
    bool isWaitedFor = false;  ///< somebody wants to get past this parked thing
    vec3 aside{0};             ///< the direction in which it rolls out of the way
    size_t failed = 0;         ///< number of directions in which it got stuck
    float hinders = 0;         ///< seconds for which others have been waiting
    vec3 was{0};               ///< position in the last frame
    float stands = 0;          ///< seconds without movement
};

/// The component of "/CarAI", parent of the cars. The child "pt" holds the 16 corners of the streets.
class CarAI final : public Component {
public:
    std::vector<ObjectRef> pt;
    std::vector<ObjectRef> cars;
    int carMax = 10;
    std::deque<RoadUser> users;
    std::array<const Component*, 16> crossing{};  ///< the vehicle on each crossing, if any
    void onStart() override;
    void onFrame() override;
    void makeCars();  ///< creates as many cars as the settings ask for
};

/// True between the kerbs of a street with car traffic.
bool isOnStreet(vec3 at);

/// The entry of a vehicle in the list of road users. The vehicle updates its position there.
RoadUser& roadUser(const Component& who, RoadUser::Size size);
void leaveRoad(const Component& who);
/// The next step that a parked thing makes out of the way, to be called every `seconds`. Zero while it blocks nobody or
/// others are still patient. The whole way in one step if nothing else helps.
vec3 pushedAside(RoadUser& parked, float seconds = frameTime);
/// Metres that the vehicle can go: up to the next vehicle, or to a crossing in use.
float freeWay(const RoadUser& me);
/// A person in front of the vehicle, within reach. Never the player, who has to take care.
Ref<Character> somebodyBefore(const RoadUser& me, float reach);
/// The car, bus or tram to which this object belongs, if it is in motion. The camera ignores it, since it is gone in a
/// moment.
ObjectRef drivingBy(const Object& part);
/// The vehicles in motion that pass through the camera.
std::vector<ObjectRef> drivingThrough(vec3 eye);
/// Metres to the player if they stand in front of a bus or tram, which then brakes; else a large number.
float wayToPlayer(const RoadUser& me);

/// A car that drives on the right from corner to corner.
class Car final : public Component {
public:
    Ref<Body> rb;
    float hp = 20;                         ///< health of the car; at 0 it is a wreck
    vec3 offset{2.164f, 0.871f, -0.405f};  ///< from the object's origin to the middle of the car
    float speed = 0, brake = 0.1f, timer = 0;
    int next = 0, old = -1;  ///< corners: the one ahead, and the last one
    bool stopFlag = false, flagSmoke = false;
    void onStart() override;
    void onFrame() override;
    void onDestroy() override;
    /// Damages the car. It smokes, and then burns.
    void fire(vec3 direction, float power);

private:
    int exitOf(int point, int from) const;
    RoadUser& tellOthers();  ///< updates the car's entry in the list of road users
    void lieInWay();
    void lookOut(const RoadUser& me);
    void driveOn(RoadUser& me, float step);
    void runOver(const RoadUser& me);
    Ref<Main> main_;
    Ref<CarAI> cars_;
    int after_ = 0;      ///< the corner after the next
    int waitsFor_ = -1;  ///< slot of the person in the way, -1 none
    bool struck_ = false;
};
