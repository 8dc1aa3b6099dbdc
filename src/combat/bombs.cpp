/*
 * Runs three kinds of explosives. Time bombs and mines do nothing until their trigger is set, then
 * check themselves in each frame and end in goOff, which swaps the object for a blast. Dynamite
 * has no frame step: connect marks it, and detonate blows up what is marked. Each blast is passed
 * the player's slot.
 */
#include "combat/bombs.h"

#include "character/everybody.h"
#include "combat/blasts.h"
#include "engine/base/one_of.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"

namespace {
ComponentType<TimeBomb> bombType("TimeBomb");
ComponentType<Mime> mineType("Mine");
ComponentType<Dynamite> dynamiteType("Dynamite");

std::vector<Ref<Dynamite>> connected;  ///< connected to the detonator; some may no longer exist

void goOff(Object& thing, const BlastKind& small, const BlastKind& big) {
    const vec3 at = thing.position();
    const bool isBig = thing.name().text().starts_with("Big");
    thing.destroy();  // destroyed first, so that its own explosion can't set it off again
    explode(isBig ? big : small, at, Character::playerNo);
}
}  // namespace

void TimeBomb::onFrame() {
    if (!trigger) return;
    if (isPaused()) return;  // nobody dies while a menu is open
    // A tick falls where the count of whole beats changes: from 3.01 to 2.99 it drops from 3 to 2.
    // Below two seconds the beat is a quarter, so 1.76 to 1.74 ticks as well.
    const float before = timer;
    timer -= frameTime;
    if (timer <= 0) return Explore();
    // Ticks, and faster towards the end.
    const float beat = timer < 2 ? 0.25f : 1;
    if (int(before / beat) != int(timer / beat)) object().getOrAdd<SoundSource>()->playOnce("tick");
}

void TimeBomb::Explore() { goOff(object(), blast::timeBomb, blast::bigTimeBomb); }

void Mime::onFrame() {
    constexpr float size = 0.55f, high = 0.4f;  // includes the feet that push it away
    // The safety time is last in the condition, so it runs down only while the mine is armed and
    // the game isn't paused.
    if (!trigger || isPaused() || (safetyTimer -= frameTime) > 0) return;
    const vec3 here = object().position();
    for (Character& who : everybody()) {
        const vec3 feet = who.object().position();
        if (!isPlayer(who) && flatDistance(feet, here) < size && std::abs(feet.y - here.y) < high) return Explore();
    }
}

void Mime::Explore() {
    if (trigger) goOff(object(), blast::mine, blast::bigMine);
}

void arm(Object& thing) {
    if (Ref<TimeBomb> bomb = thing.get<TimeBomb>()) bomb->trigger = true;
    if (Ref<Mime> mine = thing.get<Mime>()) mine->trigger = true;
}

bool setOff(Object& thing) {
    const Ref<TimeBomb> bomb = thing.get<TimeBomb>();
    const Ref<Mime> mine = thing.get<Mime>();
    const bool explodes = bomb || mine;
    if (bomb) bomb->Explore();
    if (mine) mine->Explore();
    return explodes;
}

void connect(Main& main, Object& thing) {
    Ref<Dynamite> stick = thing.get<Dynamite>();
    if (!stick) return;
    // A stick that is already marked isn't listed twice, but the detonator is made ready again
    // below.
    if (!std::exchange(stick->trigger, true)) connected.push_back(stick);
    main.useDynamite = true;
}

bool isConnected(const Main& main) {
    std::erase_if(connected, [](const Ref<Dynamite>& stick) { return !stick; });
    return main.useDynamite && !connected.empty();
}

void detonate(Main& main) {
    main.useDynamite = false;
    // Goes by the trigger, not by the list. The null check matters because an earlier blast in
    // this loop may destroy a later stick.
    for (const Ref<Dynamite>& stick : everyOf<Dynamite>()) {
        if (!stick || !stick->trigger) continue;
        const vec3 at = stick->object().position();
        stick->object().destroy();
        explode(blast::dynamite, at, Character::playerNo);
    }
}
