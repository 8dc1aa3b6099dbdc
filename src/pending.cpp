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
void Main::loadMultiLang() {}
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
