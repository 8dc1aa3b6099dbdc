// Mines that lie about.
#pragma once
#include "engine/scene/component.h"

class Mime final : public Component {
public:
    void Explore();  ///< goes off
};
