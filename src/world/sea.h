// Positions of the sea. z is in metres to the north, and the sea is south of the town.
#pragma once

/// Height of the water in the sea and in all pools.
inline constexpr float waterSurface = -0.3f;

inline constexpr float seaInSight = -180;  ///< sea animals swim while the player is south of this line
inline constexpr float seaBegins = -200;   ///< the waterline
inline constexpr float pathsEnd = -203;    ///< people wade no farther by themselves
inline constexpr float deepSea = -210;     ///< deep enough for a boat; people who are dragged here drown
inline constexpr float openSea = -212;     ///< people swim from here on
