// Food as a gift for other players.
#include "engine/render/effects.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "services/other_players.h"

namespace {
/// Blocks other uses of a gift until the server has received it.
void handOver(Moment& now) {
    if (now.main.givenFood && now.main.givenFood == now.player.holdItem) now.end();
}

void give(Moment& now) {
    const int ghost = ghostToGive(now.main, now.player);
    if (ghost < 0) return;
    const std::string id = now.main.netGhostName[size_t(ghost)]->text(), name = id.substr(0, id.rfind(':'));
    const std::string text =
        filled(words("(A){name}に{thing}を渡す", "(A)Give {thing} to {name}"),
               {{"name", name.empty() ? words("名無し", "noname") : name}, {"thing", thingName(now.player.holdItem)}});
    if (now.offer(text)) giveToGhost(now.main, ghost);
}

constexpr Action waiting[] = {handOver}, all[] = {give};
}  // namespace

const Actions actions::handingOver = waiting, actions::gifts = all;
