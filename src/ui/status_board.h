// The board in the upper left corner: the status line, taken apart so that day, clock and period are seen at a glance.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Text;

/// "3rd day(Wed) LunchTime 12:24 ..." in its parts.
struct StatusParts {
    std::string day, weekday, period, clock, people;
};
/// False for a line that is built otherwise.
bool takeApart(const std::string& status, StatusParts& parts);

/// Sits beside "StatusText", which the game writes, and shows what stands there.
class StatusBoard final : public Component {
public:
    void onStart() override;
    void onLateFrame() override;

private:
    void show(const std::string& status);
    Ref<::Text> source_;
    std::string shown_;
};
