#include "player/fight_view.h"

#include "character/character.h"
#include "character/everybody.h"
#include "character/reaching.h"
#include "combat/shots.h"
#include "combat/undead.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "player/steering.h"

namespace {
constexpr double lasts = 1.5;  ///< seconds for which the view stays what it is in a fight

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

/// Whom a blow would meet, or has met: the nearest one ahead. Before the first blow only somebody who hunts the player.
Ref<Character> opponentOf(const Character& player) {
    constexpr float reach = 2.2f, storey = 1.5f, ahead = 0.5f;
    Ref<Character> nearest;
    float least = reach * std::max(player.titan, 1.f);
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->no == player.no || who->isExit || !(player.main->inAttack || isPreyOf(player, *who))) continue;
        const vec3 way = who->object().position() - player.object().position();
        const float far = flatDistance(way, vec3(0));
        if (far > least || std::abs(way.y) > storey * player.titan ||
            glm::dot(way, player.object().forward()) < ahead * far || isWallBetween(player, *who))
            continue;
        least = far, nearest = who;
    }
    return nearest;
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
    constexpr double ballsFlight = 3;  // to the basket, and down again
    const bool hasCrosshair = isSeen(player.crosshair) || isSeen(player.crosshair2);
    if (hasCrosshair) playedAt_ = timeNow();
    const bool seesBall = !player.holdItem && timeNow() < playedAt_ + ballsFlight && !pushesStick(player);
    looksPast_ = !takesAim_ && (hasCrosshair || seesBall);
    // Who runs sees the way ahead.
    opponent_ = player.main->inAttack || !pushesStick(player) ? opponentOf(player) : nullptr;
    if (player.main->inAttack) struckAt_ = timeNow();
    if (opponent_) met_ = opponent_;
    if (takesAim_ || opponent_ || player.main->inAttack) mayMeetAnybody_ = takesAim_;
    if (player.main->inAttack || opponent_ || takesAim_) foughtAt_ = timeNow();
}

float FightView::stepAside(const Character& player, float heading, bool byHand,
                           const std::function<bool(float)>& hasRoom) {
    constexpr float apart = 0.55f, enough = 0.4f;          // metres between the two across the picture
    constexpr float least = 12, most = 40, farthest = 60;  // degrees
    constexpr float there = 8, back = 4;                   // how fast, a second
    if (std::exchange(stepped_, frameNumber()) + 1 != frameNumber()) goal_ = aside_ = pace_ = 0;  // another view was on
    if (byHand) {
        goal_ = aside_, pace_ = 0;
        return aside_;
    }
    const bool fights = timeNow() < foughtAt_ + lasts && !takesAim_ && !looksPast_ && Main::vr == Main::usualView;
    if (!fights) goal_ = 0;
    if (fights && opponent_) {
        const vec3 way = opponent_->object().position() - player.object().position();
        const float size = std::max(player.titan, opponent_->titan), far = std::max(flatDistance(way, vec3(0)), 0.1f);
        const float line = angleBetween(heading, yawOf(way));
        if (far * std::abs(std::sin(glm::radians(goal_ - line))) < enough * size) {
            const float turn = std::clamp(glm::degrees(std::asin(std::min(apart * size / far, 1.f))), least, most);
            const float side = goal_ < line ? -turn : turn;
            auto suits = [&](float goal) { return std::abs(goal) < farthest && hasRoom(goal); };
            goal_ = suits(line + side) ? line + side : suits(line - side) ? line - side : 0;
        }
    }
    const float rate = fights ? there : back, left = aside_ - goal_;
    const float glide = (pace_ + rate * left) * frameTime, rest = std::exp(-rate * frameTime);
    pace_ = (pace_ - rate * glide) * rest;
    return aside_ = goal_ + (left + glide) * rest;
}

float FightView::handOver() {
    constexpr float rate = 120;  // a second
    const float before = aside_;
    goal_ = aside_ = moveTowards(aside_, 0, rate * frameTime);
    return before - aside_;
}

float FightView::solid(const Character& player, vec3 eye) {
    constexpr float thin = 0.3f, rate = 4;
    constexpr double falls = 2;
    const bool seesFall = timeNow() < struckAt_ + falls;
    bool hides = false;
    if (timeNow() < foughtAt_ + lasts && goal_ == 0)
        for (const Ref<Character>& who : Main::chcc)
            hides = hides || (who && who->no != player.no && !who->isExit && (!who->isDead || seesFall) &&
                              (mayMeetAnybody_ || who == met_ || isPreyOf(player, *who)) &&
                              isHidden(*who, player, eye) && !isWallBetween(player, *who));
    return solid_ = moveTowards(solid_, hides ? thin : 1, rate * frameTime);
}
