// Game over: the player has died or was arrested. Both screens clean up and wait for an answer.
#include <utility>

#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "combat/deeds.h"
#include "combat/pursuit.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/requests.h"
#include "npc/states.h"
#include "player/joypad.h"
#include "player/menus.h"
#include "player/stance.h"
#include "services/videos.h"
#include "ui/dialog.h"
#include "ui/game_panel.h"
#include "ui/texts.h"
#include "world/rides/rides.h"

namespace {
/// The button pressed on this screen. A press that began before it opened doesn't count.
char answer(const Main& main) {
    static long last = -1;  ///< the last frame in which a screen was shown
    static bool listens = false;
    if (frameNumber() != last + 1) listens = false;
    last = frameNumber();
    const bool pressed = main.buttonA() || main.buttonB();
    if (!listens) {
        const bool held = holdsButton(main, 'A') || holdsButton(main, 'B');
        listens = !held && !pressed;
        return 0;
    }
    return main.buttonA() ? 'A' : main.buttonB() ? 'B' : 0;
}

/// Shows what happened and what the player can do.
void show(Character& player, const std::string& what) {
    Main& main = *player.main;
    const bool revives = main.ads && AdsScript::ready("rewardedVideo");
    const std::string news = words("ゲームオーバー", "Game over") + "\n" + what;
    // While a menu button is selected, the pads can't be used. Their texts are hidden then, but this one stays.
    if (player.gameMessage && player.gameMessage->text().empty() && ui::focused()) player.showMessage(news);
    std::string text = news + "\n" + words("(A)タイトルに戻る", "(A)Back to the title");
    if (revives) text += "\n" + words("(B)動画広告を見て続ける", "(B)Go on after a short wait");
    player.showActionText1(text);
    const char button = answer(main);
    if (button == 'A') return askForTitle(main);
    if (button == 'B' && revives) main.ads->ShowRewardedAd(revive);
}

std::string causeOf(const Character& player) {
    switch (player.diedOf) {
        case DeathBy::vehicle:
            return words("車にはねられた", "You were run over");
        case DeathBy::soldier:
            return words("兵士に撃たれた", "The soldier has shot you");
        case DeathBy::fall:
            return words("高い所から落ちた", "You fell from too high up");
        case DeathBy::blast:
            return words("爆発に巻き込まれた", "You were too near an explosion");
        case DeathBy::fire:
            return words("炎に包まれた", "You were in the fire");
        case DeathBy::hunger:
            return words("何も食べずに倒れた", "You had eaten nothing for too long");
        case DeathBy::breath:
            return words("息が続かなかった", "You ran out of breath under water");
        case DeathBy::food:
            return words("毒のあるものを口にした", "You took something poisonous");
        default:
            return words("あなたは死んだ", "You died");
    }
}

std::string because(int arrest) { return arrest < 0 ? std::string() : " (" + reasonText(arrest) + ")"; }

/// Makes people nearby come and look.
void callOnlookers(const Character& player) {
    constexpr float near = 15;
    for (Character& who : everybody()) {
        if (who.no == player.no || who.zomFlag || who.killerFlag || who.freeze ||
            isOneOf(who.state, {st::gotoCapture, st::gotoAccident, st::gotoPrison}) || !who.lookable(player.no, near))
            continue;
        who.reportNo = player.no;
        send(who, st::Call, player.object().position());
        if (who.type == student)
            who.showTalkText(player.isDead ? words("大丈夫？", "Are you OK?") : words("ひどいよ", "It's terrible."));
    }
}

/// Lets the arrested player bow to the captor, as far as there is room for the head.
void bow(Character& player) {
    constexpr float hips = 1, head = 0.15f, bends = 0.7f, chest = 0.3f;
    const vec3 feet = player.object().position(), from = feet + vec3(0, hips, 0);
    const Ref<Character> captor = person(player.endedBy);
    const vec3 towards = captor ? captor->object().position() - feet : player.object().forward();
    for (float turn : {0.f, 30.f, -30.f, 60.f, -60.f, 90.f, -90.f, 135.f, -135.f, 180.f}) {
        const quat way = yaw(yawOf(towards) + turn);
        const vec3 bowed = way * vec3(0, 0, 1);
        if (captor && glm::distance(flat(bowed * bends), flat(towards)) < chest) continue;
        if (castSphere(from, bowed, head, bends, seesStandard)) continue;
        return player.object().setRotation(way);
    }
}
}  // namespace

void Character::GameOver0() {
    if (!zomFlag) callOnlookers(*this);
    closeViews(*this);
    showMessage("");
    main->setUImode();
    if (std::exchange(UIoff, 0)) showIcons(*main, true);  // the icons are hidden while the player walks
    ui::setFocus(nullptr);
    letGo(*this);
    if (!isDead) getOff(*this);
    ax = ay = speed = 0;
    going = vec3(0);
    start(ItemDrop(false));
    if (isDead || !anim) return;
    anim->set("speed", 0);
    for (const char* held : {"Aim", "AimP"}) anim->set(held, false);
    if (!rests(*this)) {
        bow(*this);
        takePose(*this, Pose::bow);
    }
    showTalkText(words("ごめんなさい", "I'm sorry"));
}

void Character::GameOver2() {
    closeViews(*this);
    showHunt(*this);  // the chase is over
    playerStatusUpdate();
    clearMurderNo(no);
    const Ref<Character> by = diedOf == DeathBy::somebody ? person(endedBy) : nullptr;
    if (by && by->killerFlag) return show(*this, words("仮面の殺人鬼に倒された", "A masked killer has defeated you"));
    show(*this, by ? filled(words("{who}に倒された", "{who} has defeated you"), {{"who", getName(by->no)}}) +
                         because(captureReason)
                   : causeOf(*this));
}

void Character::GameOver() {
    closeViews(*this);
    playerStatusUpdate();
    comeDown(*this);
    const Ref<Character> by = person(endedBy);
    show(*this, (by ? filled(words("{who}に捕まった", "{who} has caught you"), {{"who", getName(by->no)}})
                    : words("あなたは捕まった", "You were Arrested")) +
                    because(captureReason));
}
