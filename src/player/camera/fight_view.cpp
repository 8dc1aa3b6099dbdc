#include "player/camera/fight_view.h"

#include <array>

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
constexpr float farthestLook = 22;  ///< degrees that the view turns after an opponent
constexpr float gone = 5;           ///< metres from the player: opponents farther away aren't watched
constexpr double lasts = 1.5;       ///< seconds that a fight counts after the last blow

bool isSeen(const Ref<Picture>& crosshair) { return crosshair && crosshair->enabled(); }

/// Where a person stands, or where their body lies after a throw.
vec3 bodyOf(const Character& who) {
    return !who.isNoRagDoll && who.playerHipmaster ? who.playerHipmaster->position() : who.object().position();
}

/// The nearest person ahead, who would be hit. Before the first blow only hunters of the player count.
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
    constexpr double flight = 1.2;  // seconds that a knife or an arrow flies; a star is watched until it strikes
    const Ref<Projectile> star = !aims && sent_ ? sent_->get<Projectile>() : nullptr;
    const bool flies = star ? star->kind && !star->isStuck : !player.holdItem && timeNow() < sentAt_ + flight;
    if (!aims && !flies) sent_ = nullptr;
    takesAim_ = aims || flies;
    constexpr double ballsFlight = 3;  // seconds to the basket and down again
    const bool hasCrosshair = isSeen(player.crosshair) || isSeen(player.crosshair2);
    if (hasCrosshair) playedAt_ = timeNow();
    const bool seesBall = !player.holdItem && timeNow() < playedAt_ + ballsFlight && !pushesStick(player);
    looksPast_ = !takesAim_ && (hasCrosshair || seesBall);
    // A running player sees the way ahead, not an opponent.
    const bool strikes = player.main->inAttack, begins = strikes && !strikes_;
    strikes_ = strikes;
    if (begins) isTurned_ = false;
    opponent_ = strikes || !pushesStick(player) ? opponentOf(player) : nullptr;
    if (strikes) struckAt_ = timeNow();
    // A struck opponent may fly off, and stays in view until the next blow.
    if (begins || (opponent_ && (!met_ || timeNow() > struckAt_ + lasts))) met_ = opponent_;
    if (player.main->inAttack || opponent_ || takesAim_) foughtAt_ = timeNow();
}

float FightView::beside(const Character& player, vec3 right, float size, float back) const {
    constexpr float usual = 0.5f, most = 0.85f, shoulder = 0.3f, nearest = 0.3f;  // metres
    if (!player.gunTarget) return usual * size;
    const vec3 way = player.gunTarget->position() - player.object().position();
    const float far = glm::dot(way, glm::cross(right, vec3(0, 1, 0))), aside = glm::dot(way, right);
    if (far < nearest * size) return usual * size;
    return std::clamp(aside + (shoulder * size - aside) * (back * size + far) / far, usual * size, most * size);
}

/// How bad a picture is, as the degrees that a better one is worth. Bad is one fighter before the other, outside the
/// picture, right before the camera, or behind somebody else.
float FightView::badness(const Character& player, vec3 there, float heading, float back, const Room& room) const {
    constexpr float shoulder = 0.26f, nearest = 1.8f, lying = 2.8f;  // metres: nearer ones are below the picture
    constexpr float overlaps = 8, leaves = 3, fills = 30, narrow = 20,
                    covered = 25;  // degrees for each degree, metre or person
    const float size = std::max(player.titan, met_->titan), near = met_->isNoRagDoll ? nearest : lying;
    const vec3 body = player.object().position(), eye = body - yaw(heading) * vec3(0, 0, back);
    const float far = flatDistance(there, eye), aside = std::abs(angleBetween(heading, yawOf(there - eye)));
    auto breadth = [&](float away) { return glm::degrees(std::atan(shoulder * size / std::max(away, 0.1f))); };
    float all = overlaps * std::max(0.f, breadth(far) + breadth(back) - aside) +
                leaves * std::max(0.f, aside + breadth(far) - room.halfWidth - farthestLook) +
                fills * std::max(0.f, near - far / size) + narrow * std::max(0.f, room.usual - back) / size;
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->no == player.no || who == met_ || who->isExit || who->isDead) continue;
        const vec3 other = who->object().position();
        if (flatDistance(other, body) > room.usual + 1 || std::abs(other.y - body.y) > size) continue;
        for (const vec3& one : {body, there}) {
            const vec3 way(one.x - eye.x, 0, one.z - eye.z);
            const float share = glm::dot(other - eye, way) / std::max(glm::dot(way, way), 0.01f);
            if (share > 0 && share < 0.9f && flatDistance(eye + way * share, other) < shoulder) all += covered;
        }
    }
    return all;
}

/// How far round the player both are seen best, in degrees; a shorter way counts as better.
float FightView::bestSide(const Character& player, float heading, const Room& room) const {
    constexpr float step = 10, price = 0.2f, change = 0.3f, worth = 4;  // degrees; two are for each degree
    constexpr int most = 9;                                             // steps to either side
    std::array<float, 2 * most + 3> free;
    for (int i = 0; i < int(free.size()); i++) free[size_t(i)] = room.back(heading + step * float(i - most - 1));
    // A struck opponent is thrown back or runs.
    constexpr float flies = 1.5f;
    const vec3 there = bodyOf(*met_), way = there - player.object().position();
    const vec3 soon = strikes_ ? there + flies * normalized({way.x, 0, way.z}) : there;
    auto cost = [&](int side) {
        const size_t i = size_t(side + most + 1);
        const float back = std::min({free[i - 1], free[i], free[i + 1]});
        const float turn = step * float(side);
        const float now = badness(player, there, heading + turn, back, room),
                    then = badness(player, soon, heading + turn, back, room);
        return (now + then) / 2 + price * std::abs(turn) + change * std::abs(turn - goal_);
    };
    const int now = std::clamp(int(std::lround(goal_ / step)), -most, most);
    float least = cost(now) - worth, best = goal_;
    for (int side = -most; side <= most; side++)
        if (const float found = cost(side); found < least) least = found, best = step * float(side);
    return best;
}

float FightView::stepAside(const Character& player, float heading, bool byHand, const Room& room) {
    constexpr float there = 8, back = 4, fastest = 130;               // a second
    constexpr long often = 5;                                         // frames
    if (std::exchange(stepped_, frameNumber()) + 1 != frameNumber())  // another view was on
        goal_ = aside_ = pace_ = looks_ = 0;
    if (byHand) {
        isTurned_ = true;
        goal_ = aside_, pace_ = 0;
        return aside_;
    }
    const bool fights = timeNow() < foughtAt_ + lasts && !takesAim_ && !looksPast_ && Main::vr == Main::usualView;
    if (!fights) goal_ = 0;
    if (fights && met_ && !isTurned_ && frameNumber() % often == 0 &&
        flatDistance(bodyOf(*met_), player.object().position()) < gone)
        goal_ = bestSide(player, heading, room);
    const float rate = fights ? there : back, left = aside_ - goal_;
    const float glide = (pace_ + rate * left) * frameTime, rest = std::exp(-rate * frameTime);
    pace_ = (pace_ - rate * glide) * rest;
    const float next = goal_ + (left + glide) * rest, most = fastest * frameTime;
    if (std::abs(next - aside_) > most) pace_ = std::copysign(fastest, next - aside_);
    return aside_ = moveTowards(aside_, next, most);
}

float FightView::lookAfter(vec3 eye, float heading, float halfWidth) {
    constexpr float shoulder = 0.4f, rate = 6, behind = 90;
    float goal = 0;
    if (met_ && isWith(*met_) && !takesAim_ && !looksPast_) {
        const vec3 there = bodyOf(*met_);
        const float far = flatDistance(there, eye), right = angleBetween(heading, yawOf(there - eye)),
                    whole = std::max(halfWidth - glm::degrees(std::atan2(shoulder * met_->titan, far)), 0.f);
        if (far < 2 * gone && std::abs(right) < behind)
            goal = std::clamp(right - std::clamp(right, -whole, whole), -farthestLook, farthestLook);
    }
    return looks_ = blend(looks_, goal, rate * frameTime);
}

bool FightView::isWith(const Character& who) const { return met_ == &who && timeNow() < foughtAt_ + lasts; }

float FightView::handOver() {
    constexpr float rate = 120;  // a second
    const float before = aside_;
    goal_ = aside_ = moveTowards(aside_, 0, rate * frameTime);
    return before - aside_;
}

float FightView::stay() {
    constexpr float far = 45;
    if (timeNow() < foughtAt_ + lasts || std::abs(aside_) < far) return 0;
    goal_ = pace_ = 0;
    return std::exchange(aside_, 0.f);
}
