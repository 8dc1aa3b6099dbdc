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

// --- character/
void Character::setupNPC(int, bool) {}
void Character::UpdateStatusName() {}
void Character::showTalkText(const std::string&) {}
void Character::showMessage(const std::string&) {}

// --- items/
void Character::itemEquipTorso(ObjectRef) {}

// --- costume/
void Main::setupHair(int, int, bool, int, int, int, int) {}
void Main::setupAllUniformForce() {}
void Main::delayedSetupHair() {}
void Main::costumeEyeChange(int, int, int, int) {}
std::string Main::NewModelName(int, int) { return "Velmora/Girl1_punk_"; }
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
void Main::loadRecords() {}
void Main::envCopy() {}
void Main::envSave() {}
void Main::playLoad(int) {}
Routine<> Main::ChatUpdate() { co_return; }
Routine<> Main::UserUpdate() { co_return; }
Routine<> Main::CmdUpdate() { co_return; }

// --- world/
void Main::loadKagu() {}
void CarAI::makeCars() {}
void trump::endGame() {}

// --- core/
void Main::playSoundLoop2(std::string_view) {}
void Main::stopSound2() {}
bool Main::caniOS() const { return true; }
ObjectRef Main::getMyDesk(int) const { return nullptr; }

// --- character/
void Character::BaloonUpdate() {}
void Character::showActionText(const std::string&) {}
void Character::showActionText1(const std::string&) {}
void Character::showActionText2(const std::string&) {}
void Character::showActionStatic(const std::string&) {}
void Character::playSound(std::string_view) {}
bool Character::isAnime(std::string_view) const { return false; }
bool Character::inSeaWater(int) const { return false; }
void Character::personalSpace() {}
void Character::LookAtNow(int) {}

// --- npc/
void Character::newGoal() {}

// --- player/
void Character::drive() {}
void Character::zombieControl() {}
void Character::gunLine(vec3, vec3) {}
void Character::playerStatusUpdate() {}
void Character::information(int) {}
void Character::GameOver() {}

// --- social/
void Character::informationUpdate() {}
void Character::sendEval0(int, float) {}
void Character::loverComeOn() {}

// --- items/
bool Character::isAimWeapon() const { return false; }
bool Character::isSwingWeapon() const { return false; }

// --- combat/
void Character::ZombieModeCheck() {}
void Character::clearMurderNo(int) {}
void Character::AimWeaponOff() {}
bool Character::isPistol() const { return false; }
void Character::killedVoice() {}
float Main::titanSpeed(int) const { return 1; }

// --- town/
Routine<> Character::statePee() { co_return; }

// --- costume/
void Character::updateKasa() {}

// --- ui/
