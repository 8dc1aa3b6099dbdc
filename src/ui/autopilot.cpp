// The player's character lives by itself, like everybody else.
#include "character/character.h"
#include "character/claims.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/lessons.h"
#include "core/main_manager.h"
#include "costume/sets.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "player/menus.h"
#include "ui/buttons.h"
#include "ui/texts.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

namespace {
/// What the player had on, while lessons, clubs and nights ask for other clothes. The settings keep its numbers.
class ChosenOutfit final : public Component {
public:
    void note(const Character& player) {
        EnvData& settings = player.main->env1;
        settings.model = player.model;
        settings.cosNo = player.cosNo;
        set_ = setOf(player);
    }
    void wear(Character& player) {
        player.model = player.main->env1.model;
        player.cosNo = player.main->env1.cosNo;
        isDue_ = true;
    }
    /// Not in the water.
    void onFrame() override {
        Character& player = *object().get<Character>();
        if (!isDue_ || Main::Auto || player.inPool || isInBaths(player)) return;
        isDue_ = false;
        player.main->costumeChangePlus(player.no);
        player.main->setupHair(player.no, player.hairNo, player.rev, player.hairColor, player.eyeColor, player.megane,
                               player.cosNo);
        wearSet(player, set_);
    }

private:
    WornSet set_;
    bool isDue_ = false;
};
}  // namespace

void switchAutopilot(Character& player) {
    const Ref<ChosenOutfit> chosen = player.object().getOrAdd<ChosenOutfit>();
    if (!Main::Auto) chosen->note(player);
    closeViews(player);
    Main::Auto = !Main::Auto;
    if (!Main::Auto) {
        player.stopAll();
        player.event = st::none;  // nobody waits for it
        player.taikuNo = 0;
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
        chosen->wear(player);
    } else if (player.isBus && player.busName == "bus") {
        boardBus(player, st::mobile, st::sea);  // that is where the riders get off
    } else {
        getOff(player);
        player.object().setParent(nullptr);
        if (player.type == student) {
            player.taikuNo = lessonOfClass(player);
            player.state = st::freetime;
            player.newGoal();
        }
    }
}
