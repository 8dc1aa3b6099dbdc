// A talk takes the frame while it lasts: the player answers a wish or a confession, or chooses from the talk window.
#include "character/information.h"
#include "character/poses.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/kinds.h"
#include "npc/requests.h"
#include "player/actions/actions.h"
#include "player/menus.h"
#include "social/affection.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/presents.h"
#include "social/ratings.h"
#include "social/talk_window.h"

namespace {
/// Shows a question with the person's name and their rating of the player. Returns the answer; opening the panel with
/// (L) isn't one.
char ask(Moment& now, Character& other, const std::string& question) {
    if (now.player.PanelImage) now.player.PanelImage->setEnabled(true);
    const char button = now.offer(question + tag(other) + words("\nあなたへの感情:", "\nEval for you:") +
                                  formatNumber(double(rating(other, now.player.no)), 1));
    if (button != 'L') return button;
    lookOver(now.player, other.no);
    return 0;
}

void disappoint(Character& player, Character& other) {
    other.showTalkText(".....");
    showGesture(other, "Sad");
    cheer(other, -30);
    changeRating(other, player, -10);
}

void answerWish(Moment& now, Character& other) {
    const std::string food = other.wantAny >= 0 ? thingName(Character::foods[size_t(other.wantAny)]) : std::string();
    Character& player = now.player;
    const char button = ask(now, other,
                            filled(words("{food}を届ける？\n(Y)はい (B)いいえ\n(X)スキップ (L)情報",
                                         "Deliver {food}?\n(Y)Yes (B)No\n(X)Skip (L)Info"),
                                   {{"food", food}}));
    if (!button) return;
    other.isWantAny = false;
    if (button == 'Y') {
        leaveTalk(player);
        player.showTalkText(words("いいよ", "Okay"));
        other.showTalkText(
            filled(words("ありがとう!\n{food}\n待ってるね", "thanks!\n{food}\nI'm waiting"), {{"food", food}}));
        other.smileSakura();
        showGesture(other, "Joy");
        other.talkTimer = 5;
        awaitFood(other);
        return;
    }
    other.wantAny = -1;
    if (button == 'X') return waveOff(player, other);
    leaveTalk(player);
    player.showTalkText(words("ごめん\n忙しい", "Sorry\nI'm busy"));
    showGesture(player, "Greet");
    disappoint(player, other);
    other.talkTimer = 5;
}

void answerConfession(Moment& now, Character& other) {
    Character& player = now.player;
    const char button = ask(now, other,
                            words("好きだと言われた！\n(Y)はい (B)いいえ\n(X)スキップ (L)情報",
                                  "A confession!\n(Y)Yes (B)No\n(X)Skip (L)Info"));
    if (!button) return;
    if (button == 'X') return waveOff(player, other);
    player.stopTaklingEachOther();
    if (button == 'Y') {
        player.showTalkText(words("ありがとう", "Of Course!"));
        showGesture(player, "Greet2");
        return celebrate(player, other);
    }
    player.showTalkText(words("ごめんなさい", "I’m sorry"));
    showGesture(player, "Greet");
    disappoint(player, other);
}

/// Answers a partner's wish for a kiss. They never mind a refusal.
void answerKissWish(Moment& now, Character& other) {
    Character& player = now.player;
    const char button = ask(now, other,
                            words("キスしてもいい？\n(Y)はい (B)いいえ\n(X)スキップ (L)情報",
                                  "May I kiss you?\n(Y)Yes (B)No\n(X)Skip (L)Info"));
    if (!button) return;
    other.kissTimer = betweenKisses;
    if (button == 'X') return waveOff(player, other);
    player.stopTaklingEachOther();
    if (button == 'Y') {
        other.start(kiss(other, player));
        return;
    }
    player.showTalkText(words("今はだめ", "Not now"));
    other.showTalkText(words("わかった", "All right"));
}

/// Keeps the talk open while the player chooses, but only for a moment if the other person has to leave. False when
/// they have left.
bool waitForChoice(Character& player, Character& other) {
    constexpr float patience = 20, last = 1;
    if (!isExpected(other)) player.talkTimer = other.talkTimer = patience;
    if (other.talkTimer > last) return true;
    takeLeave(other, player);
    send(other, st::freetime);  // which leads there
    return false;
}

void talk(Moment& now) {
    Character& player = now.player;
    if (!player.isCommunicate) return closeTalkWindow(player);
    now.end();
    Ref<Character> other = partnerOf(player);
    if (!other) return player.stopTaklingEachOther();
    closeMenus(player);
    player.ax = player.ay = 0;
    if (player.anim) player.anim->set("speed", 0);
    turnToPartner(player);
    if (!waitForChoice(player, *other)) return;
    if (other->isWantAny) return answerWish(now, *other);
    if (player.isConfess)
        return other->lover == player.no ? answerKissWish(now, *other) : answerConfession(now, *other);
    constexpr long aMoment = 15;  // frames
    if (!isTalkWindowOpen(player))
        openTalkWindow(player, *other);
    else if (frameNumber() % aMoment == 0)
        updateTalkWindow(player, *other);
}

constexpr Action all[] = {talk};
}  // namespace

const Actions actions::talking = all;
