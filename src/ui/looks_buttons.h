// Steps through the player's looks. The title and the settings have buttons for them.
#pragma once
#include <string>

class Character;
class Main;

/// The next or previous outfit. Swimwear and nightwear are only offered where they can be worn.
int nextOutfit(const Main& main, const Character& player, int by);
/// Selects the next outfit. It is put on when the looks are refreshed, and the day's outfit stays the same.
void chooseOutfit(Main& main, Character& player, int by);
void stepOutfit(Main& main, Character& player, int by);
void stepHairStyle(Main& main, Character& player, int by);
void stepHairColor(Main& main, Character& player);
void stepEyeColor(Main& main, Character& player);
void stepGlasses(Main& main, Character& player);
/// Puts on a wardrobe item or takes it off, and stores that.
void putOn(Main& main, int item);
/// Updates the player's body and clothes from the stored numbers.
void refreshLooks(Main& main);
/// The name of a body at the title.
std::string bodyName(int sex, int model);
/// True while the settings' page for looks is open, which leaves room for the player beside it.
bool choosesLooks();
