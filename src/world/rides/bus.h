// The town bus: its way round the town and out to the sea, its stops, and who rides it.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

class Character;
class Main;

/// Drives round a closed way and halts at its points 1 and 3.
///     "Bus": {"way": "/Streets/bus way"}
class bus final : public Component {
public:
    std::vector<ObjectRef> way;
    int index = 0;          ///< the point ahead
    float speed = 0;        ///< metres a second, over 1.5
    bool stopFlag = false;  ///< it stands
    float greenTimer = 0;   ///< seconds left to stand
    void onStart() override;
    void onFrame() override;
    void read(const Data& data) override;
    /// It has halted for those who wait, not for somebody before it.
    bool standsAtStop() const;
    /// Where it stands or halts next, for those aboard.
    std::string stopWords() const;
    /// At a stop: lets out whoever has arrived, and takes those who wait.
    void rideNPC();

private:
    bool isStop(int point) const { return point == 1 || point == 3; }
    int lastPoint() const;
    void halt(float seconds);
    void moveOn();
    std::string wayPath_;
    Ref<Main> main_;
    int waitsFor_ = -1;  ///< slot of whoever walks before it
    float looks_ = 0;
};

/// Is there room in a bus for this? Whoever is asked for anything else does it after the next stop.
bool goesOnAboard(const Character& who, int state);
/// Into the bus, where one may stroll; on arrival it does `next`.
void boardBus(Character& who, int state, int next);
/// Whoever is on the floor of bus or tram already strolls there.
void standOnFloor(Character& who, const Object& vehicle);
/// Whoever comes along and is near gets on where the leader does: a bus, the tram, or a car that hangs.
void takeCompanyAboard(Character& leader, const ObjectRef& car);
/// The player takes a seat, and whoever follows or is dragged along comes too.
void boardBusWithCompany(Character& player);

/// Where the bus halts next, as a line above a prompt for whoever is aboard; nothing for anybody else.
std::string stopLine(const Character& rider);
