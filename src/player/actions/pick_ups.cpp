// Picking things up, and stealing them from people.
#include "character/everybody.h"
#include "combat/bodies.h"
#include "combat/deeds.h"
#include "combat/magic.h"
#include "costume/size.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/cart.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "items/medicines.h"
#include "player/actions/actions.h"
#include "player/item_getter.h"
#include "social/company.h"
#include "social/conversations.h"
#include "social/presents.h"
#include "town/furniture.h"
#include "town/purse.h"
#include "ui/missions.h"
#include "world/desk.h"
#include "world/rides/rides.h"

namespace {
/// The thing inside a desk, which the player reaches through the desk.
ObjectRef inDesk(const ObjectRef& thing) {
    Ref<desk> table = isCalled(thing, {"schoolDesk"}) && thing->parent() ? thing->parent()->get<desk>() : nullptr;
    return table ? table->item : nullptr;
}

/// True if somebody is working or playing with it.
bool isTool(const ObjectRef& thing) {
    return thing && std::any_of(Main::chcc.begin(), Main::chcc.end(),
                                [&](const Ref<Character>& who) { return who && who->tempItem == thing; });
}

/// The thing in reach that can be carried. Things that are used in place don't count.
ObjectRef loose(const Moment& now) {
    const ObjectRef thing = now.thing(), found = inDesk(thing);
    if (found) return found;
    if (thing && thing == now.main.cookingFood) return nullptr;   // still cooking
    if (thing && thing == carrierOf(now.player)) return nullptr;  // nobody can lift the thing they ride on
    if (isTool(thing)) return nullptr;
    const bool rests = now.player.isSitdown || now.player.isSleep || now.player.isBath || isInBaths(now.player);
    const bool isAtHand = thing && (!rests || liesOnTableOf(now.player, *thing));
    return isAtHand && now.player.pickupItem >= 0 && isLoose(*thing) ? thing : nullptr;
}

/// Puts coins into the purse automatically.
void money(Moment& now) {
    const struct {
        const char* thing;
        int worth;
    } kinds[] = {{"Coin", 60}, {"Dollar_bag", 120}, {"Gold_bar", 180}};
    for (const auto& kind : kinds) {
        const ObjectRef thing = now.thing({kind.thing});
        if (!thing) continue;
        const int worth = kind.worth + randomInt(-5, 29);
        now.player.playSound(Main::se10);
        now.player.money += worth;
        now.player.pointText("+" + priceText(worth), 0xFFFF00);
        destroy(thing);
    }
}

/// True if the player faces a person beside the thing, and so means that person. A person who was called by the player
/// only has to be in view, since they soon leave again.
bool turnsToSomebody(Moment& now, const Object& thing) {
    const Ref<Character> other = now.listener();
    if (!other || !listensTo(*other, now.player)) return false;
    if (comesWhenCalled(*other, now.player)) return now.looksAt(*other);
    if (!faces(now.player, *other)) return false;
    const Object& body = now.player.object();
    const auto ahead = [&](vec3 place) {
        const vec3 way = place - body.position();
        return glm::dot(body.forward(), normalized({way.x, 0, way.z}));
    };
    return ahead(other->object().position()) > ahead(thing.position());
}

bool liesAtFeet(const Character& player, const Object& thing) {
    constexpr float knee = 0.5f;
    return thing.position().y - player.object().position().y < knee * sizeOf(player);
}

void putInDesk(Moment& now) {
    Character& player = now.player;
    const ObjectRef thing = player.holdItem, top = now.thing({"schoolDesk"});
    Ref<desk> table = top && top->parent() ? top->parent()->get<desk>() : nullptr;
    if (!thing || !table || table->item || player.isSitdown || player.isStateEat) return;
    if (Main::isBag(thing) || isCalled(thing, {"chair"}) || isBulky(thing) || turnsToSomebody(now, *top)) return;
    const std::string text =
        filled(words("(A)机の中に{thing}を入れる", "(A)Put {thing} in the desk"), {{"thing", thingName(thing)}});
    if (!now.offer(text)) return;
    emptyHand(player);
    table->item = thing;
    thing->setParent(table->object());
    thing->setLocalPose({0, 0.542f, -0.058f}, quat(1, 0, 0, 0));
}

void putInCart(Moment& now) {
    const ObjectRef thing = now.player.holdItem;
    const Ref<Cart> cart = thing && now.thing({"cart"}) ? now.thing()->get<Cart>() : nullptr;
    if (!cart || !fitsCart(*thing) || holderOf(now.thing()) || now.player.isStateEat) return;
    if (!now.offer(
            filled(words("(A)カートに{thing}を入れる", "(A)Put {thing} in the cart"), {{"thing", thingName(thing)}})))
        return;
    now.player.ItemDrop();
    cart->take(*thing);
}

/// Tells the player what a found thing is good for.
void giveHint(Character& player, const ObjectRef& thing) {
    const struct {
        std::string_view thing;
        std::string text;
    } hints[] = {
        {"syringe", words("薬液を注射器で吸えば5回注射できる", "You can inject 5 times after sucking a medicine")},
        {"medicine", medicineHint()},
        {"Cauldron", words("ゾンビ同級生を人間に戻せる", "You can restore the zombie classmates to humans")},
        {"Axe", words("斧なら這いずるゾンビを攻撃できる", "You can attack the crawler zombies with the axe")},
        {"Pistol", words("ピストルを渡せば同級生も戦う", "The classmates attack zombies if you give a pistol")},
        {"M4_Rifle", words("追加弾丸は売店で買えます", "Can buy spare bullets in the school store")},
        {"Mk98", words("スコープで遠くを狙撃できます", "Can use telescope")},
        {"ThrowingKnife", words("投げた後ひろって補充できる", "Can restock after throwing")},
        {"Worker_Helm", words("かぶると椅子や家具を動かせる", "Can move chairs and furniture with this helmet")}};
    if (Ref<Syringe> full = thing->get<Syringe>(); full && full->zansu)
        return player.showMessage(
            filled(words("'{medicine}'の注射器", "You can inject '{medicine}'"), {{"medicine", full->mname}}));
    for (const auto& hint : hints)
        if (thing->name() == hint.thing) player.showMessage(hint.text);
}

/// "(A)Pick up apple". Some things have other words.
std::string wordsFor(const ObjectRef& thing) {
    if (thing->name() == "Barricade") return words("(A)バリケードを運ぶ", "(A)carry Barricade");
    if (thing->name() == "cart") return words("(A)カートを使う", "(A)use cart ");
    std::string text = filled(words("(A){thing}を拾う", "(A)Pick up {thing}"), {{"thing", thingName(thing)}});
    return thing->name() == "chair" ? text + "\n" + words("(B)座る", "(B)Sit down") : text;
}

/// Kicks a small ball along in front of the feet.
void dribble(Moment& now) {
    const ObjectRef ball = now.thing({"sball"});
    if (!ball || now.player.holdItem || holderOf(ball) || !now.offer(wording("(A)ドリブル", "(A)dribble"))) return;
    now.player.takeInHand(ball);
    ball->setParent(now.player.object());
    ball->setLocalPose({0, 0.12f, 0.3f}, quat(1, 0, 0, 0));
}

/// Touching the mask calls a masked killer. The mask stays.
void touchMask(Moment& now) {
    constexpr int most = 5;
    const ObjectRef mask = now.thing({"JasonMask"});
    if (!mask || holderOf(mask) || now.main.JasonCount >= most) return;
    if (now.player.timer4 > 0) return now.end();  // one at a time
    if (!now.offer(wordsFor(mask), "")) return;
    now.player.timer4 = 5;
    now.main.start(now.main.spawnJason());
    const bool isOwnerDead = std::any_of(Main::chcc.begin(), Main::chcc.end(), [](const Ref<Character>& one) {
        return one && one->type == killer && one->isDead;
    });
    now.player.showMessage(isOwnerDead ? words("仮面は拾えない。別の誰かが取りに来る",
                                               "The mask won't come off the ground.\nSomebody else comes to fetch it")
                                       : words("仮面は拾えない。持ち主が取り返しに来る",
                                               "The mask won't come off the ground.\nIts owner is on the way to you"));
}

/// The owner of a school bag that lies or hangs there. Nobody if it is the player's own.
Ref<Character> ownerOf(const ObjectRef& bag) {
    for (const Ref<Character>& who : Main::chcc)
        if (who && who->myBag && who->myBag == bag && !isPlayer(*who)) return who;
    return nullptr;
}

/// True if the talk has ended but the last sentence is still shown: a press is then meant to continue the talk.
bool hearsLastWord(const Character& who, const Character& player) {
    return who.isCommunicate && who.lastCommunicateNo == player.no;
}

/// True if the hands hold a cart or a tray, which can't be put away.
bool handsAreFull(const Character& player) { return takesBothHands(player.holdItem) && !hangsOnBack(player.holdItem); }

void take(Moment& now) {
    Character& player = now.player;
    const ObjectRef thing = loose(now);
    if (!thing || holderOf(thing) || handsAreFull(player) || hasBurden(player) || player.isStateEat) return;
    const bool toBag = player.holdItem && Main::isBag(player.holdItem2);
    if (player.holdItem && player.holdItem2 && !toBag) return;
    if (thing->name() == "cart" && player.holdItem) return;  // it needs both hands
    // People put their bags down beside them, so the player means the person they face.
    const Ref<Character> other = now.other(), owner = Main::isBag(thing) ? ownerOf(thing) : nullptr;
    if (Main::isBag(thing) && other && faces(player, *other)) return;
    if ((inDesk(now.thing()) || liesAtFeet(player, *thing)) && turnsToSomebody(now, *now.thing())) return;
    constexpr double aPress = 3;  // seconds in which a press may still be meant for a person who has just got up
    if (owner && (timeNow() - player.addressedAt < aPress || hearsLastWord(*owner, player))) return;
    const std::string text = leaveB(player, wordsFor(thing)) + (owner ? "\n" + tag(*owner) : "");
    // The player may want to stand up instead.
    const char button = player.isSitdown ? now.suggest(text) : now.offer(text);
    if (button == 'B') {
        player.seat = takeSeat(player, thing);
        if (player.seat) settle(player, *thing);
        return;
    }
    if (!button) return;
    if (toBag && !now.main.canPickUpInventory())
        return player.showTalkText(words("カバンがいっぱい", "My bag is full"));
    pickUp(player, thing);
}

/// True for staff, officers and delinquents, who chase thieves.
bool pursuesThieves(const Character& who) { return Character::isTeacher(who.type) || isDelinquent(who.type); }

/// Steals from a person. If they would also listen, people.cpp shows both texts.
void steal(Moment& now) {
    const ObjectRef thing = loot(now);
    Ref<Character> holder = holderOf(thing);
    if (!thing || (now.other() == holder && listensTo(*holder, now.player))) return;
    if (now.offer(stealingLine(now.player, thing))) rob(now.player, thing);
}

void fillSyringe(Moment& now) {
    Character& player = now.player;
    const ObjectRef bottle = now.thing({"medicine"});
    const Ref<Medicine> medicine = bottle ? bottle->get<Medicine>() : nullptr;
    const Ref<Syringe> syringe = now.held({"syringe"}) ? player.holdItem->get<Syringe>() : nullptr;
    if (!medicine || !syringe) return;
    const std::string name = medicine->name;
    if (!now.offer(filled(words("(A){medicine}を吸う", "(A)Suck {medicine}"), {{"medicine", name}}))) return;
    syringe->fill(*medicine);
    player.showTalkText(
        filled(words("{medicine}を吸った", "I sucked {medicine}\nwith my syringe"), {{"medicine", name}}));
    destroy(bottle);
}

constexpr Action all[] = {money, putInDesk, putInCart, fillSyringe, dribble, touchMask, take}, fromOthers[] = {steal};
}  // namespace

const Actions actions::pickUps = all, actions::thefts = fromOthers;

void pickUp(Character& player, const ObjectRef& thing) {
    player.start(player.itemPickup(thing));
    if (Ref<magic> wand = thing->get<magic>(); wand && wand->type == magic::blades) player.start(bladeWorks(player));
    giveHint(player, thing);
}

std::string pickUpLine(const ObjectRef& thing) { return wordsFor(thing); }

ObjectRef onTableBefore(const Object& seat) {
    constexpr vec3 middle(0, 0.9f, 0.75f), size(0.7f, 0.5f, 0.7f);
    for (const Ref<Collider>& one : touchingBox(seat.toWorld(middle), size, seat.rotation(), seesItems)) {
        const ObjectRef thing = one->object();
        if (itemCode(thing->name().text()) >= 0 && isLoose(*thing) && !thing->parent() && !isTool(thing)) return thing;
    }
    return nullptr;
}

ObjectRef loot(Moment& now) {
    const Character& player = now.player;
    const ObjectRef thing = loose(now);
    Ref<Character> holder = thing && !player.holdItem ? holderOf(thing) : nullptr;
    if (!holder || holder == &player || holder->isDead || staysWithOwner(thing)) return nullptr;
    if (!faces(player, *holder)) return nullptr;  // in a queue everybody holds something
    const bool isFriend = comesAlong(*holder, player) || holder->lover == player.no;
    return isPresent(thing) || isFriend ? nullptr : thing;
}

std::string stealingLine(const Character& player, const ObjectRef& thing) {
    std::string line = filled(words("(B){thing}を盗む", "(B)Steal {thing}"), {{"thing", thingName(thing)}});
    if (listensTo(*holderOf(thing), player)) line[line.find("(B)") + 1] = 'R';
    return line;
}

void rob(Character& player, const ObjectRef& thing) {
    Character& holder = *holderOf(thing);
    holder.exclaim(words("ゆるせない！", "I'll never forgive you"));
    constexpr int firstWeapon = 100;  // items below this number are sweets, drinks and the like
    if (player.pickupItem < firstWeapon || Character::isFoods(thing))
        player.main->SetMissionComplete(mission::stealFood);
    holder.sendEval0(player.no, -30);
    holder.LookAtNow(player.no);
    player.takeInHand(thing);
    if (player.main->isHat(thing->name().text())) holder.hatNo = 0;
    if (Main::isNekoMimi(thing->name().text())) holder.nekoMimi = 0;
    if (pursuesThieves(holder)) giveChase(holder, {.murderNo = player.no, .captureReason = reason::theft});
}
