// The board in the upper left corner: day, time, period, and numbers of people.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

/// Its contents, which are also the parts of the status line.
struct StatusParts {
    std::string day, weekday, period, clock;  ///< "3rd day", "Wed", "Lunch break", "12:24"
    std::vector<std::string> people;  ///< "Students 62", " Staff 8" ...: one for each kind of people, in this order
    int step = 0;                     ///< number of the school period
};

/// Hidden until there is something to show.
class StatusBoard final : public Component {
public:
    void show(const StatusParts& now);
    void hide();
};
