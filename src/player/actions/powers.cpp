// The spray can and the wand, used with (X).
#include "combat/bodies.h"
#include "combat/fire.h"
#include "combat/magic.h"
#include "engine/render/effects.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "social/conversations.h"

namespace {
// Both actions need their item in the hand and canStrike before (X) does anything. The spray can
// lights a fire ahead of the player while fewer than fire::maxCount are counted; the wand casts
// the spell stored in its type, and (L) steps to the next one. Blades differ from the other
// spells: choosing them already starts a routine, and leaving them dismisses them.
void sprayFire(Moment& now) {
    Character& player = now.player;
    if (!now.held({"Spraycan"}) || now.main.FireCount >= fire::maxCount || !canStrike(now) ||
        !now.press(wording("(X)火炎放射", "(X)Fire")))
        return;
    player.playSound(Main::se33);
    lightFire(player.object().position() + player.object().forward() * 2.f);
}

void castSpell(Moment& now) {
    constexpr float pause = 1;
    Character& player = now.player;
    const ObjectRef thing = now.held({"Wand"});
    const Ref<magic> wand = thing ? thing->get<magic>() : nullptr;
    if (!wand) return;
    // (L) changes the spell, unless the player faces a person or drags one: then it opens the panel about them.
    // Passers-by don't count.
    const bool isAboutOther = hasBurden(player) || (now.other() && isAddressed(*now.other()));
    if (!isAboutOther && now.press(wording("(L)魔法を変える", "(L)Other spell"))) {
        player.playSound(Main::se22);
        // Has to run before the type moves on, since afterwards nothing here tells that blades
        // were the spell being left. The step wraps, so the last spell, magic::spells - 1, is
        // followed by 0.
        if (wand->type == magic::blades) dismissBlades(player);
        wand->type = (wand->type + 1) % magic::spells;
        player.showMessage(wand->name());
        if (wand->type == magic::blades) player.start(bladeWorks(player));
        return;
    }
    if (player.mp < spellCost || !canStrike(now)) return;
    static std::string text;
    text = "(X)" + wand->name();
    if (!now.press(text)) return;
    player.timer4 = pause;
    // Indexed by wand->type, so the names must keep the order of the spell numbers; type 2 gives
    // venom.
    constexpr const char* auras[magic::spells] = {"liftCast", "strikeCast", "venom", "bladeCast"};
    const ObjectRef aura = create("VenomSpell", player.object());
    if (Ref<Particles> sparks = aura->get<Particles>()) sparks->kind = auras[wand->type];
    aura->destroy(2);
    player.setNowSwing();
    player.start(wand->type == magic::blades ? bladeWorks2(player) : setMagic(wand->type, player));
}

constexpr Action all[] = {sprayFire, castSpell};
}  // namespace

const Actions actions::powers = all;
