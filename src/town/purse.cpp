#include "town/purse.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "ui/texts.h"

namespace {
std::string dollars(int price) {
    std::string text = std::to_string(price / 100);
    if (const int rest = price % 100) text += (rest < 10 ? ".0" : ".") + std::to_string(rest);
    return "$" + text;
}
std::string yen(int price) { return std::to_string(price) + "円"; }
}  // namespace

std::string priceText(int price) { return words(yen(price), dollars(price)); }

std::string priceBehind(int price) { return filled(words("({price})", " ({price})"), {{"price", priceText(price)}}); }

bool pay(Character& who, int price) {
    if (who.money < price) return false;
    who.money -= price;
    return true;
}

void payAloud(Character& who, int price) {
    pay(who, price);
    who.pointText("-" + priceText(price), 0xFF0000);
}

std::string tooPoor(int price) {
    return filled(words("お金が足りない({price})", "Not enough money({price})"), {{"price", priceText(price)}});
}

std::string freeYourHand(const std::string& thing, int price) {
    return filled(words("{thing} {price}\n買うには手を空けて", "{thing} {price}\nFree your hand to buy it"),
                  {{"thing", capital(thing)}, {"price", priceText(price)}});
}
