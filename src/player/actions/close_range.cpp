// The syringe, the knife and the lighter. Both people hold still until it is done or interrupted.
#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/beside.h"
#include "combat/blades.h"
#include "combat/blood.h"
#include "combat/bodies.h"
#include "combat/harm.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "items/medicines.h"
#include "player/actions/actions.h"
#include "social/together.h"

namespace {
/// A person within this distance. Carried people don't count.
Ref<Character> within(Moment& now, float reach) {
    Ref<Character> who = now.nearest();
    return who && now.distance() < reach && !bearerOf(*who) && !now.player.isMobile ? who : nullptr;
}

// Places the player for the act and turns them to the other person. With isNoRagDoll unset,
// placeBeside chooses the spot, and the player stays put if it finds none. Otherwise the player
// turns first, because the spot is worked out from the player's own forward and right after the
// turn.
void stepUp(Character& player, const Character& who) {
    if (!who.isNoRagDoll) {
        player.object().setPosition(placeBeside(player, who).value_or(player.object().position()));
        return player.LookAtNow(who.no);
    }
    player.LookAtNow(who.no);
    Object& body = player.object();
    // With the player looking along +z at someone at z = 5, the spot has z = 4.4, and it lies 0.2
    // to the player's left.
    const vec3 place = who.object().position() - body.forward() * 0.6f - body.right() * 0.2f;
    body.setPosition(nav::walkStraight(body.position(), place));
}

/// Gives an injection. The dead can get one, too: one of the medicines revives them.
void injection(Moment& now) {
    Character& player = now.player;
    if (!now.held({"syringe"}) || !player.syr || player.syr->zansu <= 0 || !now.main.caniOS() ||
        player.isAnime("Punch") || player.freeze)
        return;
    Ref<Character> who = within(now, 2);
    // The dead can be reached from up to 2, the living only from less than 1: at 1.4 a body gets
    // the offer and a living person doesn't.
    if (!who || (!who->isDead && now.distance() >= 1) || !now.press(wording("(X)注入", "(X)Injection"))) return;
    player.playSound(Main::se22);
    // knife() and lighter() wait until timer4 has run down, so this holds them back for a while as
    // well.
    player.timer4 = 1.2f;
    stepUp(player, *who);
    player.start(inject(player, who));
    if (player.anim && !player.isCrouch) player.anim->trigger(who->isNoRagDoll ? "Punch" : "Pickup");
}

Routine<> stab(Character& player, Ref<Character> who) {
    {
        // The inner block limits the life of both: it is gone before the blow lands, and also when
        // the stab is broken off.
        const Together both(player, *who);
        player.anim->trigger("Stabbing");
        // The person can die or disappear between two frames, so who is tested again after each
        // wait, before it is used.
        for (float left = 3.2f; left > 0 && who && isAlive(*who); left -= frameTime) {
            player.LookAtNow(who->no);
            co_await nextFrame();
        }
    }
    // The loop ends by time or by losing the victim. Only the first may go on to the stain and the
    // harm.
    if (!who || !isAlive(*who)) co_return;
    stainPlayer();
    takeHarm(*who, harm::blow,
             {.by = player.no, .at = chestOf(*who), .along = player.object().forward(), .push = 10, .damage = 60});
}

void knife(Moment& now) {
    Character& player = now.player;
    const Blade* blade = bladeNamed(player.holdItem);
    Ref<Character> who = blade && blade->is(Blade::stabs) && player.timer4 <= 0 ? within(now, 1) : nullptr;
    if (!who || who->isDead || player.isAnime("Stabbing") || !now.press(wording("(X)攻撃", "(X)Attack"))) return;
    player.timer4 = 1.5f;
    player.setNowMurder();
    stepUp(player, *who);
    player.start(stab(player, who));
}

void lighter(Moment& now) {
    Character& player = now.player;
    Ref<Character> who = now.held({"Lighter"}) && player.timer4 <= 0 ? within(now, 1) : nullptr;
    if (!who || who->isDead || who->isMobile) return;
    // Asked before the fire touches the person, so the label and the pause (0.6 for thawing, 1 for
    // burning) describe the state that the player saw.
    const bool thaws = isPetrified(*who);
    if (!now.press(thaws ? wording("(X)溶かす", "(X)Thaw") : wording("(X)燃やす", "(X)Burn"))) return;
    player.playSound(Main::se33);
    player.timer4 = thaws ? 0.6f : 1;
    player.anim->trigger("Punch");
    touchWithFire(*who, player.no, player.object().forward());
}

constexpr Action all[] = {injection, knife, lighter};
}  // namespace

const Actions actions::closeRange = all;
