// Swimwear for people whose model includes their clothes: officers, cafe staff, and people in a dress from the title
// menu. `costumeEyeChange` puts their usual clothes back on.
#pragma once

class Character;

/// Changes a person into swimwear. False for all other people: they have outfits for it.
bool putOnBathingSuit(Character& who);
/// Does this person change before bathing? Pupils, school staff, officers and cafe staff do. Others go into the sea in
/// their clothes.
bool changesToBathe(const Character& who);
