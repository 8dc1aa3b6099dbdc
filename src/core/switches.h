// Global settings that all subjects read. They stay when the scene changes.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// Allows looking up a text by a part of another text without copying it.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

struct Switches {
    static inline bool iOS = false;       ///< this device shows less: see Main::caniOS
    static inline bool isTopMenu = true;  ///< the title is shown, and no game is running
    static inline bool isGameOver = false;
    static inline bool isGunUse = false;  ///< the player is aiming
    static inline int isBlackBoard = 0;   ///< above 0 the first finger draws with chalk instead of moving the player
    static inline bool Auto = false;      ///< the player's character acts alone (autopilot)
    static inline int axis = 0;           ///< layout of the gamepad
    /// The view: the usual one; split and turned with the device, for goggles; only split; only turned.
    static constexpr int usualView = 0, gogglesView = 1, splitView = 2, turningView = 3;
    static inline int vr = usualView;

    static inline int Lang = 0;          ///< 1 Japanese, 2 Spanish, 0 any other
    static inline bool English = true;   ///< false for Japanese: texts appear in their second form
    static inline bool Spanish = false;  ///< the second form is translated into Spanish
    /// Translations into the current language. The key is the text in the code.
    static inline std::unordered_map<std::string, std::string, TextHash, std::equal_to<>> MultiLang;

    static inline float speed2 = 1;  ///< speed of all movement
    static inline float speed3 = 1;  ///< speed of the clock; never set
    static inline float speed4 = 1;  ///< speed of both, from the settings: 0.5 to 7
    static inline bool BloodOk = true;
    static inline int ZombieSpawn = 1;  ///< the most zombies that come each hour
    static inline std::string uuid;     ///< identifies this installation
};
