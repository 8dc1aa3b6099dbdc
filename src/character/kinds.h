// The kinds of people, and the clubs and offices they hold.
#pragma once

/// Values of `Character::type`. Staff are 1 to 5; school people are below 40.
enum CharaType : int {
    student = 0,       ///< Student of one of the six classes (also the player)
    classTeacher = 1,  ///< Class teacher
    clerk = 2,         ///< School-store clerk
    principal = 3,     ///< Principal
    nurse = 4,         ///< School nurse (wears hat 19)
    lecturer = 5,      ///< Lecturer
    crowd = 40,        ///< Townsperson (wanders in free time)
    crowd2 = 41,       ///< Townsperson (walks to the first town point Main::points in free time)
    standClerk = 42,   ///< Clerk of the stand stores
    killer = 43,       ///< Masked killer (starts with killerFlag)
    hairdresser = 44,  ///< Hairdresser of the salon
    sakura = 45,       ///< Armed officer
    badGirl = 46,      ///< Delinquent girl
    naoko = 47,        ///< Cafe clerk; slot 68 runs the clothes shop
    badBoy = 48,       ///< Delinquent boy
    reimu = 49,        ///< Shrine girl who sells the lottery
    zombie = 50,       ///< Zombie (starts with zomFlag)
    zombieGirl = 54,   ///< Zombie girl (starts with zomFlag)
};

/// Values of `Character::clubNo`. Those from 100 on are offices.
enum ClubCode : int {
    noClub = 0,
    tennisClub = 1,
    swimmingClub = 2,
    gameClub = 3,
    karateClub = 4,
    basketClub = 5,
    gardeningClub = 6,
    musicClub = 7,
    cookingClub = 8,
    soccerClub = 9,
    sadohClub = 10,
    president = 100,
    secretary = 101,
    treasurer = 102,
    librarian = 103,
    safetyCommittee = 110,
};

/// Class teachers, clerk, principal, nurse and lecturer.
inline bool isStaff(int type) { return type >= classTeacher && type <= lecturer; }
/// Students and staff.
inline bool isOfSchool(int type) { return type <= lecturer; }
inline bool isDelinquent(int type) { return type == badGirl || type == badBoy; }
/// Delinquents and boys, who hit back.
inline bool isRowdy(int type, int sex) { return isDelinquent(type) || (type == student && sex == 1); }
/// Members of the council who keep order.
inline bool keepsOrder(int club) { return club == president || club == safetyCommittee; }
/// Zombies from the start. People who were bitten, injected or fed can be cured.
inline bool isBornZombie(int type) { return type == zombie || type == zombieGirl; }
/// Council members, who wear an armband.
inline bool isInCouncil(int club) { return club >= president && club != librarian; }

/// Values of `Character::model`, the bodies of girls and women. Boys and men have one.
namespace build {
enum : int {
    usual = 0,
    slim = 1,
    cafeClerk = 2,
    officer = 3,
    usualInDress = 4,  ///< the first two bodies in a dress that is part of the mesh
    slimInDress = 5,
    summerSailor = 6,
    winterSailor = 7,
};
}
/// All ordinary outfits fit this body.
inline bool takesOutfits(int model) { return model <= build::slim; }
/// Each piece of clothing is a separate part.
inline bool wearsParts(int model) { return model == build::cafeClerk || model == build::officer; }
/// The dress is part of the body, as for a yukata. Other clothes need another body.
inline bool hasOwnDress(int model) { return model >= build::usualInDress; }
