// Decides which outfit is worn where. Swimwear, bathrobes and pajamas are worn at the beach, the pool, the hot spring,
// and at home while nobody visits. Everywhere else people wear their day clothes, however they got there: on foot, on a
// ride, by "Go", or from a saved game. People who are dead, carried, tied up or frozen wear day clothes everywhere. The
// number of their outfit stays the same.
#pragma once

class Character;

/// Is this outfit swimwear, a bathrobe or pajamas? What a number means depends on the person's body.
bool isForBathOrBed(const Character& who, int outfit);
bool wearsForBathOrBed(const Character& who);
/// The outfit a person wears here instead of the given one. Mostly it's the same, unless their body hasn't got it.
int outfitHere(const Character& who, int outfit);
/// Changes a person back into their day clothes once they have left such a place.
void dressForPlace(Character& who);
