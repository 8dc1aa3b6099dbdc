// What is still missing: calls that the game already makes, each with a result that does no harm. Whoever builds the
// real thing deletes its line; the game is done when this file is gone.
#include "character/character.h"
#include "core/main_manager.h"
#include "world/card_game.h"
#include "world/traffic.h"

// --- core/
void Main::setSnow(float) {}
void Main::LightOn() {}
void Main::LightOff() {}

// --- costume/
void Main::setLockItems(int) {}
void Main::setOutline() {}
void Main::hairColorEditSetup() {}
void Main::clothColorEditSetup() {}

// --- ui/
void Main::onButtonClick(int, int) {}
void Main::setupEnglish() {}
void Main::setupJapanese() {}
void Main::setButton() {}
void Main::loadMission() {}

// --- services/
Routine<> Main::ChatUpdate() { co_return; }
Routine<> Main::UserUpdate() { co_return; }
Routine<> Main::CmdUpdate() { co_return; }

// --- world/
void Main::loadKagu() {}
void CarAI::makeCars() {}
void trump::endGame() {}

// --- npc/
void Character::newGoal() {}

// --- player/
void Character::drive() {}
void Character::zombieControl() {}
void Character::playerStatusUpdate() {}
void Character::information(int) {}
void Character::GameOver() {}

// --- social/
void Character::informationUpdate() {}
void Character::sendEval0(int, float) {}
void Character::loverComeOn() {}

// --- items/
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

// --- ui/
