/*
 * Plays advertising videos through the platform and hands out what the player gets for watching
 * one. The game is paused while a video runs, and the result comes back later through a callback,
 * which ends the pause. For a rewarded video, RewardMode carries the choice from the request to
 * the callback, which revives the player, refills the boost or unlocks a piece of clothing. Boost
 * and clothing are saved at once through envSave.
 */
#include "services/videos.h"

#include "character/claims.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/dying.h"
#include "combat/police.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/requests.h"
#include "player/stance.h"
#include "ui/looks_buttons.h"
#include "ui/texts.h"

static ComponentType<AdsScript> type("AdsScript");

namespace {
void report(Platform::Video result) {
    switch (result) {
        case Platform::Video::failed:
            logFault("The ad failed to be shown.");
            break;
        case Platform::Video::skipped:
            logNote("The ad was skipped before reaching the end.");
            break;
        case Platform::Video::finished:
            logNote("The ad was successfully shown.");
            break;
    }
}
}  // namespace

void AdsScript::onCreate() { main = gameManager(); }

bool AdsScript::ready(const std::string& placement) { return Platform::here().videoReady(placement); }

void AdsScript::ShowAd() {
    if (!main) return;
    // Also ends a pause that was set before, when no video is ready.
    main->pause = ready("video");
    if (!main->pause) return logNote("video isn't ready");
    // The component may be gone by the time the video ends, so the callback tests its reference
    // first.
    Platform::here().showVideo("video", [self = Ref<AdsScript>(this)](Platform::Video result) {
        if (self) self->HandleShowResult(result);
    });
}

// Ends the pause whatever the result, or the game would stand still after a failed video.
void AdsScript::HandleShowResult(Platform::Video result) {
    report(result);
    if (main) main->pause = false;
}

void AdsScript::ShowRewardedAd(int mode) {
    if (!main) return;
    bool reachable = Platform::here().reachable();
    if (reachable && ready("rewardedVideo")) {
        main->pause = true;
        // Has to be set before the video starts, as the callback gets only the result.
        RewardMode = mode;
        logNote("rewardedVideo is ready");
        return Platform::here().showVideo("rewardedVideo", [self = Ref<AdsScript>(this)](Platform::Video result) {
            if (self) self->HandleShowResultReward(result);
        });
    }
    // No video can be shown now. Clothes are given anyway, but no new life and no boost.
    if (reachable && !Main::iOS && unlock(mode)) {
        RewardMode = mode;
        putOn(*main, mode);
        main->envSave();
    }
    // Reached only when no video was started; the branch above returns with the game still paused.
    main->pause = false;
}

void AdsScript::HandleShowResultReward(Platform::Video result) {
    report(result);
    if (!main) return;
    // A skipped or failed video gives nothing, but still gets to the end of the pause below.
    if (result == Platform::Video::finished) {
        if (RewardMode == revive) {
            revivePlayer();
        } else if (RewardMode == boost) {
            // Sets the time instead of adding to it: with 600 seconds left it becomes 1800, not
            // 2400. That is also the most that `fit` lets through on loading.
            main->env1.greenTimer = 1800;
            main->envSave();
        } else if (unlock(RewardMode)) {
            putOn(*main, RewardMode);
            main->envSave();
        }
    }
    main->pause = false;
}

// Items count from 2, so item 2 is element 0 and item 201 is element 199. Returns false and
// changes nothing when the number has no place in both lists. A missing picture doesn't matter,
// the item is unlocked all the same.
bool AdsScript::unlock(int item) {
    size_t at = size_t(item - 2);
    if (item < 2 || at >= main->env1.lockItem.size() || at >= main->LockItems.size()) return false;
    main->env1.lockItem[at] = 1;
    if (Ref<Picture> picture = main->LockItems[at]) picture->icon = main->UnLockSprite;
    return true;
}

void AdsScript::revivePlayer() {
    Ref<Character> player = person(main->playerNo);
    if (!player) return;
    // Read before bringToLife, because the player no longer counts as dead after it.
    const bool isShotBySoldier = player->isDead && player->diedOf == DeathBy::soldier;
    bringToLife(*player);
    // Otherwise the soldier would shoot the player again.
    if (isShotBySoldier) main->warp(&*player, awayFromSoldier(*player));
    constexpr float headStart = 5;  // seconds; the killer may still stand there
    player->timer3 = headStart;
    getUp(*player);
    // Keeps only the direction the player faces and drops any tilt, so that the body stands
    // upright.
    player->object().setRotation(yaw(player->object().angles().y));
    // For the autopilot, which goes on.
    send(*player, st::freetime);

    for (Ref<Character> c : Main::chcc) {
        if (!c || c == player || !isHuman(*c)) continue;
        // Only teachers, rowdy characters and those whose club keeps order let the player go; the
        // others keep their murderNo.
        if (!Character::isTeacher(c->type) && !isRowdy(c->type, c->sex) && !keepsOrder(c->clubNo)) continue;
        c->murderNo = -1;
        crouch(*c, false);
        c->exclaim(words("運がいいね！", "Lucky you!"));
    }
}
