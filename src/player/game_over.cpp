// The game is over: the player is dead, or arrested. Whatever ended it, both screens tidy up and wait for an answer.
#include "character/everybody.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/requests.h"
#include "npc/states.h"
#include "player/joypad.h"
#include "services/videos.h"
#include "ui/buttons.h"
#include "ui/texts.h"
#include "world/rides/rides.h"

namespace {
/// Windows, scope, camera and crosshairs of the game that has ended.
void closeAll(Character& player) {
    Main& main = *player.main;
    main.isSniper = false;
    if (main.SmartPhoneFrame && main.SmartPhoneFrame->enabled()) lowerCamera(main, player);
    player.itemWindow = player.lockerWindow = player.messageWindow = player.informationWindow = false;
    player.informationNo = -1;
    player.information(-1);
    for (const Ref<Picture>& one : {main.ScopeFrame, player.PanelImage, player.crosshair, player.crosshair2})
        if (one && one->enabled()) one->setEnabled(false);
    player.gunLine(vec3(0), vec3(0));
    if (player.isCommunicate) player.stopTaklingEachOther();
    if (main.talkWindow && main.talkWindow->isOn()) main.talkWindow->setOn(false);
    main.stopSound2();
    player.showActionText("");
    player.showActionText2("");
    player.showActionStatic("");
    player.showMessage("");
}

/// The button that answers the screen. A press that began in the fight is none.
char answer(const Main& main) {
    static long last = -1;  ///< frame in which a screen was shown
    static bool listens = false;
    if (frameNumber() != last + 1) listens = false;
    last = frameNumber();
    const bool pressed = main.buttonA() || main.buttonB();
    if (!listens) {
        const bool held = main.buttonAdown() || input::padDown("b") || (main._joypadB && main._joypadB->onDown);
        listens = !held && !pressed;
        return 0;
    }
    return main.buttonA() ? 'A' : main.buttonB() ? 'B' : 0;
}

void show(Character& player, const std::string& text, const std::string& textWithVideo) {
    const Main& main = *player.main;
    const bool revives = main.ads && AdsScript::ready("rewardedVideo");
    player.showActionText1(revives ? textWithVideo : text);
    const char button = answer(main);
    if (button == 'A') return loadScene(sceneName());
    if (button == 'B' && revives) main.ads->ShowRewardedAd(revive);
}

std::string reasonOf(int arrest) {
    switch (arrest) {
        case 0:
            return words("暴行", "violation");
        case 1:
            return words("キス", "Kiss");
        case 3:
            return words("武器使用", "weapon use");
        case 4:
            return words("窃盗", "stealing");
        case 2:
        case 5:
        case 6:
            return words("立入禁止", "off limits");
        default:
            return words("不明", "unknown");
    }
}

/// Whoever sees it comes.
void callOnlookers(const Character& player) {
    constexpr float near = 15;
    for (Character& who : everybody()) {
        if (who.no == player.no || who.zomFlag || who.freeze || who.state == st::gotoCapture ||
            who.state == st::gotoAccident || !who.lookable(player.no, near))
            continue;
        who.reportNo = player.no;
        send(who, st::Call, player.object().position());
        if (who.type == CharaType::student)
            who.showTalkText(player.isDead ? words("大丈夫？", "Are you OK?") : words("ひどいよ", "It's terrible."));
    }
}

/// Nobody is arrested in the air.
void comeDown(Character& player) {
    if (player.isMobile || player.isSki || player.object().parent() || !player.cc || !player.cc->enabled()) return;
    if (player.isJump && player.anim) player.anim->set("FlyMove", 0);
    player.isJump = player.isJump2 = false;
    constexpr float fall = 6;  // metres a second
    if (!player.cc->grounded() && !player.inSeaWater(player.no)) player.cc->move({0, -fall * frameTime, 0});
}
}  // namespace

void Character::GameOver0() {
    if (!zomFlag) callOnlookers(*this);
    closeAll(*this);
    getOff(*this);
    ax = ay = speed = 0;
    going = vec3(0);
    start(ItemDrop(false));
    if (isDead || !anim) return;
    anim->set("speed", 0);
    for (const char* held : {"Crouch", "Aim", "AimP"}) anim->set(held, false);
    if (!isAnime("SitDown")) {
        isCrouch = true;
        anim->set("APPREHENDED", true);
    }
    showTalkText(words("ごめんなさい", "I'm sorry"));
}

void Character::GameOver2() {
    closeAll(*this);
    playerStatusUpdate();
    clearMurderNo(no);
    show(*this, words("ゲームオーバー\nあなたは死んだ\n(A)はじめから", "Game over\nYou died\n(A)Try Again"),
         words("ゲームオーバー\nあなたは死んだ\n(A)はじめから\n(B)動画広告を見て続ける",
               "游戏结束\n你死了\n(A)再试一次\n(B)看广告继续"));
}

void Character::GameOver() {
    closeAll(*this);
    playerStatusUpdate();
    comeDown(*this);
    const Hole reason{"reason", reasonOf(captureReason)};
    show(*this,
         filled(words("ゲームオーバー\nあなたは捕まった({reason})\n(A)はじめから",
                      "GAME OVER\nYou were Arrested ({reason})\n(A)Try Again"),
                {reason}),
         filled(words("ゲームオーバー\nあなたは捕まった({reason})\n(A)はじめから\n(B)動画広告を見て続ける",
                      "游戏结束\n你被捕了({reason})\n(A)再试一次\n(B)看广告继续"),
                {reason}));
}
