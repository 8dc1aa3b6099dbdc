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
};

struct Needs {
    float power = 0;   ///< Stamina 0..100 (100 at creation)
    float hungry = 0;  ///< Hunger 0..250 (clamped by the per-frame step)
    float urine = 0;   ///< Bladder 0..100
    float o2 = 0;      ///< Breath 0..100 (100 at creation); runs down under water
    int money = 0;     ///< Money in cents
    float inteli = 0;  ///< Intelligence; lessons add 5
    Order ordered;
    int cafeType = 0;                ///< Which kind of cafe it goes to; -1 any
    int standNo = 0;                 ///< Which of the three stands it buys at
    Ref<tray> myTray;                ///< The tray that its hands carry
    bool isStateEat = false;         ///< The player's eating or drinking action is running
    int backWashNo = -1;             ///< Bather whose back this character scrubs in the hot spring (-1 none)
    bool TowelOrShampooHat = false;  ///< Wears the bath towel or shampoo hat
};
