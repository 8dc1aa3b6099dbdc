#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "world/games/cards.h"

namespace {
/// The left one, which the umbrella is for.
bool isHandFull(const Character& who) {
    const ObjectRef hand = who.anim ? who.anim->bone(Bone::leftHand) : nullptr;
    auto isThere = [&](const ObjectRef& thing) { return thing && thing->parent() == hand; };
    return isThere(who.holdItem) || isThere(who.holdItem2) || isCalled(who.holdItem, {"Barricade", "tray", "tray2"});
}

bool mayHoldUmbrella(const Character& who) {
    if (isOneOf(who.state, {st::toTennisClub, st::toSwimmingClub, st::toSoccerClub, st::toBaseBallClub})) return false;
    if (who.object().parent() || who.isDakkoed >= 0) return false;  // aboard, or in somebody's arms
    const bool playsCards = who.main->trumpGame && who.main->trumpGame->has(who.no);
    if (hasBurden(who) || isBulky(who.holdItem) || playsCards || isHandFull(who)) return false;
    if (isAsleep(who) || !who.isNoRagDoll || (who.freeze && !who.kasa)) return false;
    if (!isHuman(who) || who.type == sakura) return false;
    if (who.isMobile || who.isSki || who.sitType > 0 || who.isCrouch || who.isSitdown || who.inPool) return false;
    const bool swims = who.waterDepth() > 0.9f * who.titan;
    if (swims || bearsPlayer(who)) return false;
    return !who.isAimWeapon() && !who.isSwingWeapon() && !isSwimwear(who);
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
        // Before the left shoulder; the hand reaches for the grip.
        kasa->setLocalPose({-0.15f, 0.14f, 0.2f}, euler(-8, 0, -6));
    }
}
