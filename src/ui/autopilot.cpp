// The player's character lives by itself, like everybody else.
#include "character/poses.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "npc/claims.h"
#include "ui/buttons.h"
#include "ui/texts.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

namespace {
/// The settings keep what the player chose, while lessons, clubs and nights ask for other clothes.
void noteOutfit(const Character& player) {
    EnvData& settings = player.main->env1;
    settings.model = player.model;
    settings.cosNo = player.cosNo;
}

void wearChosenOutfit(Character& player) {
    const EnvData& settings = player.main->env1;
    if (player.model == settings.model && player.cosNo == settings.cosNo) return;
    player.model = settings.model;
    player.cosNo = settings.cosNo;
    refreshLooks(*player.main);
}
}  // namespace

void switchAutopilot(Character& player) {
    if (!Main::Auto) noteOutfit(player);
    Main::Auto = !Main::Auto;
    player.itemWindow = player.lockerWindow = player.informationWindow = false;
    player.information(-1);
    if (player.PanelImage) player.PanelImage->setEnabled(false);
    if (!Main::Auto) {
        player.stopAll();
        player.event = st::none;     // nobody waits for it
        player.showTalkText("");     // what it ordered, or where it was going
        ::destroy(player.tempItem);  // a broom, an instrument
        player.tempItem = nullptr;
        takePose(player, isAsleep(player) ? Pose::sleep : player.isSitdown ? Pose::sit : Pose::stand);
        if (player.cc) player.cc->setEnabled(true);
        if (player.strapped) {  // aboard it gets off when it likes
            player.strapped.reset();
            player.isBus = !player.isSki;
            player.busName = player.carrier ? player.carrier->name().text() : "";
        }
        Holding::release(player);
        wearChosenOutfit(player);
    } else if (player.isBus && player.busName == "bus") {
        boardBus(player, st::mobile, st::sea);  // that is where the riders get off
    } else {
        getOff(player);
        player.object().setParent(nullptr);
        if (player.type == CharaType::student) {
            player.state = st::freetime;
            player.newGoal();
        }
    }
}
