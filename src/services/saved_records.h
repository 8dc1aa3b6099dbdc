// The records of the save file: in use, and as loaded.
#pragma once
#include "services/records.h"

struct SavedRecords {
    EnvData env1;      ///< The settings record in use
    EnvData env2;      ///< The settings record as loaded, merged into env1
    MissionData mis1;  ///< Mission progress
    /// Missions paid since a game was last saved: until then the file says that their rewards are waiting, or they
    /// would be lost with a game that nobody saves.
    std::vector<int> paidSinceSave;
    /// Places in the furniture list with gold bought since then. The file leaves them empty, or the gold would stay
    /// while its price comes back with the older game.
    std::vector<size_t> goldSinceSave;
    /// Gold cashed in since then, and where it stood (x, y, z, degrees). The file keeps it, or the older game would
    /// have neither gold nor money.
    std::vector<std::array<float, 4>> cashedSinceSave;
    /// The saved game in use, and as loaded, whichever of the two it is. (The file calls the first game "p1" and the
    /// second "p2".)
    User p1, p2;
    User2 p1b, p2b;  ///< hats and ears, in the same way
};
