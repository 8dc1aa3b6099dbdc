// The records of the save file, as they are used in the game and as they were loaded.
#pragma once
#include "services/records.h"

struct SavedRecords {
    EnvData env1;      ///< The settings record in use
    EnvData env2;      ///< The settings record as loaded, merged into env1
    MissionData mis1;  ///< Mission progress
    /// Missions whose reward was paid since the game was last saved. Until it's saved, the file says that their rewards
    /// are still waiting. Otherwise they would be lost if the player doesn't save.
    std::vector<int> paidSinceSave;
    /// Indices in the furniture list of gold bought since the game was last saved. The file leaves them empty: loading
    /// the older game gives the price back, so the gold must not stay.
    std::vector<size_t> goldSinceSave;
    /// Gold sold since the game was last saved, and where it stood (x, y, z, yaw in degrees). The file keeps it:
    /// loading the older game takes the money back, so the gold must return.
    std::vector<std::array<float, 4>> cashedSinceSave;
    /// The saved game being played, and as it was loaded, whichever of the two it is. (The file calls the first game
    /// "p1" and the second "p2".)
    User p1, p2;
    User2 p1b, p2b;  ///< the hats and ears of `p1` and `p2`
};
