// Light, weather and air. The game sets the hour and the weather; everything else follows softly.
#pragma once
#include "engine/base/maths.h"

namespace sky {
struct State {
    float hour = 8;       ///< 0..24
    float rain = 0;       ///< 0..1
    float shower = 0;     ///< 0..1: drops that fall from a clear sky
    float snowfall = 0;   ///< 0..1
    float snowCover = 0;  ///< on what takes snow, 0..1
    float fog = 1;        ///< 1: as usual at this hour; smaller: thicker fog
    float sight = 0;      ///< metres after which everything has faded; 0: the hour's own
    float turn = 0;       ///< degrees the sky has turned
    float lamps = -1;     ///< 0..1; -1 follows the hour
    vec3 tint{1};
};
State& now();
vec3 sunDirection();
}  // namespace sky

/// Lamps light places at night. The light of all of them is baked into one map, so another lamp costs nothing. A lamp
/// below a roof lights the room. `open` means that the roof has no walls, so the light goes on round it. In asset
/// files: "Lamp": {"reach": 9, "colour": "lampWarm", "strength": 1.3, "open": true}; it shines from where its object
/// is.
namespace lamps {
int add(vec3 at, float reach, vec3 colour, bool open = false);
void remove(int lamp);
}  // namespace lamps
