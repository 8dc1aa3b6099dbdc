#include "player/fight_view.h"

#include "character/character.h"
#include "character/everybody.h"
#include "character/reaching.h"
#include "combat/shots.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

namespace {
bool isSeen(const Ref<Picture>& crosshair) { return crosshair && crosshair->enabled(); }

/// Ahead of the player, near enough for a blow or soon to be, and for the most part behind the player's back as seen
/// from the eye: whoever looks out beside it is seen well enough.
bool isHidden(const Character& who, const Character& player, vec3 eye) {
    constexpr float reach = 4, storey = 2.5f, breadth = 0.2f;  // of the player, from the middle
    const vec3 body = player.object().position(), there = who.object().position(), way = there - body;
    if (flatDistance(way, vec3(0)) > reach * player.titan || std::abs(way.y) > storey * player.titan ||
        glm::dot(way, player.object().forward()) <= 0)
        return false;
    const vec3 sight = normalized({there.x - eye.x, 0, there.z - eye.z}), toPlayer = body - eye;
    const float along = glm::dot(toPlayer, sight), share = along / std::max(flatDistance(there, eye), 0.1f);
    return share > 0 && share < 1 && flatDistance(toPlayer, sight * along) < breadth * player.titan;
}
}  // namespace

void FightView::watch(const Character& player) {
    const bool aims = Main::isGunUse;
    if (aims) {
        sent_ = player.holdItem;
        sentAt_ = timeNow();
    }
    constexpr double flight = 1.2;  // of a knife or an arrow; a star is watched
    const Ref<Projectile> star = !aims && sent_ ? sent_->get<Projectile>() : nullptr;
    const bool flies = star ? star->kind && !star->isStuck : !player.holdItem && timeNow() < sentAt_ + flight;
    if (!aims && !flies) sent_ = nullptr;
    takesAim_ = aims || flies;
    looksPast_ = !takesAim_ && (isSeen(player.crosshair) || isSeen(player.crosshair2));
    if (player.main->inAttack) struckAt_ = timeNow();
    if (player.main->inAttack || takesAim_) foughtAt_ = timeNow();
}

float FightView::solid(const Character& player, vec3 eye) {
    constexpr float thin = 0.3f, rate = 4;
    constexpr double lasts = 1.5, falls = 2;
    const bool seesFall = timeNow() < struckAt_ + falls;
    bool hides = false;
    if (timeNow() < foughtAt_ + lasts)
        for (const Ref<Character>& who : Main::chcc)
            hides = hides || (who && who->no != player.no && !who->isExit && (!who->isDead || seesFall) &&
                              isHidden(*who, player, eye) && !isWallBetween(player, *who));
    return solid_ = moveTowards(solid_, hides ? thin : 1, rate * frameTime);
}
