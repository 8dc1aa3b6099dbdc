// On the tennis court the player finds a racket in its hand, and in the batter's box somebody pitches.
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
/// As soon as both hands are free: whoever comes on a bicycle, or carries somebody, gets it afterwards. On the
/// autopilot one only crosses the court, or gets it from the lesson.
Routine<> giveRacket(Character& player) {
    while (player.inTennisCourt && (player.isMobile || hasBurden(player) || !isSteered(player))) co_await nextFrame();
    if (!player.inTennisCourt || player.holdItem) co_return;
    player.takeInHand(isCalled(player.holdItem2, {"Racket"}) ? player.holdItem2 : create("Racket"));
}
}  // namespace

void takeRacket(const Visit& here) {
    if (isPlayer(here.who) && !here.who.holdItem) here.sensor.start(giveRacket(here.who));
}

/// What was in the hand before is there again; what is worn stays on.
void putRacketAway(const Visit& here) {
    if (!isCalled(here.who.holdItem, {"Racket"})) return;
    here.who.itemDelete();
    here.who.ItemInventryToHand();
}

namespace {
Running batting;  ///< as long as the player stands in the box

void lookAtMound(Character& player) {
    const ObjectRef mound = landmark(player.main2, mark::pitchersMound);
    if (!mound) return;
    turnView(player, yawOf(mound->position() - player.object().position()));
    player.stickWaits = true;  // or the thumb that led into the box leads out again
}

/// Somebody near by, as long as there is nobody on the mound.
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
        return lookAtMound(player);  // one may have looked round for somebody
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

/// As long as there is a bat in the hand, also one that is picked up there.
Routine<> bat(Character& player) {
    constexpr double patience = 3;  // seconds until somebody else is looked for who would pitch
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
