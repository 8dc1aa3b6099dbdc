// The shopping cart.
#pragma once
#include "engine/scene/component.h"

/// Its basket keeps whatever falls in, and the dead who are laid there. Each rides along until it is taken out.
class Cart final : public Component {
public:
    void onTouch(const Touch& touch) override;
};
