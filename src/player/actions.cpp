#include "player/actions.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "player/stance.h"
#include "ui/texts.h"

namespace {
bool isPressed(const Main& main, char letter) {
    switch (letter) {
        case 'A':
            return main.buttonA();
        case 'B':
            return main.buttonB();
        case 'X':
            return main.buttonX();
        case 'Y':
            return main.buttonY();
        case 'L':
            return main.buttonL();
        case 'R':
            return main.buttonR();
        case 'a':
            return main.buttonAdown();
        case 'x':
            return main.buttonXdown();
        case 'l':
            return main.buttonLdown();
        case 'r':
            return main.buttonRdown();
        default:
            return false;
    }
}

// --- flight
bool flies(Character& player) { return player.isJump && !player.isMobile && !player.isSki; }

void fly(Character& player) {
    if (player.main->buttonRdown()) {
        player.anim->set("FlyMove", 1);
        player.upspeed = 2 * player.main->titanSpeed(player.no);
    } else if (player.ax == 0 && player.ay == 0) {
        if (player.isGround) player.isJump = false;
        player.anim->set("FlyMove", player.isGround ? 0 : 2);
    }
}

bool mayTakeOff(Character& player) {
    return !player.isMobile && !player.isSki && !player.main->inPrecra && player.isStraddle < 0 && !player.isJump &&
           !player.isJump2;
}

void takeOff(Character& player) {
    Animator& anim = *player.anim;
    player.isCrouch = player.isSitdown = false;
    for (const char* pose : {"Crouch", "Sleep", "SitDown", "SitDown2", "SitDown3", "CrouchAim", "Swim", "Aim", "AimP"})
        anim.set(pose, false);
    if (player.cc) player.cc->setEnabled(true);
    if (player.main->env1.flyMode == 1) {
        anim.trigger("Jump");
        player.isJump2 = true;
        player.start(player.Jump(player.no));
        return;
    }
    anim.set("speed", 0);
    anim.set("FlyMove", 1);
    player.isJump = true;
    player.going.y = 0;
    if (player.cc) player.cc->move({0, 0.6f, 0});
}

// --- help
bool isHeard(char letter) {
    for (const Action& action : playerActions())
        for (const Action::Button& button : action.buttons)
            if (button.letter == letter || button.letter == std::tolower(letter)) return true;
    return false;
}

/// Leaves out buttons that nobody hears: "(B)Crouch\n(X)Kick" is "(B)Crouch" in a world without kicks.
void keepHeard(std::string& text) {
    for (size_t at = text.find('('); at < text.size();) {
        const size_t next = std::min(text.find('(', at + 1), text.size());
        if (isHeard(text[at + 1]))
            at = next;
        else
            text.erase(at, next - at);
    }
    while (text.ends_with('\n')) text.pop_back();
}

void help(Character& player, std::string& text) {
    const Main& main = *player.main;
    if (Main::vr == 1 || Main::isBlackBoard) return;
    bool sleeps = player.sitType == 5, jumps = main.env1.flyMode != 0, kicks = main.caniOS() && main.env1.kickMode;
    bool ball = player.holdItem && player.holdItem->name() == "bball";
    text += sleeps ? wording("(B)起立\n", "(B)起立\n", "(B)Levántate\n")
                   : wording("(B)しゃがむ\n", "(B)蹲下\n", "(B)Agacharse\n");
    if (player.isSwingWeapon())
        text += wording("(X)斬撃\n", "(X)摆动\n", "(X)Oscilación\n");
    else if (player.isAimWeapon())
        text += wording("(X)射撃\n", "(X)射击\n", "(X)Disparar\n");
    else if (ball)
        text += wording("(X)シュート\n", "(X)射击\n", "(X)Disparar\n");
    else if (kicks)
        text += wording("(X)キック\n", "(X)踢\n", "(X)Patada\n");
    text += jumps
                ? wording("(Y)呼びかけ\n(R)ジャンプ\n(L)情報", "(Y)消息(R)跳\n(L)信息", "(Y)Mensaje\n(R)Salto\n(L)Info")
                : wording("(Y)呼びかけ\n(R)飛行\n(L)情報", "(Y)消息(R)飞\n(L)信息", "(Y)Mensaje\n(R)Vuelo\n(L)Info");
    keepHeard(text);
}

// --- postures: standing, crouching, bathing, kneeling, lying, asleep
void changePosture(Character& player) {
    Animator& anim = *player.anim;
    int last = player.main->caniOS() ? 5 : 2;
    bool sneaked = player.isCrouch && player.sitType == 0;  // walking took it out of the row; now it stands up
    player.sitType = sneaked || player.sitType >= last ? 0 : player.sitType + 1;
    player.isCrouch = player.sitType == 1;
    fitController(player);  // somebody under a table stays down
    bool bathes = player.sitType == 2 && player.main->caniOS();
    anim.rootMotion = false;
    anim.set("Crouch", player.isCrouch);
    anim.set("Bath", bathes);
    anim.set("Sleep", player.sitType == 5);
    player.isPoseDanceAnime = player.sitType == 3 || player.sitType == 4 || (player.sitType == 2 && !bathes);
    anim.fadeTo(!player.isPoseDanceAnime ? "idle" : player.sitType == 4 ? "Sleep2" : "Seiza");
    if (player.sitType == 3) player.loverComeOn();
}

bool always(Character&) { return true; }
using Ends = Action::Ends;

const std::vector<Action> all = {
    {.name = "in danger everybody forgives",
     .applies = [](Character& player) { return player.main->isZombie; },
     .ends = Ends::never,
     .meanwhile = [](Character& player) { player.clearMurderNo(player.no); }},
    {.name = "the panel about somebody",
     .applies = [](Character& player) { return player.informationWindow && player.informationNo >= 0; },
     .ends = Ends::never,
     .meanwhile = [](Character& player) { player.information(player.informationNo); }},
    {.name = "lower the gun",
     .applies =
         [](Character& player) {
             return Main::isGunUse && (!player.isAimWeapon() || player.isCrouch || player.isMobile || player.isJump);
         },
     .ends = Ends::never,
     .meanwhile = [](Character& player) { player.AimWeaponOff(); }},
    {.name = "fall",
     .applies = always,
     .ends = Ends::never,
     .meanwhile = [](Character& player) { player.upspeed = -4 * player.main->titanSpeed(player.no); }},
    {.name = "fly", .applies = flies, .ends = Ends::never, .meanwhile = fly},
    {.name = "help", .applies = always, .prompt = help, .line = &Character::showActionStatic, .ends = Ends::never},
    {.name = "take off", .applies = mayTakeOff, .buttons = {{'r', takeOff}}, .ends = Ends::never},
    {.name = "vault",
     .applies =
         [](Character& player) { return player.pickupItemObj && player.pickupItemObj->name() == "vaulting horse"; },
     .prompt = [](Character&, std::string& text) { text = wording("(A)跳び箱", "(A)Tobibako "); },
     .buttons = {{'A',
                  [](Character& player) {
                      player.start(player.tobibako());
                      Main::SendAnalyticsEvent("tobinako");
                  }}}},
    {.name = "change posture", .applies = always, .buttons = {{'B', changePosture}}, .ends = Ends::whenPressed},
};
}  // namespace

std::span<const Action> playerActions() { return all; }

void runActions(Character& player, std::span<const Action> actions) {
    static std::string text;
    for (const Action& action : actions) {
        if (!action.applies(player)) continue;
        if (action.prompt) {
            text.clear();
            action.prompt(player, text);
            (player.*(action.line ? action.line : &Character::showActionText1))(text);
        }
        if (action.meanwhile) action.meanwhile(player);
        bool pressed = false;
        for (const Action::Button& button : action.buttons) {
            if (!isPressed(*player.main, button.letter)) continue;
            button.effect(player);
            pressed = true;
            break;
        }
        if (action.ends == Ends::always || (pressed && action.ends == Ends::whenPressed)) return;
    }
}

void Character::Player2() {
    if (Main::isGameOver) return;
    if (!Main::isBlackBoard) PlayerControl();
    runActions(*this, playerActions());
}
