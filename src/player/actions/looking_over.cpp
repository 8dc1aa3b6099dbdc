// (L) tells about whoever stands before the player, or else about the player; again, and the panel closes.
#include "character/information.h"
#include "player/actions/actions.h"

namespace {
void inform(Moment& now) {
    if (!now.press(wording("(L)情報", "(L)信息"))) return;
    Ref<Character> other = now.other();
    now.player.playSound(Main::se22);
    lookOver(now.player, other ? other->no : now.player.no);
}

constexpr Action all[] = {inform};
}  // namespace

const Actions actions::lookingOver = all;
