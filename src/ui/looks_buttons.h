// The player's looks, a step each; the title and the settings both have buttons for them.
#pragma once
#include <string>

class Character;
class Main;

/// The one after or before what is on. What one bathes or sleeps in is offered only where it is worn.
int nextOutfit(const Main& main, const Character& player, int by);
/// Chooses the next outfit, which is worn as soon as the looks are shown; that leaves the day's outfit as it was.
void chooseOutfit(Main& main, Character& player, int by);
void stepOutfit(Main& main, Character& player, int by);
void stepHairStyle(Main& main, Character& player, int by);
void stepHairColor(Main& main, Character& player);
void stepEyeColor(Main& main, Character& player);
void stepGlasses(Main& main, Character& player);
/// Puts on a thing of the wardrobe, or takes it off, and remembers that.
void putOn(Main& main, int item);
/// Shows what the player's numbers say now.
void refreshLooks(Main& main);
/// What the title calls a body.
std::string bodyName(int sex, int model);
/// The settings' page of looks is open, and leaves room for the person.
bool choosesLooks();
