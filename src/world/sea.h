// Where the sea begins, and how high it stands. Metres to the north: the sea lies south of the town.
#pragma once

/// The height of the sea and of all pools.
inline constexpr float waterSurface = -0.3f;

inline constexpr float seaInSight = -180;  ///< its animals swim while the player is south of this
inline constexpr float seaBegins = -200;   ///< one gets wet feet
inline constexpr float pathsEnd = -203;    ///< people wade in no farther by themselves
inline constexpr float deepSea = -210;     ///< a boat floats, and whoever is dragged drowns
inline constexpr float openSea = -212;     ///< one swims
