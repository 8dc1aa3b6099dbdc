// Settings of the whole game that every subject reads. They outlive a scene.
#pragma once
#include <map>
#include <string>
#include <vector>

struct Switches {
    static inline bool iOS = false;  ///< iOS mode: no online features; the content gate Main::caniOS applies
    /// The top menu is open: set by Main::Awake2, cleared by Main::afterLookingAd when play begins; the per-frame
    /// steps of Main and of the characters treat the top menu apart
    static inline bool isTopMenu = true;
    /// The game is over (death or arrest); set by any subsystem before Character::GameOver0
    static inline bool isGameOver = false;
    /// The player is aiming a gun (set by the aiming code, cleared when aiming ends); the cameras and the IK pass
    /// read it
    static inline bool isGunUse = false;
    /// Blackboard drawing mode: > 0 while the player draws on a blackboard (touches draw, the sticks are off, the
    /// camera is fixed)
    static inline int isBlackBoard = 0;
    static inline int Lang = 0;  ///< Device language: 0 other, 1 Japanese, 2 Spanish
    /// True unless the device language is Japanese; every text site picks its second form when true
    static inline bool English = true;
    static inline bool Spanish = false;  ///< Spanish device; second-form texts pass through Main::TL
    static inline int axis = 0;          ///< Gamepad layout (PadLayout); saved back into the settings record
    /// View mode for Main::setVRmode: 0 single view, 1 split view with gyroscope and hidden pads, 2 split view
    /// without gyroscope, 3 single view with gyroscope
    static inline int vr = 0;
    /// Which looped footstep clip the player's audio loop channel plays: 0 none, 1 walking (se31), 2 running (se14)
    static inline int footStep = 0;
    /// Global walking and animation speed factor of characters, vehicles and creatures
    static inline float speed2 = 1;
    static inline float speed3 = 1;  ///< Clock speed factor
    /// System speed: multiplies the clock and all movement, divides every scaled wait; changed from the setup menu
    /// between 0.5 and 7
    static inline float speed4 = 1;
    /// Blood effects allowed; replaced at start-up from the settings and turned off by the content gate
    static inline bool BloodOk = true;
    /// The player's character is driven like an NPC; period routines and event code then include slot 2
    static inline bool Auto = false;
    /// Zombies per game hour (setup menu choice 0 to 4); copied from and back to Main::envData; the hourly zombie
    /// wave spawns up to this many
    static inline int ZombieSpawn = 1;
    static inline std::string uuid;  ///< Device identity kept in the settings record and saved back
    /// Raw lines of the translation resource, split at the comma, kept by Main::loadMultiLang
    static inline std::vector<std::vector<std::string>> qq;
    /// The Spanish translation table used by Main::TL
    static inline std::map<std::string, std::string, std::less<>> MultiLang;
};
