// Prices and payment. Prices are stored in cents, which count as yen in Japanese.
#pragma once
#include <string>

class Character;

constexpr int mealPrice = 150;   ///< in the cafe and the burger shop
constexpr int snackPrice = 120;  ///< in the stores, at the machines and the stands

/// Range of what the player earns for each sweet sold at a stand.
constexpr int leastForSweets = 150, mostForSweets = 299;

/// "$1.80", "180円", "$100".
std::string priceText(int price);
/// A price to put after a name: " ($1.80)".
std::string priceBehind(int price);
/// Takes the money. False, with nothing taken, if there is too little.
bool pay(Character& who, int price);
/// Takes the money and shows the price rising above the payer's head.
void payAloud(Character& who, int price);
/// The price of a thing, and a hint to free the hand first.
std::string freeYourHand(const std::string& thing, int price);
/// The reason why somebody can't buy: "Not enough money($1.80)".
std::string tooPoor(int price);
