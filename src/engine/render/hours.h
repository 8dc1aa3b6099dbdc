// Light and sky for each time of day, dry and in rain. They are defined here, and nowhere else.
#pragma once
#include <array>

#include "engine/render/colours.h"

struct Light {
    vec3 sun, sky, bounce;       ///< direct light, light from above, light from below
    vec3 zenith, horizon, glow;  ///< the sky; `glow` surrounds the sun and warms the fog towards it
    float fog;                   ///< metres at which two thirds have faded
    float clouds, lamps;         ///< 0..1
};

namespace hours {
// clang-format off
inline const Light night{
    .sun = linear(0x7C98E0, .24f), .sky = linear(0x4A5CA8, .36f), .bounce = linear(0x40406C, .14f),
    .zenith = linear(0x0C1638), .horizon = linear(0x2C3B6E), .glow = linear(0x4A5A90),
    .fog = 300, .clouds = .35f, .lamps = 1};
inline const Light dawn{
    .sun = linear(0xFFB78A, .9f), .sky = linear(0x8FA0DC, .50f), .bounce = linear(0xB08C94, .24f),
    .zenith = linear(0x34559E), .horizon = linear(0xF4BFA4), .glow = linear(0xFFC79A, 1.1f),
    .fog = 330, .clouds = .5f, .lamps = .35f};
inline const Light morning{
    .sun = linear(0xFFDFB0, 1.75f), .sky = linear(0xAFC4F4, .72f), .bounce = linear(0xE6CBA8, .34f),
    .zenith = linear(0x3F8FE0), .horizon = linear(0xBFE4F8), .glow = linear(0xFFEFC8),
    .fog = 480, .clouds = .62f, .lamps = 0};
inline const Light noon{
    .sun = linear(0xFFF1D4, 1.42f), .sky = linear(0xA4C0FA, .68f), .bounce = linear(0xE8D4AC, .36f),
    .zenith = linear(0x1F78D6), .horizon = linear(0xA9DBF6), .glow = linear(0xF4F6EC),
    .fog = 1100, .clouds = .85f, .lamps = 0};
inline const Light afternoon{
    .sun = linear(0xFFE0A6, 1.8f), .sky = linear(0xA9BEF2, .70f), .bounce = linear(0xE8CDA0, .36f),
    .zenith = linear(0x3B86DC), .horizon = linear(0xCBE2EE), .glow = linear(0xFFE7B4, 1.1f),
    .fog = 620, .clouds = .75f, .lamps = 0};
inline const Light evening{
    .sun = linear(0xFFA458, 2.0f), .sky = linear(0xB09CD2, .52f), .bounce = linear(0xD89478, .34f),
    .zenith = linear(0x4560B8), .horizon = linear(0xFFB07C), .glow = linear(0xFFCF80, 1.4f),
    .fog = 420, .clouds = .7f, .lamps = .5f};
inline const Light sunsetGlow{
    .sun = linear(0xFF8A44, 1.25f), .sky = linear(0x9C88CC, .52f), .bounce = linear(0xC8846E, .30f),
    .zenith = linear(0x3A4CA4), .horizon = linear(0xFF9E72), .glow = linear(0xFFB070, 1.3f),
    .fog = 400, .clouds = .65f, .lamps = .8f};
inline const Light dusk{  // the sun is gone; the west still glows
    .sun = linear(0xFF8A5A, .0f), .sky = linear(0x6C6CB8, .46f), .bounce = linear(0x8A6080, .20f),
    .zenith = linear(0x1C2A66), .horizon = linear(0xB0708C), .glow = linear(0xF08A5C, .5f),
    .fog = 340, .clouds = .5f, .lamps = 1};
inline const Light rain{
    .sun = linear(0xD8E0EC, .22f), .sky = linear(0xA9B6CC, .80f), .bounce = linear(0xA8A498, .30f),
    .zenith = linear(0x7E90A8), .horizon = linear(0xB4C0CC), .glow = linear(0xC8D0D8),
    .fog = 200, .clouds = .95f, .lamps = .55f};
inline const Light nightRain{
    .sun = linear(0x7C98E0, .04f), .sky = linear(0x5468B0, .27f), .bounce = linear(0x40406C, .12f),
    .zenith = linear(0x121A3A), .horizon = linear(0x33416E), .glow = linear(0x3C4874),
    .fog = 130, .clouds = .9f, .lamps = 1};
// clang-format on

struct Moment {
    float hour;
    const Light* dry;
    const Light* wet;
    float height;  ///< of sun or moon above the horizon, degrees
};
/// The sun rises in the east (+x), stands in the south (-z) at noon and sets in the west. Between `sunset` and
/// `sunrise` the moon shines. At both times the light is too weak for anybody to see the shadows jump.
inline constexpr float sunrise = 5.2f, sunset = 18.8f;
inline const std::array moments{
    Moment{0, &night, &nightRain, 50},     Moment{4.6f, &night, &nightRain, 50}, Moment{5.2f, &dusk, &nightRain, 9},
    Moment{5.9f, &dawn, &rain, 11},        Moment{7, &morning, &rain, 27},       Moment{9, &morning, &rain, 38},
    Moment{11.5f, &noon, &rain, 56},       Moment{14.5f, &noon, &rain, 48},      Moment{16, &afternoon, &rain, 28},
    Moment{17.2f, &evening, &rain, 13},    Moment{18, &sunsetGlow, &rain, 9},    Moment{18.8f, &dusk, &nightRain, 8.5f},
    Moment{19.8f, &night, &nightRain, 50}, Moment{24, &night, &nightRain, 50},
};
}  // namespace hours
