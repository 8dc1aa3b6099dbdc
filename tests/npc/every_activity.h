#pragma once
#include "character/character.h"
#include "npc/activities.h"

/// Decisions are tested as if everybody could do everything; what isn't built yet ends at once.
struct EveryActivity {
    std::vector<ActivityRow*> filled;
    EveryActivity() {
        for (int state = 0; state < 100; state++)
            if (ActivityRow* row = activity(state); row && !row->begin) {
                row->begin = &Character::stateGetItemFromDesk;
                filled.push_back(row);
            }
    }
    ~EveryActivity() {
        for (ActivityRow* row : filled) row->begin = nullptr;
    }
};
