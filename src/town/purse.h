// Prices, and paying them. A price is kept in hundredths of a dollar, which are yen in Japanese.
#pragma once
#include <string>

class Character;

constexpr int mealPrice = 150;   ///< in the cafe and the burger shop
constexpr int snackPrice = 120;  ///< in the stores, at the machines and the stands

/// What the player earns with each that it sells at a stand.
constexpr int leastForSweets = 150, mostForSweets = 299;

/// "$1.80", "180円", "$100".
std::string priceText(int price);
/// A price behind what it buys: " ($1.80)".
std::string priceBehind(int price);
/// Takes the money; false, and nothing happens, when there is too little.
bool pay(Character& who, int price);
/// Takes the money, and the price rises over the head of who paid.
void payAloud(Character& who, int price);
/// What it costs, for somebody whose hand is full.
std::string freeYourHand(const std::string& thing, int price);
/// Why somebody buys nothing: "Not enough money($1.80)".
std::string tooPoor(int price);
