// The town bus: its route round the town and to the sea, its stops, and its passengers.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

class Character;
class Main;

/// Drives round a closed route and stops at points 1 and 3.
///     "Bus": {"way": "/Streets/bus way"}
class bus final : public Component {
public:
    std::vector<ObjectRef> way;
    int index = 0;          ///< the next point of the route
    float speed = 0;        ///< metres per second, divided by 1.5
    bool stopFlag = false;  ///< true while the bus stands still
    float greenTimer = 0;   ///< seconds left of a stop
    void onStart() override;
    void onFrame() override;
    void read(const Data& data) override;
    /// True if the bus waits at a stop, not for somebody in its way.
    bool standsAtStop() const;
    /// Tells passengers which stop this or the next one is.
    std::string stopWords() const;
    /// At a stop: lets passengers out who have arrived, and takes people who wait.
    void rideNPC();

private:
    bool isStop(int point) const { return point == 1 || point == 3; }
    int lastPoint() const;
    void halt(float seconds);
    void moveOn();
    std::string wayPath_;
    Ref<Main> main_;
    int waitsFor_ = -1;  ///< slot of the person in its way, -1 none
    float looks_ = 0;
};

/// True for activities that go on aboard the bus. Others wait until the passenger has got off.
bool goesOnAboard(const Character& who, int state);
/// Puts a person into the bus, where they can stroll. After the ride they do `next`.
void boardBus(Character& who, int state, int next);
/// Marks a person who is already on the floor of a bus or tram as strolling there.
void standOnFloor(Character& who, const Object& vehicle);
/// Takes friends near the leader along into a bus, a tram, or a cabin of the ropeway or wheel.
void takeCompanyAboard(Character& leader, const ObjectRef& car);
/// Seats the player, and takes along friends and anybody the player drags.
void boardBusWithCompany(Character& player);

/// The current or next stop, as a line above the passenger's prompt; empty for people outside.
std::string stopLine(const Character& rider);
