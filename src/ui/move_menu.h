// The menu for places, times, weather and events.
#pragma once
#include <optional>
#include <string>

#include "engine/scene/component.h"

class Character;
class Main;

/// The destination of a button in that menu.
///     "Destination": {"place": "/WayPoint/way2", "turn": 270}
class Destination final : public Component {
public:
    std::string place, boys;    ///< `boys`: another place for boys, if they use another door
    std::optional<float> turn;  ///< direction to face, if it isn't that of the place
    void read(const Data& data) override;
};
/// Moves the player there. False if the button has no destination.
bool goTo(Main& main, Character& player, int button);
void toggleMoveMenu(Main& main);
