// What moves through the world by itself: cars, the bus, the tram, the cars of the ropeway.
#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/scene/component.h"

class Body;
class Main;
class Main2;

/// On "/CarAI", parent of the cars. Its child "pt" holds the 16 road points, the corners of the streets.
class CarAI final : public Component {
public:
    std::vector<ObjectRef> pt;
    std::vector<ObjectRef> cars;
    int carMax = 10;
    void onStart() override;
    void makeCars();  ///< as many as the settings ask for
};

/// A car that drives from road point to road point.
class Car final : public Component {
public:
    Ref<Body> rb;
    float hp = 20;                         ///< a wreck at 0
    vec3 offset{2.164f, 0.871f, -0.405f};  ///< the middle of its body: it keeps to the right of the line it drives on
    float speed = 0, brake = 0.1f, timer = 0;
    int next = 0, old = -1;  ///< road points: the one ahead, and the one left last
    bool stopFlag = false, flagSmoke = false;
    vec3 goalPos{0};
    void onStart() override;
};

/// The town bus. It drives round a closed way and halts at its points 1 and 3.
///     "Bus": {"way": "/Streets/bus way"}
class bus final : public Component {
public:
    std::vector<ObjectRef> way;
    int index = 0;          ///< the point ahead
    float speed = 0;        ///< metres a second, over 1.5
    bool stopFlag = false;  ///< it stands
    float greenTimer = 0;   ///< seconds left to stand
    void onStart() override;
    void read(const Data& data) override;

private:
    std::string wayPath_;
};

/// It runs to and fro between two road points, and never turns.
class tram final : public Component {
public:
    Ref<CarAI> cars;
    float timer = 0.1f, speed = 3;
    int next = 13;  ///< 13 or 2
    void onStart() override;
};

/// A car of the ropeway: it goes round four landmarks for ever.
class lift final : public Component {
public:
    int no = 0;  ///< whom it carries bears this number; gondolas have 0 to 11
    std::array<int, 4> cross{33, 34, 35, 36};
    int next = 1;  ///< the landmark ahead, as its place in `cross`
    float speed = 7, timer = 0;
    void read(const Data& data) override;
};
