// The houses of the town, open to whoever walks in. What is inside is made when the player comes.
#pragma once
#include "engine/physics/physics.h"

class house final : public Component {
public:
    int no = 0;         ///< given at start-up; odd and even ones differ inside
    bool first = true;  ///< nobody has looked round here yet
    static constexpr uint32_t hears = seesPeople;
    void onTouch(const Touch& touch) override;
    void onTouchEnd(const Touch& touch) override;
};
