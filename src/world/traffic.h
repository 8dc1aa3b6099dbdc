// What drives through the town by itself.
#pragma once
#include "engine/scene/component.h"

/// Parent of the cars, on "/CarAI".
class CarAI final : public Component {
public:
    void makeCars();  ///< as many as the settings ask for
};

/// The town bus.
class bus final : public Component {};
