// The player's character lives by itself, like everybody else.
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/buttons.h"
#include "ui/texts.h"
#include "world/rides/rides.h"

namespace {
/// As a passenger to the sea, where the riders get off.
void stayOnBus(Character& player) {
    player.rideRangeX = 1.2f;
    player.rideRangeZ = 5;
    player.rideFloorY = 0.28f;
    player.object().setLocalPosition({randomFloat(-player.rideRangeX, player.rideRangeX), player.rideFloorY,
                                      randomFloat(-player.rideRangeZ, player.rideRangeZ)});
    player.showTalkText("");
    player.state = st::mobile;
    player.nextState = st::sea;
    player.newGoal();
}
}  // namespace

void switchAutopilot(Character& player) {
    Main::Auto = !Main::Auto;
    if (!Main::Auto) {
        player.stopAll();
        ::destroy(player.tempItem);  // a broom, an instrument
        player.tempItem = nullptr;
        for (const char* pose : {"Sanity", "Piano", "BlackBoard", "typing"}) player.pose(pose, false);
        if (player.cc) player.cc->setEnabled(true);
        player.freeze = player.wait = false;
    } else if (player.isBus && player.busName == "bus") {
        stayOnBus(player);
    } else {
        getOff(player);
        player.object().setParent(nullptr);
        if (player.type == CharaType::student) {
            player.state = st::freetime;
            player.newGoal();
        }
    }
}
