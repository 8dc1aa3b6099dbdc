#include "ui/autopilot.h"

#include "character/character.h"
#include "character/claims.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "core/lessons.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "costume/sets.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "npc/events.h"
#include "player/menus.h"
#include "player/stance.h"
#include "player/steering.h"
#include "town/errands.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"

namespace {
bool isInOwnHouse(const Character& player) {
    constexpr float room = 5;  // metres
    for (size_t spot : {point::sofa2, point::bed2, point::stove, point::bath})
        if (const ObjectRef there = player.main->pointAt(spot);
            there && glm::distance(there->position(), player.object().position()) < room)
            return true;
    return false;
}

/// Remembers the outfit that the player has chosen, while lessons, clubs and nights need other clothes. The settings
/// store the chosen outfit.
class ChosenOutfit final : public Component {
public:
    void note(Character& player) {
        if (isDue_ && takesPart_ && player.wornNo == kit_) {  // the player changes at the lockers, like everybody
            player.model = kitModel_;
            player.cosNo = kit_;
        }
        if (isDue_) return;  // the player never changed back
        EnvData& settings = player.main->env1;
        settings.model = player.model;
        settings.cosNo = player.cosNo;
        set_ = setOf(player);
    }
    /// Changes back to the chosen outfit when it fits. Pajamas and swimwear stay on while the player stays at home or
    /// at the beach, and the outfit of a lesson or club while the player takes part. Saved games contain the chosen
    /// outfit.
    void wear(Character& player, bool staysDressed) {
        isDue_ = true;
        staysDressed_ = staysDressed;
        const bool isInKit = player.cosNo != player.main->env1.cosNo && !player.isUniform(player.no);
        takesPart_ = isInKit && !staysDressed;
        place_ = player.object().position();
        period_ = player.main->timeSchedule;
        kitModel_ = player.model;
        kit_ = player.cosNo;
        player.model = player.main->env1.model;
        player.cosNo = outfit_ = player.main->env1.cosNo;
    }
    /// Doesn't change clothes in the water.
    void onFrame() override {
        if (!isDue_ || Main::Auto) return;
        Character& player = *object().get<Character>();
        if (takesPart_ && player.cosNo == outfit_) {
            constexpr float there = 20;
            const bool stays =
                player.main->timeSchedule == period_ && glm::distance(player.object().position(), place_) < there;
            if (stays || player.inPool || isInBaths(player) || isKept(player)) return;
            takesPart_ = false;
        }
        if (player.cosNo != outfit_) isDue_ = false;  // the player has put on something else
        if (!isDue_ || player.inPool || isInBaths(player) || isKept(player)) return;
        if (staysDressed_ && (player.inBeach || player.inOnsen || isInOwnHouse(player))) return;
        isDue_ = false;
        player.main->costumeChangePlus(player.no);
        dressAnew(player);
        wearSet(player, set_);
    }

private:
    WornSet set_;
    int outfit_ = 0;              ///< still worn if nobody has dressed the player in something else
    int kitModel_ = 0, kit_ = 0;  ///< the outfit of the lesson or club
    bool isDue_ = false, staysDressed_ = false, takesPart_ = false;
    vec3 place_{0};     ///< where the lesson or club meets
    float period_ = 0;  ///< the period of that lesson or club
};

/// Puts a flying player down where they can walk.
void land(Character& player) {
    player.isJump = player.isJump2 = false;
    if (player.anim) player.anim->set("FlyMove", 0);
    constexpr float onFoot = 1, highest = 1000, around = 40;
    const vec3 at = player.object().position();
    vec3 ground;
    if (player.inWater || player.inSeaWater(player.no) || nav::nearest(at, onFoot, ground)) return;
    const Hit below = castRay(at, {0, -1, 0}, highest, seesStandard);
    if (nav::nearest(below ? below.point : at, around, ground)) player.object().setPosition(ground);
}

/// Ends everything the autopilot can't continue: holding people, games, aiming.
void breakOffDeeds(Character& player) {
    player.ordered = {};  // food that has already come is taken along and eaten
    player.stopAll();
    letGo(player);
    if (isBulky(player.holdItem) || isCalled(player.holdItem, {"Barricade"})) setDownBeside(player, player.object());
    leavePlaces(player);
    player.AimWeaponOff();
    player.standUp();
}

void beginAutopilot(Character& player) {
    if (isKept(player)) return;  // starts once the player is free
    const bool goesByBus = player.isBus && player.busName == "bus";
    breakOffDeeds(player);
    if (goesByBus) return boardBus(player, st::mobile, st::sea);  // passengers get off there
    getOff(player);
    player.object().setParent(nullptr);
    land(player);
    if (player.type != student) return;
    if (player.isIndoors) player.shoes = 1;  // the player is already inside, and needn't pass the lockers again
    player.taikuNo = lessonOfClass(player);
    player.event = eventFor(player);  // free time leads to the event
    const bool isEvening = player.main->isBetween(clockAt(18), clockAt(6));
    player.state = isEvening && player.event == st::none && isInOwnHouse(player) ? st::home : st::freetime;
    player.newGoal();
    player.stateCheckUpdate();  // a lesson calls the player at once
}

void endAutopilot(Character& player) {
    const int worn = player.wornNo;
    const Order order = player.ordered;
    const bool isOnStool = isOffFeet(player) && !player.isSitdown && !isAsleep(player);  // or on a lounger
    if (isOnStool && !isKept(player)) getUp(player);
    player.stopAll();
    // The ended routine would have dressed the player.
    if (player.wornNo != worn && worn == pajamasFor(player) && !player.sex) changeInto(player, worn);
    player.event = st::none;  // nobody waits for the player
    player.taikuNo = 0;
    player.showTalkText("");     // clears words that were said on the way
    ::destroy(player.tempItem);  // a broom or an instrument
    player.tempItem = nullptr;
    if (isKept(player)) return;
    takePose(player, isAsleep(player) ? Pose::sleep : player.isSitdown ? Pose::sit : Pose::stand);
    if (player.cc) player.cc->setEnabled(true);
    if (player.strapped) {  // the player can get off at any time
        player.strapped.reset();
        player.isBus = !player.isSki;
        player.busName = player.carrier ? player.carrier->name().text() : "";
    }
    Holding::release(player);
    keepOrder(player, order);
}
}  // namespace

void switchAutopilot(Character& player) {
    const Ref<ChosenOutfit> chosen = player.object().getOrAdd<ChosenOutfit>();
    if (!Main::Auto) chosen->note(player);
    closeViews(player);
    Main::Auto = !Main::Auto;
    if (Main::Auto) return beginAutopilot(player);
    endAutopilot(player);
    chosen->wear(player, player.wornNo != player.cosNo);
}
