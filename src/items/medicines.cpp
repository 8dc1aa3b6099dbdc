/*
 * Gives each medicine its name, colour, delay and effect, and carries a dose from the bottle
 * through the syringe into a person. Syringe::fill copies the number and name from a bottle,
 * inject spends a dose and passes the number to takeMedicine, and that starts the routine work on
 * the person. work waits out the delay and only then applies the effect, if the medicine still
 * works on them. Everything specific to one medicine stands in the table `kinds`, whose index is
 * the medicine's number. Bottle and syringe colour their liquid from the same table.
 */
#include "items/medicines.h"

#include <algorithm>
#include <optional>

#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/dying.h"
#include "combat/harm.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/files/data.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "social/courtesies.h"
#include "social/together.h"
#include "ui/texts.h"

namespace {
ComponentType<Medicine> medicine("Medicine");
ComponentType<Syringe> syringe("Syringe");

// --- the people each medicine works on
bool isAnybody(const Character&) { return true; }
// Those who were born zombies are left out, so the cure does nothing to them.
bool isInfected(const Character& who) { return isAlive(who) && who.zomFlag && !isBornZombie(who.type); }
bool canBePoisoned(const Character& who) { return isAlive(who) && who.main->caniOS(); }

// --- what each medicine does
Routine<> thank(Character& who, float after) {
    co_await seconds(double(after));
    who.start(ThankYou(&who));
}

// The cause of death is set before the harm is dealt, so it's already there if the 200 damage
// kills.
void poison(Character& who, int by) {
    who.timer3 = 0;
    who.diedOf = DeathBy::food;
    takeHarm(who, harm::blow, {.by = by, .at = chestOf(who), .damage = 200});
}
void revive(Character& who, int by) {
    who.Heal(who.no);
    if (by == Character::playerNo) befall(who, thank(who, 0.5f));
}
void sleep(Character& who, int) { fallAsleep(who); }
void infect(Character& who, int) {
    who.forgetDeed();
    who.makeZombie(who.no);
}
void fillBladder(Character& who, int) { who.urine = 100; }
// The giver may be gone when the delay is over. The patient then stands in as the one who calls
// RestoreZombie, still with the patient's own number.
void cure(Character& who, int by) {
    const Ref<Character> healer = person(by);
    (healer ? *healer : who).RestoreZombie(who.no);
    who.forgetDeed();
    if (by == Character::playerNo) befall(who, thank(who, 5));
}
void makeHungry(Character& who, int) { who.hungry = 100; }
void heal(Character& who, int) { who.hp = who.hpMax; }
void freeze(Character& who, int) { cover(who, Cover::ice); }
void petrify(Character& who, int) { cover(who, Cover::stone); }
// Height stays between 0.7 and 1.2: from 1.15 a step of 0.1 ends at 1.2, and from 0.75 a step of
// -0.1 ends at 0.7. setSincho is called even if the height didn't change.
void grow(Character& who, float by) {
    who.height = std::clamp(who.height + by, 0.7f, 1.2f);
    who.main->setSincho(who.no);
}
void shorten(Character& who, int) { grow(who, -0.1f); }
void lengthen(Character& who, int) { grow(who, 0.1f); }
void makeGiant(Character& who, int) { who.main->setTitan(who.no); }
void makeTiny(Character& who, int) { who.main->setTitan(who.no, 0.3f); }

// `effect` also tells medicines apart: isPoison and work compare it with poison, sleep and cure. A
// second row with the same effect would be treated alike there.
struct Kind {
    const char *japanese, *second;
    uint32_t rgb;
    float delay;  ///< seconds until it works
    bool cramps;  ///< does the person double up with cramps for 5 s more?
    bool (*worksOn)(const Character& who);
    void (*effect)(Character& who, int by);
};
// The array has a fixed size. With fewer rows than medicineKinds the last ones would have null
// functions, which work would call.
constexpr Kind kinds[medicineKinds] = {{"毒薬", "Poison", 0x8E44C8, 5, true, canBePoisoned, poison},
                                       {"蘇生薬", "Survive liquid", 0xF5C542, 4, false, canComeBack, revive},
                                       {"眠り薬", "Sleeping liquid", 0x3F5FC4, 5, false, isAlive, sleep},
                                       {"ゾンビ薬", "Zombie liquid", 0x7FA63C, 5, true, isHuman, infect},
                                       {"レモネード", "Lemonade", 0xF2E85C, 5, false, isHuman, fillBladder},
                                       {"抗ゾンビ薬", "AntiZombie liquid", 0xF08FB4, 5, false, isInfected, cure},
                                       {"空腹薬", "Hungry", 0xC77A35, 5, false, isAlive, makeHungry},
                                       {"HP回復薬", "HP Recovery", 0xE23D3D, 0, false, isAlive, heal},
                                       {"冷凍薬", "Frozen", 0x8FD8F0, 0, false, isAnybody, freeze},
                                       {"石化薬", "Petrified", 0x8C8980, 0, false, isAnybody, petrify},
                                       {"身長減薬", "Small liquid", 0x49B8A8, 0, false, isAnybody, shorten},
                                       {"身長増薬", "Big liquid", 0x2E8F5B, 0, false, isAnybody, lengthen},
                                       {"巨人薬", "Giant liquid", 0xB0302E, 0, false, isAnybody, makeGiant},
                                       {"小人薬", "Microman liquid", 0xFF9ED8, 0, false, isAnybody, makeTiny}};

const Kind* kindOf(int no) { return no >= 0 && no < medicineKinds ? &kinds[no] : nullptr; }

// Runs in up to three stages: the delay, the cramps, the effect. Poison takes 5 s and 5 s of
// cramps, so it strikes after 10 s. worksOn is asked anew at each stage, because the person may
// change during the waits.
Routine<> work(Character& who, const Kind& kind, int by) {
    // For a person who is already asleep the delay is skipped, and the sleep is renewed at once.
    const bool sleepsOn = kind.effect == sleep && who.sleep;
    // With a delay of 5 s the timer is raised to at least 6. A higher value is kept.
    if (kind.effect == sleep) who.sleepTimer = std::max(who.sleepTimer, kind.delay + 1);  // is drowsy at once
    {
        // The hold ends with this block, so the person is released before the cure itself is
        // applied.
        std::optional<Holding> still;  // a zombie has to stand still, or it would bite the person who cures it
        if (kind.effect == cure && kind.worksOn(who)) still.emplace(who, &Character::freeze);
        if (kind.delay > 0 && !sleepsOn) co_await seconds(double(kind.delay));
    }
    // A petrified person is spared the cramps, but the effect below is still tried.
    if (kind.cramps && kind.worksOn(who) && !isPetrified(who)) {
        const Holding still(who, &Character::freeze);
        who.pose("APPREHENDED", true);
        co_await seconds(5);
        who.pose("APPREHENDED", false);
    }
    // The last check after all waiting: somebody who died or left meanwhile gets no effect that
    // needs them alive or present.
    if (!who.isExit && kind.worksOn(who)) kind.effect(who, by);
}

/// Gives the liquid the colour of the medicine. It's the part called "teal" in the models of the bottle and the
/// syringe.
void colourLiquid(const Object& thing, uint32_t rgb) {
    // A colour's place among the mesh's names is also its place in the palette. The loop stops at
    // Material::colours, so a longer list of names can't write past the palette.
    const Ref<Renderer> seen = thing.get<Renderer>();
    if (!seen || !seen->mesh()) return;
    const std::vector<std::string>& names = seen->mesh()->colours;
    for (size_t i = 0; i < names.size() && i < Material::colours; i++)
        if (names[i] == "teal") seen->own().palette[i] = rgb;
}
}  // namespace

std::string medicineName(int no) {
    const Kind* kind = kindOf(no);
    return kind ? words(kind->japanese, kind->second) : words("不明の薬", "Unknown liquid");
}

bool isPoison(int no) {
    const Kind* kind = kindOf(no);
    return kind && kind->effect == poison;
}

std::string medicineHint() {
    return words("薬液は下に置けば注射器で吸える", "You can inject after you suck a medicine");
}

void takeMedicine(Character& who, int no, int by) {
    if (const Kind* kind = kindOf(no)) befall(who, work(who, *kind, by));
}

// Does nothing without a person, a syringe in the hand or a dose in it. The dose is spent before
// the 1.6 s of the injection, so it's lost if that is broken off.
Routine<> inject(Character& by, Ref<Character> who) {
    const Ref<Syringe> syringe = by.holdItem ? by.holdItem->get<Syringe>() : nullptr;
    if (!who || !syringe || syringe->zansu <= 0) co_return;
    // Number and name are copied before the wait, so what happens to the syringe meanwhile can't
    // change what is injected.
    const int no = syringe->no;
    const std::string name = syringe->mname;
    syringe->use();
    {
        // Both are let go at the end of this block, before the talk and the effect.
        const Together both(by, *who);
        co_await seconds(1.6);
    }
    if (!who || !by.holdItem) co_return;  // the syringe was knocked out of the hand
    by.showTalkText(filled(words("{medicine}注入", "I injected {medicine}"), {{"medicine", name}}));
    takeMedicine(*who, no, by.no);
}

void Medicine::updateName() {
    name = medicineName(no);
    if (const Kind* kind = kindOf(no)) colourLiquid(object(), kind->rgb);
}
void Medicine::onStart() { updateName(); }
void Medicine::read(const Data& data) { no = data.whole("no", no); }

// Replaces what was in the syringe. With 3 doses left it holds 5 afterwards, not 8, and all are of
// the new medicine.
void Syringe::fill(const Medicine& bottle) {
    constexpr int full = 5;
    mname = bottle.name;
    no = bottle.no;
    zansu = full;
    showLiquid();
}
// Doesn't check for an empty syringe. The caller has to do so first, as inject does.
void Syringe::use() {
    zansu--;
    showLiquid();
}
void Syringe::onStart() { showLiquid(); }
// Has to follow each change of `zansu` or `no`. When the last dose goes, the liquid takes the
// colour of glass, as it does for an unknown number.
void Syringe::showLiquid() {
    constexpr uint32_t glass = 0xDDE8EC;
    colourLiquid(object(), zansu > 0 && kindOf(no) ? kindOf(no)->rgb : glass);
}
