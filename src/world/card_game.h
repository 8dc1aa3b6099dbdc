// The card game that people play at a table.
#pragma once
#include "engine/scene/component.h"

/// On the game manager's own object.
class trump final : public Component {
public:
    void endGame();
};
