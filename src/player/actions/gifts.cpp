// Food for those who play elsewhere.
#include "engine/render/effects.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "services/other_players.h"

namespace {
/// Until the server has it, it can neither be eaten nor given again.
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
