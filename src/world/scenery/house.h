// The houses of the town, open to everybody. Their rooms are created when the player enters.
#pragma once
#include "engine/physics/physics.h"

class house final : public Component {
public:
    int no = 0;         ///< set at start-up; houses with odd and even numbers have different rooms
    bool first = true;  ///< true until the player's first visit
    static constexpr uint32_t hears = seesPeople;
    void onTouch(const Touch& touch) override;
    void onTouchEnd(const Touch& touch) override;
};
