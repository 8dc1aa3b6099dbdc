// What is still missing: calls that the game already makes, each with a result that does no harm. Whoever builds the
// real thing deletes its line; the game is done when this file is gone.
#include "character/character.h"
#include "core/main_manager.h"
#include "services/videos.h"
#include "world/card_game.h"
#include "world/traffic.h"

// --- core/
void Main::setSnow(float) {}
void Main::LightOn() {}
void Main::LightOff() {}
Routine<> Main::makeSnow() { co_return; }
void Main::Sunny() {}
void Main::Rainny() {}
void Main::ThunderStorm() {}
void Main::NextDay() {}
void Main::lunchTime() {}
void Main::ClubTime() {}
void Main::AfterSchool() {}
void Main::holiday() {}
void Main::Graduation() {}
bool Main::canChangeEventNPC(int) const { return false; }

// --- costume/
void Main::hairColorEditSetup() {}
void Main::clothColorEditSetup() {}
void Main::hairColorEditShow() {}
void Main::clothColorEditShow() {}
void Main::hairColorEditWindowButtonClick(int) {}
void Main::clothColorEditWindowButtonClick(int) {}
void Main::setLockItems(int) {}

// --- ui/
void Main::chatButtonClick(int) {}
void Main::ghostButtonClick(int) {}
void Main::openChat() {}
void Main::openGhosts() {}
void Main::callContact(int) {}
void Main::showTimeline(int) {}
void Main::deleteContact(int) {}
void Main::loadMission() {}
void Main::setMissionLang() {}

// --- services/
void Main::loadRecords() {}
void Main::envCopy() {}
void Main::envSave() {}
void Main::playSave(int) {}
void Main::playLoad(int) {}
void Main::chatOff() {}
void Main::webBuyKuji(const std::string&) {}
void AdsScript::onCreate() {}
bool AdsScript::ready(const std::string&) { return true; }
void AdsScript::ShowAd() {}
void AdsScript::ShowRewardedAd(int) {}
Routine<> Main::ChatUpdate() { co_return; }
Routine<> Main::UserUpdate() { co_return; }
Routine<> Main::CmdUpdate() { co_return; }

// --- world/
void Main::loadKagu() {}
void Main::arrangeKagu() {}
void CarAI::makeCars() {}
void trump::endGame() {}

// --- character/
bool Character::isAnime(std::string_view) const { return false; }
bool Character::inSeaWater(int) const { return false; }
void Character::personalSpace() {}

// --- npc/
void Character::newGoal() {}
void Character::newGoal0(int, ObjectRef) {}

// --- player/
void Character::drive() {}
void Character::getOffMobile() {}
void Character::zombieControl() {}
void Character::playerStatusUpdate() {}
void Character::information(int) {}
void Character::GameOver() {}

// --- social/
void Main::talkWindowButtonClick(int) {}
void Character::informationUpdate() {}
void Character::sendEval0(int, float) {}
void Character::loverComeOn() {}

// --- items/
void Character::itemEquipRightHand(ObjectRef) {}
void Character::itemEquipTorso(ObjectRef ob) { ob->setLocalPosition({0, 1.05f, -0.17f}); }
void Character::playerRightHandSetJoint() {}
bool Character::isSwingWeapon() const { return false; }

// --- combat/
void Character::ZombieModeCheck() {}
void Character::clearMurderNo(int) {}
void Character::AimWeaponOff() {}
bool Character::isPistol() const { return false; }
void Character::killedVoice() {}

// --- town/
Routine<> Character::statePee() { co_return; }
