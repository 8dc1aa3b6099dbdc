// Settings of the whole game that every subject reads. They outlive a scene.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

/// Finds a text by a piece of another, without a copy.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

struct Switches {
    static inline bool iOS = false;       ///< a device that shows less: see Main::caniOS
    static inline bool isTopMenu = true;  ///< the title is shown, and nobody plays yet
    static inline bool isGameOver = false;
    static inline bool isGunUse = false;  ///< the player aims
    static inline int isBlackBoard = 0;   ///< above 0 the first finger is a piece of chalk, and nobody walks
    static inline bool Auto = false;      ///< the player's character does what it likes
    static inline int axis = 0;           ///< layout of the gamepad
    /// The view: as usual; split and turned with the device, for goggles; only split; only turned.
    static constexpr int usualView = 0, gogglesView = 1, splitView = 2, turningView = 3;
    static inline int vr = usualView;

    static inline int Lang = 0;          ///< 1 Japanese, 2 Spanish, 0 any other
    static inline bool English = true;   ///< not Japanese: texts are shown in their second form
    static inline bool Spanish = false;  ///< the second form is translated once more
    /// The texts of the language in use, by those that stand in the code.
    static inline std::unordered_map<std::string, std::string, TextHash, std::equal_to<>> MultiLang;

    static inline float speed2 = 1;  ///< of all movement
    static inline float speed3 = 1;  ///< of the clock
    static inline float speed4 = 1;  ///< of both, as the settings say: 0.5 to 7
    static inline bool BloodOk = true;
    static inline int ZombieSpawn = 1;  ///< how many come each hour at most
    static inline std::string uuid;     ///< of this installation
};
