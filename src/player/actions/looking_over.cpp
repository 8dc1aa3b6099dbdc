// (L) tells about whoever stands before the player, or else about the player; again, and the panel closes.
#include "character/information.h"
#include "player/actions/actions.h"

namespace {
void inform(Moment& now) {
    Ref<Character> other = now.other();
    const int whom = other ? other->no : now.player.no;
    const bool isRead = now.player.informationWindow && now.player.informationNo == whom;
    if (!now.press(isRead ? wording("(L)情報を閉じる", "(L)Close info") : wording("(L)情報", "(L)信息"))) return;
    now.player.playSound(Main::se22);
    lookOver(now.player, whom);
}

constexpr Action all[] = {inform};
}  // namespace

const Actions actions::lookingOver = all;
