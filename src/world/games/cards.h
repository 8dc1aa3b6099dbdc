// The card game that people play at a table.
#pragma once
#include <algorithm>
#include <array>

#include "engine/scene/component.h"

/// On the game manager's own object.
class trump final : public Component {
public:
    std::array<int, 4> member{-1, -1, -1, -1};  ///< slots of the players
    bool has(int no) const { return std::find(member.begin(), member.end(), no) != member.end(); }
    void endGame();
};
