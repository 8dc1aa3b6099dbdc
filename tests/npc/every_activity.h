#pragma once
#include "character/character.h"
#include "npc/activities.h"

/// Replaces all activities so that everybody can do them. Apart from free time each ends at once, which leaves only the
/// decisions to test.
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
