// What happens on entering a sports field: the player gets a racket on the tennis court, and somebody pitches when the
// player stands in the batter's box.
#include "character/everybody.h"
#include "combat/bodies.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/camera/turn_view.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/zones.h"

namespace {
/// Gives the player a racket as soon as both hands are free: after getting off a bicycle, or putting somebody down.
/// Waits while the autopilot walks, which only crosses the court or gets a racket from the lesson.
Routine<> giveRacket(Character& player) {
    while (player.inTennisCourt && (player.isMobile || hasBurden(player) || !isSteered(player))) co_await nextFrame();
    if (!player.inTennisCourt || player.holdItem) co_return;
    player.takeInHand(isCalled(player.holdItem2, {"Racket"}) ? player.holdItem2 : create("Racket"));
}
}  // namespace

void takeRacket(const Visit& here) {
    if (isPlayer(here.who) && !here.who.holdItem) here.sensor.start(giveRacket(here.who));
}

/// Brings back what the hand held before. Worn things stay on.
void putRacketAway(const Visit& here) {
    if (!isCalled(here.who.holdItem, {"Racket"})) return;
    here.who.itemDelete();
    here.who.ItemInventryToHand();
}

namespace {
Running batting;  ///< runs while the player stands in the box

void lookAtMound(Character& player) {
    const ObjectRef mound = landmark(player.main2, mark::pitchersMound);
    if (!mound) return;
    turnView(player, yawOf(mound->position() - player.object().position()));
    player.stickWaits = true;  // so that the stick, still pushed, doesn't lead straight out again
}

/// Asks somebody nearby to pitch, if the mound is empty.
void findPitcher(Character& player) {
    constexpr float near = 10;
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who == &player || !who->isNoRagDoll || who->type >= zombie ||
            !player.main->canChangeEventNPC(who->no) || apart(*who, player) >= near)
            continue;
        player.showTalkText(words("野球しよう", "Let's play"));
        who->showTalkText(words("いいよ", "Okay"));
        player.main->pitcherNo = who->no;
        who->state = st::toBaseBallClub;
        who->newGoal();
        return lookAtMound(player);  // the player may have looked around for somebody
    }
    player.showMessage(words("投手が必要です。友達を連れてこよう", "Somebody has to pitch:\nbring a friend along"));
}

void startBatting(Character& player) {
    Main& main = *player.main;
    main.inBatterBox = true;
    main.stopSound2();
    player.pose("Hitter", true);
    if (main.bat0) {
        main.bat0->setParent(player.object());
        main.bat0->setLocalPose(vec3(0), yaw(180));
    }
    lookAtMound(player);
    if (main.pitcherNo == -1) findPitcher(player);
}

void stopBatting(Character& player) {
    player.main->inBatterBox = false;
    player.pose("Hitter", false);
    if (player.main->bat0) player.main->bat0->setParent(nullptr);
}

/// Runs the batting game while the player holds a bat, even one picked up in the box.
Routine<> bat(Character& player) {
    constexpr double patience = 3;  // seconds before another pitcher is looked for
    const Main& main = *player.main;
    for (double asked = timeNow();; co_await nextFrame()) {
        const bool isReady = !player.isMobile && isCalled(player.holdItem, {"Bat", "Bat2"});
        if (isReady != main.inBatterBox) {
            isReady ? startBatting(player) : stopBatting(player);
        } else if (!isReady || main.pitcherNo != -1) {
            asked = timeNow();
        } else if (timeNow() - asked > patience) {
            asked = timeNow();
            findPitcher(player);
        }
    }
}
}  // namespace

void enterBattersBox(const Visit& here) {
    if (isPlayer(here.who) && batting.done()) batting = here.sensor.start(bat(here.who));
}

void leaveBattersBox(const Visit& here) {
    if (!isPlayer(here.who)) return;
    batting.stop();
    if (here.who.main->inBatterBox) stopBatting(here.who);
}
