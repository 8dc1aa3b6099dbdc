// What makes people look for food, rest or a restroom, and the money they pay with.
#pragma once
#include <string>

#include "engine/scene/component.h"

class tray;

/// Where food is ordered. The first two are also the kinds of the canteen's tables.
enum class Counter : int8_t { cafe, burgerShop, stand };

/// A guest's order and its progress, the same at every counter.
struct Order {
    enum Stage : uint8_t { none, coming, asked, served, leaving, seenOff };
    Stage stage = none;
    Counter counter = Counter::cafe;
    std::string dish;  ///< the name of its object
    int clerk = -1;    ///< slot of the clerk who serves it, -1 none
    float waited = 0;  ///< seconds since it was ordered
};

inline constexpr float farTooHungry = 150;  ///< hungry enough to leave friends for something to eat

struct Needs {
    float power = 0;          ///< 0..100, restored by rest
    float hungry = 0;         ///< 0 full .. 250 starving
    float urine = 0;          ///< 100: needs a restroom at once
    float o2 = 0;             ///< breath, 0..100
    int money = 0;            ///< yen, or cents
    double grumbled = -1000;  ///< time of the last complaint about hunger
    float inteli = 0;         ///< intelligence; a lesson adds 5
    Order ordered;
    int cafeType = 0;                ///< the counter where they want to eat, -1 any
    int standNo = 0;                 ///< the stand where they want to buy
    Ref<tray> myTray;                ///< the tray in the hands
    bool isStateEat = false;         ///< eating
    int backWashNo = -1;             ///< slot of the person behind them in the bath, or in front of them
    bool TowelOrShampooHat = false;  ///< wears a towel or a shampoo hat
};
