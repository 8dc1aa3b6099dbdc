// (L) opens a panel about the person in front of the player, or about the player. Pressing it again closes the panel.
#include "character/information.h"
#include "player/actions/actions.h"

namespace {
void inform(Moment& now) {
    Ref<Character> other = now.other();
    const int whom = other ? other->no : now.player.no;
    const bool isRead = now.player.informationWindow && now.player.informationNo == whom;
    if (!now.press(isRead ? wording("(L)情報を閉じる", "(L)Close info") : wording("(L)情報", "(L)Info"))) return;
    now.player.playSound(Main::se22);
    lookOver(now.player, whom);
}

constexpr Action all[] = {inform};
}  // namespace

const Actions actions::lookingOver = all;
