#include "player/menus.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "player/joypad.h"
#include "player/steering.h"
#include "ui/blackboard.h"
#include "ui/buttons.h"
#include "ui/phone.h"
#include "ui/windows.h"
#include "world/games/cards.h"

void closeMenus(Character& player) {
    stopDrawing(*player.main);
    if (isCameraUp(*player.main)) lowerCamera(*player.main, player);
    if (!player.itemWindow && !player.lockerWindow && !player.messageWindow) return;
    player.itemWindow = player.lockerWindow = player.messageWindow = false;
    if (player.PanelImage) player.PanelImage->setEnabled(false);
}

void showWayOut(const Character& player) {
    Main::SetActive(panelNamed("Game"), "Button13", player.itemWindow || player.lockerWindow || player.messageWindow);
}

void closeForgottenMenu(Character& player) {
    constexpr float patience = 30, whileWalking = 4;  // seconds, and how many times faster they pass while walking
    static float open = 0;
    const bool isOpen = player.itemWindow || (player.messageWindow && !isCameraUp(*player.main));
    open = isOpen && !usesButtons(*player.main) ? open + frameTime * (pushesStick(player) ? whileWalking : 1) : 0;

    // A menu opened during a run can be read on the run. Zombies call others while they walk.
    constexpr float walkedOff = 1.5f;  // metres, for example away from a locker
    static vec3 from(0);
    static bool hasStood = false;  // whether the player has stood still since it was opened
    const vec3 here = player.object().position();
    if (!isOpen || !pushesStick(player)) from = here, hasStood = isOpen;
    const bool walksOff = hasStood && !player.zomFlag && glm::distance(from, here) > walkedOff;
    if (open > patience || walksOff) closeMenus(player);
}

void breakOff(Character& player) {
    Main& main = *player.main;
    closeMenus(player);
    main.inPrecra = false;
    main.kujiLeft = true;
    if (main.trumpGame && main.trumpGame->has(player.no)) main.trumpGame->endGame();
    if (player.isCommunicate) player.stopTaklingEachOther();
}

void closeViews(Character& player) {
    Main& main = *player.main;
    breakOff(player);
    main.isSniper = player.informationWindow = false;
    player.informationNo = -1;
    player.information(-1);
    for (const Ref<Picture>& one : {main.ScopeFrame, player.PanelImage, player.crosshair, player.crosshair2})
        if (one && one->enabled()) one->setEnabled(false);
    player.gunLine(vec3(0), vec3(0));
    if (main.talkWindow && main.talkWindow->isOn()) main.talkWindow->setOn(false);
    main.stopSound2();
    player.showActionText("");
    player.showActionText2("");
    player.showActionStatic("");
    // After a game over, the message that answers a pressed button stays.
    const bool isOver = Main::isGameOver || player.isDead;
    if (!isOver || !player.gameMessage || !isAnswer(player.gameMessage->text())) player.showMessage("");
}
