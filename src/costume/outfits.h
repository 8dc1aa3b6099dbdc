// Outfits that code asks for by name. All others are chosen by players, by chance and by the tables.
#pragma once

class Character;

/// Values of `Character::cosNo` on the ordinary bodies.
namespace girls {
enum : int {
    // Of a body that is made with its clothes.
    anyPajamas = -2,
    anyBathingSuit = -1,
    summerUniform = 1,
    suit = 2,  ///< of the staff
    swimsuit = 3,
    robe = 4,
    gymSuit = 5,
    pajamas = 6,  ///< at home; `cosNo` remembers the day's outfit
    townClothes = 7,
    karateSuit = 11,
    nursesCoat = 12,
    bathingSuit = 32,      ///< the first of those for beach and baths ...
    lastBathingSuit = 35,  ///< ... of which the second build has one only
    delinquents = 41,
    slimDelinquents = 38,  ///< delinquents on the slim build, where some outfits have another number
};
}
namespace boys {
enum : int { swimmingTrunks = 1, jersey = 2, robe = 5, summerUniform = 6, lecturersSuit = 11 };
}
/// On bodies that are made with what they wear.
namespace dresses {
enum : int { punk, maid, miko, lolita, yukata, onePiece };
}
/// So many of these a body has; the next number is its school uniform. 0 for bodies that are made otherwise.
int dressesOf(int model);

/// All that somebody wears and looks like, as its numbers say.
void dressAnew(Character& who);
/// Clothes alone, for now: `cosNo` still says what it wears by day.
void changeInto(Character& who, int outfit);
void wearDayClothes(Character& who);
int pajamasFor(const Character& girl);  ///< the number of hers
int gymSuitFor(const Character& who);

/// In the staff's suit or the nurse's coat; an officer's and a clerk's body have nothing else.
bool isDressedAsGrownUp(const Character& who);
/// Has somebody on what one swims in?
bool isSwimwear(const Character& who);
/// The shoes for where somebody is now; all else stays as it is, and as dirty.
void fitShoes(Character& who);
/// Each girl has her own.
int summerUniform(int slot);
