// Rain, thunder, snow, and the lamps.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/render/effects.h"
#include "engine/render/sky.h"
#include "engine/scene/scene.h"

namespace {
/// Bad weather follows the player.
ObjectRef over(const Ref<Character>& player, const char* effect) {
    // Without a player there is no effect, and play() accepts that, so the weather can change all
    // the same.
    return player ? create(effect, player->object()) : nullptr;
}
Ref<Particles> play(ObjectRef effect, std::string_view name) {
    ObjectRef part = effect ? effect->findNamed(name) : nullptr;
    Ref<Particles> particles = part ? part->get<Particles>() : nullptr;
    if (particles) particles->play();
    return particles;
}
}  // namespace

// The other kinds of weather begin with this, directly or through Rainny(), so effects never pile
// up. Snow on the ground stays.
void Main::Sunny() {
    whether = 0;
    settling.stop();
    sky::now().rain = sky::now().shower = sky::now().snowfall = 0;
    destroy(whether1);
    destroy(whether2);
}

void Main::Rainny() {
    Sunny();
    // Rain removes the snow cover at once, which Sunny() alone doesn't do.
    setSnow(0);
    whether = 1;
    sky::now().rain = 1;
    whether1 = over(person(playerNo), "Rain Storm Parent Mobile");
    RainInner = play(whether1, "RainInner");
    RainOuter = play(whether1, "RainOuter");
}

void Main::SunShower() {
    Rainny();
    // Must follow Rainny(), which sets both of these to 1.
    whether = 0;
    sky::now().rain = 0;  // the sky stays clear, and the streets dry
    sky::now().shower = 1;
}

void Main::Snowy() {
    Sunny();
    // Snow sets the same value as rain, so `whether` alone can't tell them apart.
    whether = 1;
    whether1 = over(person(playerNo), "Snow Blizzard Parent Mobile");
    RainInner = play(whether1, "SnowInner");
    RainOuter = play(whether1, "SnowOuter");
    settling.stop();
    // Kept in `settling` so that Sunny() can stop it. The routine itself switches the snowfall on.
    settling = start(makeSnow());
}

void Main::ThunderStorm() {
    Rainny();
    // Held apart from the rain, which goes on; Sunny() removes both.
    whether2 = over(person(playerNo), "Lightning Parent Mobile");
}

void Main::setSnow(float snow) { sky::now().snowCover = snow; }

Routine<> Main::makeSnow() {
    constexpr int steps = 50;
    sky::now().rain = 0;
    sky::now().snowfall = 1;
    for (int i = 1; i <= steps; i++) {
        co_await seconds(2);
        if (sky::now().snowfall == 0) co_return;  // it has cleared up
        // Grows evenly to 0.6 in 50 steps of 2 seconds: 0.3 after 50 seconds, 0.6 after 100. Older
        // snow never shrinks: a cover of 0.4 stays until step 34 gives 0.408.
        setSnow(std::max(sky::now().snowCover, 0.6f * float(i) / steps));
    }
}

void Main::LightOn() {
    constexpr float low = 0.12f;
    // While isStalked is set, the lamps only glow at 0.12.
    sky::now().lamps = isStalked ? low : 1;
}

void Main::LightOff() {
    sky::now().lamps = -1;  // dusk and rain still light some of them
}
