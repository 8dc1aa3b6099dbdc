// The houses of the town.
#pragma once
#include "engine/scene/component.h"

class house final : public Component {
public:
    int no = 0;  ///< given at start-up; odd and even ones differ inside
};
