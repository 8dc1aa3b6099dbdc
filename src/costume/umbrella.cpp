#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "costume/size.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "social/conversations.h"
#include "world/games/cards.h"

namespace {
/// Is the left hand free for an umbrella? The right hand may hold a thing that needs only one hand.
bool hasHandFree(const Character& who) {
    const ObjectRef hand = who.anim ? who.anim->bone(Bone::leftHand) : nullptr;
    auto isThere = [&](const ObjectRef& thing) { return thing && thing->parent() == hand; };
    const bool playsCards = who.main->trumpGame && who.main->trumpGame->has(who.no);
    return !isThere(who.holdItem) && !isThere(who.holdItem2) && !takesBothHands(who.holdItem) && !playsCards &&
           !hasBurden(who) && !who.isAimWeapon() && !who.isSwingWeapon();
}

/// Does this person stand on their own feet? Nobody and nothing carries them, and they don't carry the player.
bool isUpright(const Character& who) {
    const bool isBorne = who.object().parent() || who.isDakkoed >= 0 || who.isMobile || who.isSki;
    const bool isLow = who.sitType > 0 || who.isCrouch || who.isSitdown || isAsleep(who) || !who.isNoRagDoll;
    return !isBorne && !isLow && !bearsPlayer(who);
}

/// Is this person in the water, in swimwear or on a sports field, where rain doesn't matter?
bool mindsNoRain(const Character& who) {
    return who.inPool || who.waterDepth() > 0.9f * sizeOf(who) || isSwimwear(who) ||
           isOneOf(activityOf(who), {st::toTennisClub, st::toSwimmingClub, st::toSoccerClub, st::toBaseBallClub});
}

bool mayHoldUmbrella(const Character& who) {
    const bool canOpenIt = who.kasa || !who.freeze;
    return isHuman(who) && who.type != sakura && canOpenIt && isUpright(who) && hasHandFree(who) && !mindsNoRain(who);
}
}  // namespace

void Character::updateKasa() {
    bool rains = main && main->whether == 1;
    if (!rains && !kasa) return;
    bool keeps = main && main->whether != 0 && mayHoldUmbrella(*this);
    if (keeps && rains) {
        Hit above = castRay(object().position(), {0, 1, 0}, 30);
        keeps = !above || above.object->name() == "Umbrella";
    }
    if (!keeps) {
        if (kasa) kasa->destroy();
        kasa = nullptr;
    } else if (rains && !kasa && playerTorso) {
        bool plain = sex || (type >= classTeacher && type <= principal);
        kasa = create(plain ? "Umbrella" : "Umbrella2", playerTorso);
        // It's in front of the left shoulder, and the hand reaches for its grip.
        kasa->setLocalPose({-0.15f, 0.14f, 0.2f}, euler(-8, 0, -6));
    }
}
