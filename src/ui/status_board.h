// The board in the upper left corner: day, clock and period at a glance, and who is there.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

/// What it shows, and what the line of the day is made of.
struct StatusParts {
    std::string day, weekday, period, clock;  ///< "3rd day", "Wed", "Lunch break", "12:24"
    std::vector<std::string> people;          ///< "Students 62", " Staff 8" ...: one for each kind, as they follow
    int step = 0;                             ///< of the school day
};

/// Hidden until there is something to show.
class StatusBoard final : public Component {
public:
    void show(const StatusParts& now);
    void hide();
};
