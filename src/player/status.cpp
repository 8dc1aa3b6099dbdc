// The player's status line: health, money, ammunition, height and speed.
#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/object.h"
#include "engine/ui/widget.h"
#include "items/kinds.h"
#include "items/medicines.h"
#include "town/purse.h"
#include "ui/texts.h"
#include "world/rides/riding.h"

namespace {
std::string healthText(int slot, float Health::* which) {
    Ref<Character> who = person(slot);
    return who ? formatNumber((*who).*which * std::max(who->titan, 1.f)) : std::string();
}

/// What is left of the thing in the hand. Empty for things that don't run out.
std::string supplies(const Character& player) {
    auto count = [](std::string text, int left) { return filled(std::move(text), {{"n", std::to_string(left)}}); };
    if (isCalled(player.holdItem, {"ThrowingKnife"})) return count(words("残ナイフ{n}", "Knife{n}"), player.reload);
    if (isCalled(player.holdItem, {"bow"})) return count(words("残矢{n}", "Arrow{n}"), player.reload);
    if (isCalled(player.holdItem, {"Wand"})) return "MP" + formatNumber(player.mp, 1);
    if (player.isAimWeapon())
        return filled(words("残弾{n}/{spare}", "Gun{n}/{spare}"),
                      {{"n", std::to_string(player.reload)}, {"spare", std::to_string(player.magazine)}});
    if (isCalled(player.holdItem, {"syringe"}) && player.syr)
        return count(words("残薬{n}", "Med{n}"), player.syr->zansu);
    return {};
}

std::string condition(const Character& player) {
    const std::string health = filled(words("HP{n} ", "HP{n} "), {{"n", Character::getHP(player.no)}}),
                      loaded = supplies(player);
    if (!loaded.empty()) return loaded + " " + health;
    return health + filled(words("空腹{n}", "Hungry{n}"), {{"n", formatNumber(player.hungry, 1)}}) + " ";
}

std::string reputationOf(const Character& player) {
    if (Main::Spanish && player.isAimWeapon()) return {};  // otherwise the line would be too long
    return filled(words("評判{n}", "Eval{n}"), {{"n", formatNumber(player.AVGEval, 1)}});
}

std::string height(double metres) {
    return filled(words(" 高度{n}m", " Altitude{n}m"), {{"n", formatNumber(metres, 1)}});
}
std::string pace(vec3 speed) {
    return filled(words(" SPEED{n}km/h", " SPEED{n}km/h"), {{"n", formatNumber(glm::length(speed) * 3.6f, 1)}});
}

std::string travel(const Character& player) {
    std::string text;
    if (player.isJump || (player.isBus && player.busName == "FerrisWheel"))
        text += height(player.object().position().y);
    if (player.isMobile) {
        if (player.mobileNo == vehicle::helicopter && player.MobileCC)
            text += height(player.MobileCC->object().position().y);
        text += pace(player.going);
    }
    if (player.isSki && player.skiRb) text += pace(player.skiRb->velocity());
    return text;
}

/// Balls, strikes, outs and home runs, while the player is batting.
std::string batting(const Main& main) {
    if (!main.inBatterBox || main.pitcherNo < 0) return {};
    return " B" + std::to_string(main.unfairBall) + "S" + std::to_string(main.strikeBall) + "O" +
           std::to_string(main.outCount) + " HR" + std::to_string(main.homeRun);
}
}  // namespace

std::string Character::getHP(int no2) { return healthText(no2, &Health::hp); }
std::string Character::getHPMax(int no2) { return healthText(no2, &Health::hpMax); }

void Character::playerStatusUpdate() {
    if (!isPlayer(*this) || !StatusText2) return;
    std::string line;
    if (Main::vr == Main::gogglesView || main->UImode >= 1)
        ;  // hidden by the player
    else if (zomFlag)
        line = filled(words("感情{mood} HP{hp}/{max} 空腹{hungry} ", "Emotion{mood} HP{hp}/{max} Hungry{hungry} "),
                      {{"mood", formatNumber(emotion, 1)},
                       {"hp", getHP(no)},
                       {"max", formatNumber(hpMax)},
                       {"hungry", formatNumber(hungry)}});
    else
        line = condition(*this) + priceText(money) + " " + reputationOf(*this) + travel(*this) + batting(*main);
    if (line != StatusText2->text()) StatusText2->setText(line);
}
