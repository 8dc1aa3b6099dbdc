#include "social/games.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "social/together.h"
#include "ui/texts.h"

namespace {
void show(Character& who, Hand hand) {
    constexpr const char* poses[] = {"JankenGu", "JankenChoki", "JankenPa"};
    if (who.anim && !who.isSitdown) {
        who.anim->fadeTo(poses[size_t(hand)]);
        who.isPoseDanceAnime = true;
    }
    who.showTalkText(hand == Hand::rock       ? words("グー", "Rock")
                     : hand == Hand::scissors ? words("チョキ", "Scissors")
                                              : words("パー", "Paper"));
}

void settle(Character& who, int amount, const std::string& text) {
    constexpr uint32_t yellow = 0xFFEB04, red = 0xFF0000;
    if (who.anim && !who.isSitdown) {
        who.isPoseDanceAnime = false;
        who.anim->fadeTo("idle");
        who.anim->trigger(amount > 0 ? "Joy" : "Sad");
    }
    who.showTalkText(text);
    who.pointText(std::to_string(amount), amount > 0 ? yellow : red);
    who.money += amount;
}

std::string winning(int inARow) {
    return inARow < 2 ? words("勝ち!", "Win!")
                      : filled(words("{count}連勝!", "{count} Win!"), {{"count", std::to_string(inARow)}});
}

Routine<> jankenResult(Ref<Character> player, Hand mine, Ref<Character> other, Hand theirs) {
    constexpr int stake = 100, prize = 300;
    co_await seconds(3);
    if (!isHere(player) || !isHere(other)) co_return;
    const int lead = (int(theirs) - int(mine) + 3) % 3;
    if (lead == 0) {
        for (const Ref<Character>& who : {player, other}) who->showTalkText(words("あいこ", "Draw"));
    } else if (lead == 1) {
        player->jankenCombo++;
        const int won = prize * player->jankenCombo;
        settle(*player, won, winning(player->jankenCombo));
        settle(*other, -won, words("負け", "Lost"));
    } else {
        const int lost = stake * (std::exchange(player->jankenCombo, 0) + 1);
        settle(*player, -lost, words("負け", "Lost"));
        settle(*other, lost, winning(1));
    }
}
}  // namespace

void playJanken(Character& player, Character& other, Hand hand) {
    const Hand theirs = Hand(randomInt(0, 2));
    show(other, theirs);
    show(player, hand);
    player.main->start(jankenResult(player, hand, other, theirs));
}
