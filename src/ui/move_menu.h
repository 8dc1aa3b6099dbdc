// The menu of places, times, weather and events.
#pragma once
#include <optional>
#include <string>

#include "engine/scene/component.h"

class Character;
class Main;

/// On a button of that menu: where it takes the player.
///     "Destination": {"place": "/WayPoint/way2", "turn": 270}
class Destination final : public Component {
public:
    std::string place, boys;    ///< who go to a door of their own, where there is one
    std::optional<float> turn;  ///< towards what one comes for, where the place itself looks elsewhere
    void read(const Data& data) override;
};
/// Warps the player there; false for a button that stands for no place.
bool goTo(Main& main, Character& player, int button);
void toggleMoveMenu(Main& main);
