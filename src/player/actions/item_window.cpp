// What can be done with the thing in the hand, and with what is in the bag.
#include "engine/ui/widget.h"
#include "items/kinds.h"
#include "player/actions/actions.h"

namespace {
void setWindow(Moment& now, bool open) {
    now.player.itemWindow = open;
    if (now.player.PanelImage) now.player.PanelImage->setEnabled(open);
}

/// (R) on the thing in the hand.
enum class Use { none, eat, drink, turnBag, change, putAway };
Use useOf(const Character& player) {
    const ObjectRef& thing = player.holdItem;
    if (Character::isFoods(thing)) return Character::isDrink(thing) ? Use::drink : Use::eat;
    if (isCalled(thing, {"chair", "cart"})) return Use::none;
    if (Main::isBag(player.holdItem2)) return Use::turnBag;
    return player.holdItem2 ? Use::change : Use::putAway;
}

std::string_view wordFor(Use use) {
    switch (use) {
        case Use::eat:
            return wording(" (R)食べる", " (R)Eat");
        case Use::drink:
            return wording(" (R)飲む", " (R)Drink");
        case Use::turnBag:
        case Use::change:
            return wording(" (R)交換", " (R)Change");
        case Use::putAway:
            return wording(" (R)しまう", " (R)Put away");
        case Use::none:
            break;
    }
    return "";
}

void swapHands(Character& player) {
    const ObjectRef held = player.holdItem, stowed = player.holdItem2;
    player.holdItem = player.holdItem2 = nullptr;
    player.isItemHave = player.isItemHave2 = -1;
    if (held) player.stow(held);
    if (stowed) player.takeInHand(stowed);
}

void window(Moment& now) {
    Character& player = now.player;
    if (!player.itemWindow) return;
    if (!player.holdItem) return setWindow(now, false);  // however it went
    const Use use = useOf(player);
    std::string text = thingName(player.holdItem);
    text += "\n";
    text += wording("(B)キャンセル (A)落とす (L)投げる", "(B)Cancel (A)Drop (L)Throw");
    text += wordFor(use);
    const char button = now.offer(text);
    if (!button || (button == 'R' && use == Use::turnBag)) {
        if (button) now.main.rotateInventory();
        return;
    }
    setWindow(now, false);
    if (button == 'A') player.ItemDrop();
    if (button == 'L')
        player.start(isCalled(player.holdItem, {"lowball"}) ? player.ItemRolling() : player.ItemDrop(true));
    if (button == 'R') use == Use::eat || use == Use::drink ? void(player.start(player.eatFood())) : swapHands(player);
}

void fromBag(Moment& now) {
    if (now.player.holdItem || !Main::isBag(now.player.holdItem2) || now.main.emptyInventory()) return;
    if (now.suggest(wording("(A)カバンから出す", "(A)从包里拿出来"), Main::se22, Moment::Line::lasting))
        now.main.rotateInventory();
}

void fromBack(Moment& now) {
    Character& player = now.player;
    if (player.holdItem || !player.holdItem2 || player.isStateEat || Main::isBag(player.holdItem2)) return;
    if (now.suggest(wording("(A)アイテム装備", "(A)物品装备"), Main::se22, Moment::Line::lasting)) swapHands(player);
}

void open(Moment& now) {
    if (!now.player.holdItem || now.player.isStateEat) return;
    if (now.suggest(wording("(A)アイテム・メニュー", "(A)物品菜单"), Main::se22, Moment::Line::lasting))
        setWindow(now, true);
}

constexpr Action windows[] = {window}, all[] = {fromBag, fromBack, open};
}  // namespace

const Actions actions::itemWindow = windows, actions::hands = all;
