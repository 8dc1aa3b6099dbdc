// The streets and who drives in them by itself. Cars, bus and tram know of one another: nobody drives into another, and
// a corner belongs to one of them at a time.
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
        float length, width;   ///< halves, in metres
        bool onRails = false;  ///< meets the others at corners only
    };
    const Component* who = nullptr;
    vec3 at{0}, ahead{0, 0, 1};
    Size size{};
    bool parked = false;       ///< nobody drives it
    bool isWaitedFor = false;  ///< ... and somebody wants to get by
    vec3 aside{0};             ///< where it rolls for them
    size_t failed = 0;         ///< sides on which it got no further
    float hinders = 0;         ///< seconds for which they have been waiting
    vec3 was{0};               ///< where it was a frame ago
    float stands = 0;          ///< seconds for which it hasn't moved
};

/// On "/CarAI", parent of the cars. Its child "pt" holds the 16 road points, the corners of the streets.
class CarAI final : public Component {
public:
    std::vector<ObjectRef> pt;
    std::vector<ObjectRef> cars;
    int carMax = 10;
    std::deque<RoadUser> users;
    std::array<const Component*, 16> crossing{};  ///< who is on a corner
    void onStart() override;
    void onFrame() override;
    void makeCars();  ///< as many as the settings ask for
};

/// Between the kerbs of a street on which cars drive.
bool isOnStreet(vec3 at);

/// The entry of a car, the bus or the tram; whoever moves keeps it up to date.
RoadUser& roadUser(const Component& who, RoadUser::Size size);
void leaveRoad(const Component& who);
/// For what stands there by itself, every so many seconds: the step by which whoever has waited long enough pushes it.
/// None as long as it is in nobody's way, or they are patient; all the way at once when nothing else helps.
vec3 pushedAside(RoadUser& parked, float seconds = frameTime);
/// Metres that it may go on: before it drives another, or somebody crosses the next corner.
float freeWay(const RoadUser& me);
/// Somebody on foot who stands or walks there; never the player, who has to take care.
Ref<Character> somebodyBefore(const RoadUser& me, float reach);
/// The car, bus or tram to which this belongs, if it drives by: gone in a moment, it is no wall for an eye.
ObjectRef drivingBy(const Object& part);
/// Cars, buses and trams that drive right through an eye.
std::vector<ObjectRef> drivingThrough(vec3 eye);
/// Metres to the player who stands there: bus and tram brake. Far when there is none.
float wayToPlayer(const RoadUser& me);

/// A car that drives from road point to road point, on the right.
class Car final : public Component {
public:
    Ref<Body> rb;
    float hp = 20;                         ///< a wreck at 0
    vec3 offset{2.164f, 0.871f, -0.405f};  ///< the middle of its body, to the right of the line it drives on
    float speed = 0, brake = 0.1f, timer = 0;
    int next = 0, old = -1;  ///< road points: the one ahead, and the one left last
    bool stopFlag = false, flagSmoke = false;
    void onStart() override;
    void onFrame() override;
    void onDestroy() override;
    /// Hit by somebody or something. It smokes, and then burns.
    void fire(vec3 direction, float power);

private:
    int exitOf(int point, int from) const;
    RoadUser& tellOthers();  ///< where it is
    void lieInWay();
    void lookOut(const RoadUser& me);
    void driveOn(RoadUser& me, float step);
    void runOver(const RoadUser& me);
    Ref<Main> main_;
    Ref<CarAI> cars_;
    int after_ = 0;      ///< road point after the next
    int waitsFor_ = -1;  ///< slot of whoever is in the way
    bool struck_ = false;
};
