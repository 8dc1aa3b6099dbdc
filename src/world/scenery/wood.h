// Trees scattered over a piece of ground: no rows, no two alike, the same on every start.
//
//     "Wood": {"rect": [x0, z0, x1, z1], "models": ["nature/pine", "nature/tree"], "every": 6,
//              "clear": [[x, z, radius], ...]}           places to keep free
#pragma once
#include "engine/scene/component.h"

class Wood final : public Component {
public:
    void read(const Data& data) override;
};
