#include "npc/activities.h"

#include "character/character.h"

// Activities that only this table starts. Each is defined with its subject, and declared here instead of in a header.
Routine<> eatOut(Character& who);
Routine<> serveTables(Character& who);
Routine<> visitStand(Character& who);
Routine<> serveStands(Character& who);
Routine<> eatAtBuffet(Character& who);
Routine<> mindBuffet(Character& who);
Routine<> visitSalon(Character& who);
Routine<> visitClothesShop(Character& who);
Routine<> takeHealthCheck(Character& who);
Routine<> attendAssembly(Character& who);
Routine<> attendGraduation(Character& who);
Routine<> attendShow(Character& who);
Routine<> waitForBusToSea(Character& who);
Routine<> waitForBusHome(Character& who);
Routine<> strollAboard(Character& who);
Routine<> spendDayAtBeach(Character& who);
Routine<> visitShrine(Character& who);
Routine<> visitHotSpring(Character& who);
Routine<> visitAmusementPark(Character& who);
Routine<> waitForRopeway(Character& who);
Routine<> skiDown(Character& who);
Routine<> hangAbout(Character& who);
Routine<> hideInBox(Character& who);
Routine<> receiveVisitors(Character& who);

namespace {
/// The routine of each activity. People whose row has no routine get free time instead.
ActivityRow rows[] = {
    {st::freetime, &Character::stateFreeTime, inAnyOutfit},
    {st::escape, &Character::stateEscape, isEmergency},
    {st::escape2, &Character::stateEscape2, isEmergency},
    {st::gotoAccident, &Character::stateGotoAccident, isEmergency},
    {st::gotoCapture, &Character::stateGotoCapture, isEmergency},
    {st::gotoLocker, &Character::stateLocker, beforeMeals | inAnyOutfit},
    {st::gotoLocker2, &Character::stateLocker2, beforeMeals | inAnyOutfit},
    {st::gotoGate, &Character::stateGotoGate, beforeMeals},
    {st::gotoGate2, &Character::stateGotoGate2, beforeMeals},
    {st::toTennisClub, &Character::stateTennisClub},
    {st::toSwimmingClub, &Character::stateSwimmingClub, inAnyOutfit},
    {st::gotoClassRoom, &Character::stateGotoClassRoom, inAnyOutfit},
    {st::gotoSchool, &Character::stateGotoSchool},
    {st::afterSchool, &Character::stateAfterSchool},
    {st::gotoShop, &Character::stateGotoShop, beforeMeals},
    {st::actToilet, &Character::stateGotoToilet, beforeMeals | inAnyOutfit},
    {st::FollowMe, &Character::stateFollowMe, plansWay | inAnyOutfit},
    {st::Call, &Character::stateCall, plansWay | inAnyOutfit},
    {st::zombie, &Character::stateZombie, inAnyOutfit},
    {st::toGameClub, &Character::stateGameClub},
    {st::home, &Character::stateHome},
    {st::toKarateClub, &Character::statekarateClub},
    {st::gotoShop2, &Character::stateGotoShop2, beforeMeals},
    {st::attack, &Character::stateAttack, inAnyOutfit},
    {st::toBaskeClub, &Character::stateBaskeClub},
    {st::allSchoolMeetings, attendAssembly},
    {st::physicalMeasure, takeHealthCheck, inAnyOutfit},
    {st::home2, &Character::stateHome2},
    {st::cafe, eatOut, beforeMeals},
    {st::cafeMaid, serveTables},
    {st::zombie2, &Character::stateZombie2, inAnyOutfit},
    {st::mensToilet, &Character::stateMensToilet, beforeMeals | inAnyOutfit},
    {st::library, &Character::stateLibrary},
    {st::council, &Character::stateCouncil},
    {st::sea, spendDayAtBeach, isOuting},
    {st::bad, hangAbout},
    {st::reimu, receiveVisitors},
    {st::toMusicClub, &Character::stateMusicClub},
    {st::toSoccerClub, &Character::stateSoccerClub},
    {st::toCookingClub, &Character::stateCookingClub},
    {st::toGardeningClub, &Character::stateGardeningClub},
    {st::basement, &Character::stateBasement, inAnyOutfit},
    {st::catchball, &Character::stateCatchBall, inAnyOutfit},
    {st::inBox, hideInBox},
    {st::cleanSchool, &Character::stateCleanSchool},
    {st::toBaseBallClub, &Character::stateBaseBallClub},
    {st::shrine, visitShrine, isOuting},
    {st::sadouClub, &Character::stateSadouClub},
    {st::barber, visitSalon},
    {st::clothes, visitClothesShop},
    {st::mobile, strollAboard, beforeMeals},
    {st::busStop1, waitForBusToSea, isOuting},
    {st::busStop2, waitForBusHome},
    {st::liftStop1, waitForRopeway, isOuting},
    {st::ski, skiDown},
    {st::gotoPrison, &Character::stateGotoPrison, isEmergency},
    {st::live, attendShow, beforeMeals},
    {st::StandStore, visitStand, beforeMeals},
    {st::StandStoreClerk, serveStands},
    {st::jason, &Character::stateJason, inAnyOutfit},
    {st::amusument, visitAmusementPark, isOuting},
    {st::onsen, visitHotSpring, isOuting},
    {st::graduation, attendGraduation},
    {st::buffets, eatAtBuffet, isOuting | beforeMeals},
    {st::buffetsMaid, mindBuffet},
};
}  // namespace

ActivityRow* activity(int state) {
    for (ActivityRow& row : rows)
        if (row.state == state) return &row;
    return nullptr;
}

bool hasTrait(int state, ActivityTrait trait) {
    const ActivityRow* row = activity(state);
    return row && (row->traits & trait);
}

bool outlastsBells(int state) { return state != st::escape2 && hasTrait(state, isEmergency); }
