/*
 * Looks up the row for a held thing by its name, and picks the player's next movement from it. The
 * count of quick blows lives in the player. For rows with three movements, asking for the next
 * swing already counts as a blow, so ask once for each swing.
 */
#include "combat/blades.h"

#include "character/character.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"

namespace {
constexpr Blade blades[] = {
    {"katana", {"Swing2"}},
    {"kodachi", {"Swing2"}},
    {"Sword", {"Swing2"}},
    {"Claymore", {"Swing3", "Swing"}, Blade::anyOrder},
    {"Halberd", {"Swing", "Swing3", "kama"}},
    {"Claw", {"Claw", "Claw", "kama"}},
    {"Axe", {"Swing"}},
    {"Flail", {"Swing3"}, Blade::bothHands},
    {"Knife", {"Swing"}, Blade::stabs},
    {"tacticKnife", {"Swing"}, Blade::stabs},
    {"Bat", {"HitterHitting"}, Blade::blunt},
    {"Bat2", {"HitterHitting"}, Blade::blunt},
    {"Shovel", {"Swing"}, Blade::blunt},
    {"notepc", {"Swing"}, Blade::blunt},
    {"chair", {"Swing3"}, Blade::blunt | Blade::bothHands},
    {"trashcan", {"Swing3"}, Blade::blunt | Blade::bothHands},
    {"TeddyBear", {"Swing3"}, Blade::blunt | Blade::bothHands | Blade::toy},
};
}  // namespace

const Blade* bladeNamed(const ObjectRef& thing) {
    if (thing)
        for (const Blade& blade : blades)
            if (thing->name() == blade.name) return &blade;
    return nullptr;
}

// Each call moves the deadline on by three seconds: blows at 0, 2.5 and 5 seconds still make a
// row.
bool isThirdInRow(Character& player) {
    constexpr double pause = 3;
    if (timeNow() > player.comboEnds) player.kickCombo = 0;
    player.comboEnds = timeNow() + pause;
    if (++player.kickCombo < 3) return false;
    player.kickCombo = 0;
    return true;
}

const char* nextSwing(Character& player, const Blade& blade) {
    const auto [first, second, third] = blade.swings;
    if (!blade.is(Blade::bothHands) && isCalled(player.holdItem2, {"kodachi"})) return "DoubleSword";
    if (blade.is(Blade::anyOrder)) return chance(0.5f) ? first : second;
    if (!third) return first;
    // The condition runs first and raises the count, so 1 gives the first movement and 2 the
    // second. The third call sets it back to 0.
    return isThirdInRow(player) ? third : player.kickCombo == 1 ? first : second;
}
