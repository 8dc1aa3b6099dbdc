// Outfits that the code needs by name. All others are chosen by players, at random or in tables.
#pragma once

class Character;

/// Values of `Character::cosNo` on the ordinary bodies.
namespace girls {
enum : int {
    // For bodies that include their clothes.
    anyPajamas = -2,
    anyBathingSuit = -1,
    summerUniform = 1,
    suit = 2,  ///< for the staff
    swimsuit = 3,
    robe = 4,
    gymSuit = 5,
    pajamas = 6,  ///< worn at home; `cosNo` keeps the outfit of the day
    townClothes = 7,
    karateSuit = 11,
    nursesCoat = 12,
    bathingSuit = 32,      ///< the first one for the beach and baths
    lastBathingSuit = 35,  ///< the last one; the slim build has only the first
    delinquents = 41,
    slimDelinquents = 38,  ///< delinquents on the slim build, where some outfits have another number
};
}
namespace boys {
enum : int { swimmingTrunks = 1, jersey = 2, robe = 5, summerUniform = 6, lecturersSuit = 11 };
}
/// Values of `Character::cosNo` on bodies that include a dress.
namespace dresses {
enum : int { punk, maid, miko, lolita, yukata, onePiece };
}
/// The number of dresses that a body model has. The next number is its school uniform. 0 for models without dresses.
int dressesOf(int model);
/// Replaces a body that includes a dress by the ordinary one, on which all outfits can be worn.
void leaveOwnDress(Character& who);

/// True if this person's body has the outfit, and the device doesn't hide it.
bool hasOutfit(const Character& who, int outfit);

/// Puts on everything that the numbers of a person's looks say, from the hat to the shoes.
void dressAnew(Character& who);
/// Changes only the clothes, and only for now: `cosNo` keeps the outfit of the day.
void changeInto(Character& who, int outfit);
void wearDayClothes(Character& who);
int pajamasFor(const Character& girl);  ///< the number of her pajamas
int gymSuitFor(const Character& who);

/// Does this person wear the staff's suit or the nurse's coat? Officers and clerks have nothing else.
bool isDressedAsGrownUp(const Character& who);
/// Does this person wear swimwear?
bool isSwimwear(const Character& who);
/// Changes only the shoes, to the ones for indoors or outdoors. The clothes stay as dirty as they are.
void fitShoes(Character& who);
/// The number of a girl's summer uniform, which depends on her slot in the cast.
int summerUniform(int slot);
