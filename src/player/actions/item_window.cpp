// The item window: what the player can do with the thing in the hand and the things in the bag. The first action that
// recognises the thing decides. To give a thing a new use, add an action before `anything`.
#include "character/everybody.h"
#include "character/information.h"
#include "character/privacy.h"
#include "character/unobserved.h"
#include "combat/bodies.h"
#include "combat/guns.h"
#include "core/main_manager.h"
#include "costume/accessories.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/cart.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "items/medicines.h"
#include "player/actions/actions.h"
#include "player/camera/tps_camera.h"
#include "player/stance.h"
#include "social/company.h"
#include "town/errands.h"
#include "town/furniture.h"
#include "town/purse.h"
#include "ui/dialog.h"
#include "world/games/cards.h"
#include "world/games/crane.h"
#include "world/props.h"

namespace {
void setWindow(Moment& now, bool open) {
    now.player.itemWindow = open;
    if (now.player.PanelImage) now.player.PanelImage->setEnabled(open);
}

/// Closes the window if its thing is gone.
void noThing(Moment& now) {
    if (now.player.itemWindow && !now.player.holdItem) setWindow(now, false);
}

/// True if the player can use this thing in the hand or on the back. False in the bath, in bed, and while it is put
/// away.
bool mayUse(const Character& player, const ObjectRef& thing) {
    return thing && thing->isOn() && !player.isBath && !player.isSleep;
}

/// What (R) does with the thing in the hand.
enum class Use { none, eat, drink, turnBag, change, wear, putAway };
Use useOf(const Character& player) {
    const ObjectRef& thing = player.holdItem;
    if (isCalled(thing, {"tray", "tray2"})) {
        const bool canPay = isCalled(thing, {"tray2"}) || player.money >= mealPrice;
        return canPay && isMeal(thing) ? Use::eat : Use::none;
    }
    if (Character::isFoods(thing)) return Character::isDrink(thing) ? Use::drink : Use::eat;
    if (isCalled(thing, {"chair"}) || isBulky(thing)) return Use::none;
    if (player.holdItem2 && !mayUse(player, player.holdItem2)) return Use::none;
    if (Main::isBag(player.holdItem2)) return Use::turnBag;
    if (player.holdItem2) return Use::change;
    return isAccessory(thing->name().text()) ? Use::wear : Use::putAway;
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
        case Use::wear:
            return wording(" (R)身につける", " (R)Put on");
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
    if (isCalled(stowed, {"Anbumask", "Anbumask2"})) {  // with another mask, nobody chases the player any more
        player.clearMurderNo(player.no);
        player.showMessage("");
    }
    if (held) player.stow(held);
    if (stowed) player.takeInHand(stowed);
}

/// Puts the thing down: onto a table, into a cart, or onto the floor.
void drop(Character& player) {
    if (setDownOnTable(player)) return;
    const ObjectRef thing = player.holdItem;
    const Ref<Cart> cart = thing && fitsCart(*thing) ? cartBefore(player) : nullptr;
    setDown(player);
    if (cart) cart->take(*thing);
}

/// Shows the window's buttons: cancel, the given ones, and (R) if the thing has a use. Carries out all of them except
/// (L).
char offerWith(Moment& now, std::string_view buttons) {
    Character& player = now.player;
    const Use use = useOf(player);
    const bool isFood = use == Use::eat || use == Use::drink;
    std::string text = capital(thingName(player.holdItem)) + "\n";
    if (isFood) {  // pressing (A) twice means eating, not dropping
        std::string rest(buttons);
        if (const size_t drops = rest.find("(A)"); drops != rest.npos) rest[drops + 1] = 'R';
        text += onButton('A', std::string(wordFor(use)));
        if (isCalled(player.holdItem, {"tray"})) text += priceBehind(mealPrice);
        text += " " + rest;
    } else {
        (text += buttons) += wordFor(use);
    }
    char button = now.offer(text);
    if (isFood && (button == 'A' || button == 'R')) button = button == 'A' ? 'R' : 'A';
    if (button == 'R' && use == Use::turnBag) {
        now.main.rotateInventory();
        return button;
    }
    if (!button) return button;
    setWindow(now, false);
    const bool flies = player.anim && player.anim->playing("Swing3");  // the thing is being thrown
    if (button == 'A' && !flies) drop(player);
    if (button == 'R') isFood ? void(player.start(player.eatFood())) : swapHands(player);
    return button;
}

void bouquet(Moment& now) {
    Character& player = now.player;
    const Ref<flowers> bunch = player.itemWindow && player.holdItem ? player.holdItem->get<flowers>() : nullptr;
    if (!bunch) return;
    const std::string name = player.holdItem->name();
    const std::string count = bunch->unit > 1 ? " ×" + std::to_string(bunch->unit) : "";
    switch (now.offer(capital(thingName(player.holdItem)) + count + "\n" +
                      words("(B)キャンセル (A)落とす", "(B)Cancel (A)Drop"))) {
        case 'A':
            if (bunch->unit <= 1) {
                setWindow(now, false);
                return player.ItemDrop();
            }
            bunch->unit--;  // takes a single flower
            if (const ObjectRef one = create("flowers/" + name, player.holdItem->position())) {
                if (Ref<flowers> single = one->get<flowers>()) single->unit = 1;
                putDown(one);
            }
            return;
        case 'B':
            return setWindow(now, false);
    }
}

void capsule(Moment& now) {
    Character& player = now.player;
    if (!player.itemWindow || !now.held({"GachaBall"})) return;
    if (offerWith(now, wording("(B)キャンセル (A)落とす (L)開ける", "(B)Cancel (A)Drop (L)Open")) != 'L') return;
    player.playSound(Main::se29);
    player.itemDelete();
    const std::vector<std::string>& toys = player.toyName;  // each of the last four has 5 % of its own
    const int count = int(toys.size()), rare = randomInt(0, 9999) / 500;
    const std::string& model = toys[size_t(rare < 4 ? count - 4 + rare : randomInt(0, count - 3))];
    const ObjectRef toy = create("GachaToy/" + model);
    poseToy(*toy);
    toy->rename(toyKind(model));
    player.takeInHand(toy);
}

void place(Character& player, const ObjectRef& piece) {
    if (!canPutFurnitureDown(piece)) return player.showTalkText(words("ここには\n置けない", "There's no\n room here"));
    player.ItemDrop();
    if (!isMover(player))
        player.showMessage(words("作業用ヘルメットをかぶると、家具をまた動かせます。\nヘルメットは警察署の裏にあります",
                                 "Put on the work helmet to move furniture again.\nIt lies behind the police station"));
}

void placeFurniture(Moment& now) {
    constexpr int worth = 10000;
    Character& player = now.player;
    const ObjectRef piece = player.holdItem;
    if (!player.itemWindow || !isFurniture(piece)) return;
    const bool sells = isGold(*piece);
    const std::string text = capital(thingName(piece)) +
                             (sells ? words("\n(B)キャンセル (A)落とす (L)現金化", "\n(B)Cancel (A)Put down (L)Cash in")
                                    : words("\n(B)キャンセル (A)落とす (L)廃棄", "\n(B)Cancel (A)Put down (L)Discard"));
    const char button = now.offer(text);
    if (!button) return;
    setWindow(now, false);
    if (button == 'A') return place(player, piece);
    if (button != 'L') return;
    if (!sells) return askForDiscarding(now.main, capital(thingName(piece)));
    emptyHand(player);
    now.main.deleteKagu(piece);
    player.playSound(Main::se11);
    player.money += worth;
}

void deal(Moment& now) {
    if (!now.player.itemWindow || !now.held({"Cards"}) || !now.main.trumpGame) return;
    if (offerWith(now, wording("(B)キャンセル (A)落とす (L)大富豪", "(B)Cancel (A)Drop (L)Play cards")) == 'L')
        now.main.trumpGame->initGame();
}

/// Lets the player inject themselves, except with poison.
void injectItself(Moment& now) {
    Character& player = now.player;
    if (!player.itemWindow || !now.held({"syringe"}) || !player.syr || player.syr->zansu <= 0 || !now.main.caniOS() ||
        isPoison(player.syr->no))
        return;
    if (offerWith(now, wording("(B)キャンセル (A)落とす (L)自己注射", "(B)Cancel (A)Drop (L)Inject yourself")) != 'L')
        return;
    if (player.anim) player.anim->trigger("SelfInject");
    player.showTalkText(filled(words("{medicine}\n注入", "Inject\n{medicine}"), {{"medicine", player.syr->mname}}));
    player.start(inject(player, player));
    player.start(player.EmotionMarkMoving("Namida"));
}

void setScope(Moment& now, bool on) {
    // The panel would hide the view.
    if (on && now.player.informationWindow) lookOver(now.player, now.player.informationNo);
    now.main.isSniper = on;
    if (now.main.ScopeFrame) now.main.ScopeFrame->setEnabled(on);
}

/// Closes the scope if it shows what nobody may look at. The player reads why.
bool keepsScope(Moment& now, Lens lens) {
    const std::string why = whyNotLook(now.player, *Camera::main(), lens);
    if (why.empty()) return true;
    now.player.showMessage(why);
    setScope(now, false);
    return false;
}

/// Looks through the scope, which magnifies ten times, and shoots.
void scope(Moment& now) {
    Character& player = now.player;
    if (now.main.isSniper && !(now.held({"Mk98"}) && Main::isGunUse)) setScope(now, false);
    if (!now.held({"Mk98"}) || (!player.itemWindow && !now.main.isSniper)) return;
    if (!now.main.isSniper) {
        const char button =
            offerWith(now, wording("(B)キャンセル (A)落とす (L)スコープを使う", "(B)Cancel (A)Drop (L)Scope On"));
        if (button == 'L' && !Main::isGunUse) getUp(player), player.AimWeaponOn();
        if (button != 'L' || !Main::isGunUse) return;
        setScope(now, true);
        player.mainCamera->object().get<TPSCamera>()->onLateFrame();  // looks through the scope at once
        keepsScope(now, Lens::scopeToOpen);
        return;
    }
    constexpr long often = 6;  // frames between two checks of what is in view
    if (takesTurn(player, often) && !keepsScope(now, Lens::openScope)) return;
    switch (now.offer(canFire(player) ? wording("(L)スコープをオフ (X)射撃", "(L)Scope Off (X)Shoot")
                                      : wording("(L)スコープをオフ", "(L)Scope Off"),
                      "", Moment::Line::lasting)) {
        case 'L':
            player.playSound(Main::se22);
            return setScope(now, false);
        case 'X':
            if (player.timer4 <= 0) player.fire();
    }
}

void anything(Moment& now) {
    Character& player = now.player;
    if (!player.itemWindow || !player.holdItem) return;
    if (offerWith(now, wording("(B)キャンセル (A)落とす (L)投げる", "(B)Cancel (A)Drop (L)Throw")) == 'L')
        player.start(isCalled(player.holdItem, {"lowball"}) ? player.ItemRolling() : player.ItemDrop(true));
}

void fromBag(Moment& now) {
    const ObjectRef& bag = now.player.holdItem2;
    if (now.player.holdItem || !mayUse(now.player, bag) || !Main::isBag(bag) || now.main.emptyInventory()) return;
    if (now.suggest(wording("(A)カバンから出す", "(A)Take out of the bag"), Main::se22, Moment::Line::lasting))
        now.main.rotateInventory();
}

/// True if a press could be meant for a person nearby. Followers don't count, since they are always near.
bool meetsSomebody(const Character& player) {
    constexpr float near = 3;
    for (const Character& one : everybody())
        if (&one != &player && isAwake(one) && apart(one, player) < near && !comesAlong(one, player)) return true;
    return false;
}

void fromBack(Moment& now) {
    Character& player = now.player;
    const bool isFullBag = Main::isBag(player.holdItem2) && !now.main.emptyInventory();
    if (player.holdItem || !mayUse(player, player.holdItem2) || player.isStateEat || isFullBag) return;
    if (now.main.isHat(player.holdItem2->name().text()) && meetsSomebody(player)) return;
    const std::string text = words("(A)アイテム装備", "(A)Take in hand") + ": " + thingName(player.holdItem2);
    if (now.suggest(text, Main::se22, Moment::Line::lasting)) swapHands(player);
}

void open(Moment& now) {
    const std::string_view text = itemMenuLine(now.player);
    if (!text.empty() && now.suggest(text, Main::se22, Moment::Line::lasting)) openItemMenu(now);
}

constexpr Action windows[] = {noThing, placeFurniture, bouquet, capsule, deal, injectItself, scope, anything},
                 all[] = {fromBag, fromBack, open};
}  // namespace

const Actions actions::itemWindow = windows, actions::hands = all;

std::string_view itemMenuLine(const Character& player) {
    if (!mayUse(player, player.holdItem) || player.isStateEat) return {};
    const Use use = useOf(player);
    return use == Use::eat     ? wording("(A)食べる・置く", "(A)Eat or put down")
           : use == Use::drink ? wording("(A)飲む・置く", "(A)Drink or put down")
                               : wording("(A)アイテム・メニュー", "(A)Item menu");
}

void openItemMenu(Moment& now) { setWindow(now, true); }
