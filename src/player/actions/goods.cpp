// Buying articles that lie in shops: paid at once, and taken into the hand.
#include "town/goods.h"
#include "character/everybody.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "items/medicines.h"
#include "player/actions/actions.h"
#include "player/steering.h"
#include "town/errands.h"
#include "town/furniture.h"
#include "town/purse.h"
#include "ui/missions.h"
#include "world/animals/drone.h"
#include "world/markers.h"
#include "world/props.h"

namespace {
bool isForClothes(std::string_view thing) { return isOneOf(thing, {"ClothTicket", "ClothUndoTicket"}); }

/// Slot of the person who sells this thing: the hairdresser, the clothes clerk or the shop's clerk.
int sellerOf(const Character& player, const std::string& thing) {
    if (isOneOf(thing, {"HairTicket", "HairUndoTicket"})) return player.main->barber2;
    if (isForClothes(thing) || player.main->isHat(thing)) return player.main->clothes2;
    constexpr float sameShop = 12;
    const bool isAtSchool =
        player.shop && glm::distance(player.shop->position(), player.object().position()) < sameShop;
    return isAtSchool ? Main::shopperNo : Main::shopperNo2;
}

/// Creates the bought thing. Nothing for articles that have no use yet.
ObjectRef handOver(const buy& good) {
    const std::string kind = good.itemName.starts_with("FireWorks") ? "FireWorks" : good.itemName;
    for (const char* folder : {"", "foods/", "hats/", "flowers/", "kagu/"}) {
        if (!modelExists(folder + kind)) continue;
        const ObjectRef thing = create(folder + kind);
        if (Ref<FireWorks> rocket = thing->get<FireWorks>())
            rocket->type = good.itemName == kind ? 1 : good.itemName.back() - '0';
        if (Ref<Ticket> ticket = thing->get<Ticket>()) ticket->no = good.no;
        if (Ref<Medicine> bottle = thing->get<Medicine>()) {
            bottle->no = good.no;
            bottle->updateName();
        }
        return thing;
    }
    return nullptr;
}

/// Tells the player how to use the thing, if that isn't obvious.
void explain(Character& player, const std::string& thing) {
    const struct {
        std::string_view thing;
        std::string text;
    } lines[] = {
        {"HairTicket", words("渡すと美容院に行くよ", "give the ticket\nthey go to \nthe hair saloon")},
        {"HairUndoTicket", words("渡すと髪型元に戻るよ", "give the ticket\ntheir hair style undo")},
        {"ClothTicket", words("渡すと洋服屋に行くよ", "give the ticket\nthey go to \nthe clothes store")},
        {"ClothUndoTicket", words("渡すと服装が元に戻るよ", "give the ticket\ntheir clothes undo")},
        {"FireWorks", words("落とすと5秒後に\n花火打ち上げ", "After dropping \nfireWorks launch\n in 5 seconds")}};
    for (const auto& line : lines)
        if (thing == line.thing) player.showTalkText(line.text);
    if (isOneOf(thing, {"HairTicket", "HairUndoTicket"}))
        player.showMessage(words("自分で使うなら、鏡の前の椅子へ", "For yourself: take a chair before a mirror"));
    if (isForClothes(thing) && takesOutfits(player.model))
        player.showMessage(words("自分で使うなら、試着室へ", "For yourself: go to the fitting cabin"));
    if (thing == "medicine") player.showMessage(medicineHint());
}

bool isDrone(const buy& good) { return good.itemName == "droneBunny"; }

/// Pays and takes the article into the hand. A drone flies along instead.
void take(Character& player, const Object& thing) {
    const buy& good = *thing.get<buy>();
    const vec3 aside(randomFloat(-1, 1), 0, randomFloat(-1, 1));
    const ObjectRef bought = isDrone(good) ? create("drone", player.object().position() + aside) : handOver(good);
    if (!bought) return;
    payAloud(player, good.price);
    if (isDrone(good)) {
        bought->add<drone>();
    } else if (thing.tag() == "Kagu") {
        carryFurniture(player, bought);
        player.main->addKagu(bought);
    } else {
        player.takeInHand(bought);
    }
    explain(player, bought->name());
    payClerk(player, sellerOf(player, good.itemName), bought, good.price);
}

/// Sells a drone, even if the hands are full.
void droneForSale(Moment& now) {
    const ObjectRef thing = now.thing({"item"});
    const Ref<buy> good = thing ? thing->get<buy>() : nullptr;
    if (!good || !isDrone(*good)) return;
    if (now.player.money < good->price) return now.refuse(tooPoor(good->price));
    if (now.offer(good->offer(), Main::se11)) take(now.player, *thing);
}

void good(Moment& now) {
    Character& player = now.player;
    const ObjectRef thing = now.thing({"item"});
    const Ref<buy> good = thing ? thing->get<buy>() : nullptr;
    if (!good || isDrone(*good) || good->itemName == "bullets") return;
    if (player.holdItem) return void(now.askForFreeHand(good->name(), good->price));
    if (player.money < good->price) return now.refuse(capital(good->name()) + "\n" + tooPoor(good->price));
    const bool isFurniture = thing->tag() == "Kagu";
    const int room = furnitureLimit - now.main.MovableKaguCount;
    if (isFurniture && room <= 0)
        return now.refuse(wording("上限まで家具を持っているので\n買えません", "you have furniture\nup to the limit."));
    std::string text = good->offer();
    if (isFurniture) text += filled(words("\n残り{room}個", "\nup to {room}"), {{"room", std::to_string(room)}});
    if (isForClothes(good->itemName) && !takesOutfits(player.model))
        text += "\n" + words("この体型では着られない", "It doesn't fit your own body");
    if (now.offer(text, Main::se11)) take(player, *thing);
}

/// Steps back from the middle of the machine, which leaves room to bend down for the capsule.
Routine<> stepBack(Character& player, vec3 middle) {
    constexpr float room = 1.2f, pace = 1.2f;
    for (float left = room - flatDistance(player.object().position(), middle); left > 0; left -= pace * frameTime) {
        slide(player, player.object().forward() * -pace * frameTime);
        co_await nextFrame();
    }
}

/// Sells a toy in a capsule from the machine.
void capsule(Moment& now) {
    constexpr int price = 200;
    Character& player = now.player;
    const ObjectRef machine = now.thing({"Gachapon"});
    if (!machine) return;
    if (player.money < price) return now.refuse(tooPoor(price));
    if (!now.offer(words("(A)ガチャを回す", "(A)roll a gacha") + priceBehind(price), Main::se47)) return;
    payAloud(player, price);
    const ObjectRef ball = create(anyOf<const char*>({"Ball_blue", "Ball_red", "Ball_yellow"}));
    ball->rename("GachaBall");
    // Drops between the machine and the player's feet.
    const Ref<Collider> box = machine->get<Collider>();
    const vec3 middle = box ? machine->toWorld(vec3(box->centre.x, 0, box->centre.z)) : machine->position();
    player.start(stepBack(player, middle));
    const vec3 way = player.object().position() - middle, out = normalized({way.x, 0, way.z});
    ball->setPosition(middle + vec3(0, 0.2f, 0) + out * 0.36f);
    if (Ref<Body> body = ball->get<Body>()) body->push(machine->right() * randomFloat(-0.1f, 0.1f));
}

/// Puts a cat's tail on or takes it off.
void tail(Moment& now) {
    if (now.thing({"tail"}) && now.offer(wording("(A)しっぽ", "(A)tail"))) now.main.removeOrSetAcce("CatTail");
}

constexpr Action all[] = {droneForSale, good, capsule, tail};
}  // namespace

const Actions actions::goods = all;

ObjectRef goodBehindCounter(const Character& player) {
    constexpr vec3 shelf(0, 1.2f, 2.1f), size(0.9f, 1, 1.4f);
    const Object& body = player.object();
    ObjectRef found;
    float nearest = size.x;
    for (const Ref<Collider>& one : touchingBox(body.toWorld(shelf), size, body.rotation(), seesItems)) {
        const float aside = std::abs(body.toLocal(one->object().position()).x);
        if (aside >= nearest || !one->object().get<buy>()) continue;
        found = one->object();
        nearest = aside;
    }
    return found;
}

void payClerk(const Character& player, int clerksNo, const ObjectRef& bought, int price) {
    if (clerksNo == Main::shopperNo && isMeal(bought)) player.main->SetMissionComplete(mission::buySnack);
    constexpr float withinEarshot = 15;
    const Ref<Character> clerk = person(clerksNo);
    if (!isHere(clerk)) return;
    clerk->money += price;
    if (apart(*clerk, player) > withinEarshot) return;
    clerk->LookAtNow(player.no);
    if (clerk->anim) clerk->anim->trigger("Greet");
    clerk->showTalkText(words("ありがとう", "Thanks"));
    clerk->smileSakura();
}

void buyFromClerk(Character& player, const Object& thing) {
    const int price = thing.get<buy>()->price;
    if (player.money < price) return player.showTalkText(tooPoor(price));
    player.playSound(Main::se11);
    take(player, thing);
}
