#pragma once
#include "character/character.h"
#include "npc/activities.h"

/// Decisions are tested as if everybody could do everything; but for free time, whatever is chosen ends at once.
struct EveryActivity {
    std::vector<ActivityRow> before;
    EveryActivity() {
        for (int state = st::freetime + 1; state < 100; state++)
            if (ActivityRow* row = activity(state)) {
                before.push_back(*row);
                row->begin = &Character::stateGetItemFromDesk;
            }
    }
    ~EveryActivity() {
        for (const ActivityRow& row : before) *activity(row.state) = row;
    }
};
