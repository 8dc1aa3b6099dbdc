// Moving chairs and furniture, while wearing the work helmet.
#include "town/furniture.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"

namespace {
/// Lifts a piece of furniture. People who sit on it fall down, and things on it stay in place and drop.
void carryOff(Character& player, const ObjectRef& piece) {
    const vec3 stood = piece->position();
    player.start(player.slipDown(piece));
    piece->setPosition(stood);
    carryFurniture(player, piece);
}

void chairAtHand(Moment& now) {
    Character& player = now.player;
    const ObjectRef seat = now.thing({"Chair"});
    if (!seat || !isMover(player) || player.isSitdown || holderOf(seat)) return;
    const char button = player.holdItem
                            ? now.offer(wording("(B)椅子を引く", "(B)pull out the chair"))
                            : now.offer(wording("(A)椅子を運ぶ (B)椅子を引く", "(A)Carry chair (B)pull out the chair"));
    if (!button) return;
    if (button == 'A') return carryOff(player, seat);
    player.start(player.slipDown(seat));
}

void pieceAtHand(Moment& now) {
    Character& player = now.player;
    const ObjectRef piece = now.thing();
    if (!isFurniture(piece) || piece->parent() || player.holdItem || !isMover(player)) return;
    const std::string text = filled(words("(A){thing}を運ぶ", "(A)Carry {thing}"), {{"thing", thingName(piece)}});
    if (now.offer(text)) carryOff(player, piece);
}

constexpr Action all[] = {chairAtHand, pieceAtHand};
}  // namespace

const Actions actions::furniture = all;
