/*
 * Turns the view without a hand, by adding to the look's horizontal angle a little in each frame.
 * The three methods handle a player who is led or carried, one who sits opposite somebody, and one
 * who is near an addressee. Each tries some headings, measures how far the camera could stand back
 * there, and weighs that room against the turn. Timers and flags kept between frames let a hand's
 * turn delay or stop them.
 */
#include "player/camera/auto_turn.h"

#include "character/bystanders.h"
#include "character/character.h"
#include "character/reaching.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "player/camera/view.h"
#include "player/steering.h"
#include "social/conversations.h"

void AutoTurn::findRoom(const Shot& now) {
    const Character& player = now.player;
    LookInput& look = now.look;
    if (now.last.keepsHeading) left_ = 0;
    if (now.last.keepsHeading || !(Main::Auto || player.isDakkoed >= 0)) return;
    watched_ = look.looksRound() ? 0 : watched_ + frameTime;
    constexpr float patience = 2, wide = 2.4f, farRound = 0.008f, calm = 20;
    const bool isCarried = player.isDakkoed >= 0;  // by somebody who runs, and cuts corners
    // Haste 1 means a search about every 0.3 s and 120 degrees a second; the cap of 3 means 0.1 s
    // and 360.
    const float haste = std::min(hasteOf(player), 3.f);
    const float again = isCarried ? 0.1f : 0.3f / haste, most = isCarried ? 240 : 120 * haste;
    if (watched_ == 0) left_ = 0;
    const vec3 point = now.target.point();
    const Character& leader = bearerOrSelf(player);
    const bool walks = isWalking(leader) && !leader.isBus;
    const float behind = walks ? leader.object().angles().y : look.horizontalAngle;
    const bool isAhead = walks && std::abs(angleBetween(look.horizontalAngle, behind)) > calm;
    if (watched_ > patience && (isAhead || now.last.closeness > 0.5f)) {
        // Goes back by `again` only, so that the next search needn't wait the full two seconds. At
        // 0, the turn just found would be dropped.
        watched_ = patience - again;
        float best = -1e6f;
        for (float turn : {0.f, 40.f, -40.f, 80.f, -80.f, 120.f, -120.f, 160.f, -160.f}) {
            const vec3 back = yaw(behind + turn) * vec3(0, 0, -wide);
            // 40 degrees aside cost 0.32 m, so a free way straight behind (2.4) beats a free one
            // aside (2.08).
            const float free = glm::distance(glideEye(point, back), point) - farRound * std::abs(turn);
            if (free <= best) continue;
            best = free;
            left_ = angleBetween(look.horizontalAngle, behind + turn);
        }
    }
    look.horizontalAngle += takeTurn(left_, most);
}

void AutoTurn::goBeside(const Shot& now) {
    const Character& player = now.player;
    LookInput& look = now.look;
    constexpr float table = 3, side = 65, rate = 90, straight = 0.8f, far = 3, tighter = 0.5f;
    const bool sits = player.isSitdown && !player.isMobile && !player.isBus;
    turnsSeated_ = sits && (turnsSeated_ || look.looksRound());
    if (!sits || turnsSeated_) return;
    const vec3 self = facePoint(player), ahead = player.object().forward();
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->no == player.no || !who->isSitdown) continue;
        const bool turnsHere = glm::dot(who->object().forward(), ahead) < -straight;
        if (!turnsHere || flatDistance(who->object().position(), self) > 2 * table)
            continue;  // placing somebody's face takes time
        const vec3 way = facePoint(*who) - self;
        if (glm::length(way) >= table || glm::dot(normalized(way), ahead) <= straight) continue;
        float line = yawOf(way);
        // The line has two ends, and the one nearer to the view counts: with the line at 0 and the
        // view at 170, it becomes 180 and `away` -10.
        if (std::abs(angleBetween(line, look.horizontalAngle)) > 90) line += 180;
        const float away = angleBetween(line, look.horizontalAngle);
        if (std::abs(away) >= side) return;
        const auto room = [&](float turn) {
            return glm::distance(glideEye(self, yaw(line + turn) * vec3(0, 0, -far)), self);
        };
        const float near = std::copysign(side, away);
        // Without this half metre, the camera could swing to and fro between sides with nearly
        // equal room.
        const float goal = room(near) + tighter < room(-near) ? -near : near;
        look.horizontalAngle += moveTowards(away, goal, rate * frameTime) - away;
        return;
    }
}

/// The new heading stays, as if by hand. A hand that has turned the view has the last word until the player walks on.
void AutoTurn::showAddressee(const Shot& now) {
    const Character& player = now.player;
    LookInput& look = now.look;
    constexpr float patience = 0.3f, rate = 80, never = -1e6f;  // seconds; degrees a second; seconds
    constexpr float apart = 0.5f, most = 60, enough = 0.8f;
    const Ref<Character> other = person(player.addressee);
    const bool isMeant = other && isAddressed(*other) && !isWalking(*other) && !player.isMobile && !player.isBus &&
                         !now.fight.takesAim();
    // From `never` the count can't climb back in any real time, and `std::min` keeps it negative
    // while nobody is meant. Only a push of the stick sets it to 0 again.
    if (look.looksRound() && !pushesStick(player))
        addressed_ = never;
    else
        addressed_ = pushesStick(player) ? 0 : isMeant ? addressed_ + frameTime : std::min(addressed_, 0.f);
    if (addressed_ < patience) return;
    const vec3 way = other->object().position() - player.object().position();
    const float size = std::max(player.titan, other->titan), far = std::max(flatDistance(way, vec3(0)), 0.1f);
    // For people of size 1 this gives 30 degrees at 1 m and about 14 at 2 m; very close together,
    // the cap of 60 holds.
    const float wanted = std::min(glm::degrees(std::asin(std::min(apart * size / far, 1.f))), most);
    const float line = angleBetween(look.horizontalAngle, yawOf(-way));  // where one would hide the other
    if (std::abs(line) >= wanted) return;
    auto room = [&](float turn) {
        return roomBehind(now.target.point(), look.verticalAngle, look.horizontalAngle + turn, now.target.distance);
    };
    const float side = line < 0 ? wanted : -wanted, here = enough * room(0);
    // With `line` at -10 and 30 wanted, the short way is 20 and the way across the line -40. If
    // neither keeps 80% of the present room, the view stays.
    const float turn = room(line + side) >= here ? line + side : room(line - side) >= here ? line - side : 0;
    look.horizontalAngle += moveTowards(0, turn, rate * frameTime);
}
