// What drives people to the canteen, the shop and bed, and what they pay with.
#pragma once
#include <string>

#include "engine/scene/component.h"

class tray;

/// Where something is ordered. The first two are also the kinds of a cafe's chairs.
enum class Counter : int8_t { cafe, burgerShop, stand };

/// What a guest would like, and how far that is; the same wherever it is, and whoever serves.
struct Order {
    enum Stage : uint8_t { none, coming, asked, served, leaving, seenOff };
    Stage stage = none;
    Counter counter = Counter::cafe;
    std::string dish;  ///< what its object is called
    int clerk = -1;    ///< slot of who is busy with it, -1 nobody
    float waited = 0;  ///< seconds since it was said
};

inline constexpr float farTooHungry = 150;  ///< now one leaves even friends for something to eat

struct Needs {
    float power = 0;          ///< 0..100: rest brings it back
    float hungry = 0;         ///< 0 full .. 250 starving
    float urine = 0;          ///< 100: at once
    float o2 = 0;             ///< breath, 0..100
    int money = 0;            ///< yen, or cents
    double grumbled = -1000;  ///< when it last complained
    float inteli = 0;         ///< a lesson adds 5
    Order ordered;
    int cafeType = 0;                ///< the counter it goes to, -1 any
    int standNo = 0;                 ///< the stand it buys at
    Ref<tray> myTray;                ///< in its hands
    bool isStateEat = false;         ///< chews
    int backWashNo = -1;             ///< who stands behind it in the bath, or behind whom it stands
    bool TowelOrShampooHat = false;  ///< on the head
};
