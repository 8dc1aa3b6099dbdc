/*
 * Turns the wanted weather and hour into the light of a frame. The game writes its wishes into
 * `state` through `sky::now`; before a frame, `prepare` lets `seen` move towards them, looks up
 * the light for that hour and weather, and fills the shared frame. Sudden changes of weather thus
 * fade in, while the hour is taken over at once.
 */
#include "engine/render/sky.h"

#include "engine/render/hours.h"
#include "engine/render/painting.h"
#include "engine/scene/scene.h"

namespace {
sky::State state;
/// What is drawn: it follows `state` within a second or two, or at once if the clock jumps.
struct {
    bool begun = false;
    double at = 0;  ///< time of the last frame that was drawn
    sky::State state;
    float lamps = 0;
} seen;

// A new field of `Light` has to be added to this list too, or it is lost in mixing.
Light mix(const Light& a, const Light& b, float t) {
    return {.sun = blend(a.sun, b.sun, t),
            .sky = blend(a.sky, b.sky, t),
            .bounce = blend(a.bounce, b.bounce, t),
            .zenith = blend(a.zenith, b.zenith, t),
            .horizon = blend(a.horizon, b.horizon, t),
            .glow = blend(a.glow, b.glow, t),
            .fog = blend(a.fog, b.fog, t),
            .clouds = blend(a.clouds, b.clouds, t),
            .lamps = blend(a.lamps, b.lamps, t)};
}

Light lightAt(float hour, float rain, float* height = nullptr) {
    // Wraps into one day: 25 becomes 1, and -1 becomes 23.
    hour -= 24 * std::floor(hour / 24);
    // Finds the first later moment. This needs at least two moments, sorted by hour, with
    // different hours.
    size_t i = 1;
    while (i + 1 < hours::moments.size() && hours::moments[i].hour <= hour) i++;
    const auto &a = hours::moments[i - 1], &b = hours::moments[i];
    float t = (hour - a.hour) / (b.hour - a.hour);
    // Eases in and out, so that the light doesn't change pace abruptly at a moment: 0.75 becomes
    // 0.84.
    t = t * t * (3 - 2 * t);
    if (height) *height = blend(a.height, b.height, t);
    return mix(mix(*a.dry, *b.dry, t), mix(*a.wet, *b.wet, t), rain);
}

void follow() {
    const bool isAnotherGame = timeNow() < seen.at;
    // Must be compared before `seen` takes over the new hour below.
    bool leaps = !seen.begun || isAnotherGame || std::abs(state.hour - seen.state.hour) > 0.5f;
    // A huge step takes all the values to their goals at once.
    float step = leaps ? 1e6f : float(timeNow() - seen.at);
    seen.at = timeNow();
    sky::State& s = seen.state;
    s.hour = state.hour;
    s.turn = state.turn;
    s.rain = moveTowards(s.rain, state.rain, step * 0.4f);
    s.snowfall = moveTowards(s.snowfall, state.snowfall, step * 0.4f);
    s.snowCover = moveTowards(s.snowCover, state.snowCover, step * 0.1f);
    s.fog = moveTowards(s.fog, state.fog, step * 0.5f);
    s.tint = moveTowards(s.tint, state.tint, step * 0.7f);
    // A negative value leaves the lamps to the hour and the rain.
    float lamps = state.lamps >= 0 ? state.lamps : lightAt(s.hour, s.rain).lamps;
    seen.lamps = moveTowards(seen.lamps, lamps, step * 0.8f);
    seen.begun = true;
}

void prepare() {
    follow();
    const sky::State& s = seen.state;
    // Falling snow dims the light as rain does.
    const Light light = lightAt(s.hour, std::max(s.rain, s.snowfall));
    painting::Frame& f = painting::frame();
    f.sun = sky::sunDirection();
    f.sunLight = light.sun * s.tint;
    f.skyLight = light.sky * s.tint;
    f.bounce = light.bounce * s.tint;
    f.zenith = light.zenith * s.tint;
    f.horizon = light.horizon * s.tint;
    f.glowLight = light.glow * s.tint;
    f.fog = light.fog * std::max(s.fog, 0.02f);
    // At the limit of sight, `inAir` then gives 94% fog, which hides where the world ends.
    if (state.sight > 0) f.fog = std::min(f.fog, state.sight / 2);
    f.clouds = light.clouds;
    f.lampsOn = seen.lamps;
    f.wet = s.rain;
    f.snow = s.snowCover;
    f.snowfall = s.snowfall;
    f.drift = s.turn / 360;
}
const Painter light{{.name = "light", .order = -20, .prepare = prepare}};
}  // namespace

sky::State& sky::now() { return state; }

vec3 sky::sunDirection() {
    float height, hour = state.hour;
    lightAt(hour, 0, &height);
    bool moon = hour < hours::sunrise || hour > hours::sunset;
    // The sun moves 15 degrees an hour: 90 at six, 180 at noon. The moon stays at 150.
    float around = glm::radians(moon ? 150.f : 180 + (hour - 12) * 15), up = glm::radians(height);
    return {std::sin(around) * std::cos(up), std::sin(up), std::cos(around) * std::cos(up)};
}
