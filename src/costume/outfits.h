// Outfits that code asks for by name. All others are chosen by players, by chance and by the tables.
#pragma once

class Character;

/// Values of `Character::cosNo` on the ordinary bodies.
namespace girls {
enum : int {
    anyBathingSuit = -1,  ///< of a body that is made with its clothes
    suit = 2,             ///< of the staff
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
};
}
namespace boys {
enum : int { swimmingTrunks = 1, jersey = 2, robe = 5, lecturersSuit = 11 };
}

/// The slimmer of the two bodies that all ordinary outfits fit: some have another number for it.
inline bool isSlimBuild(int model) { return model == 1; }
/// Has somebody on what one swims in?
bool isSwimwear(const Character& who);
/// Each girl has her own.
int summerUniform(int slot);
