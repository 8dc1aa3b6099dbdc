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

/// What the player had on, while lessons, clubs and nights ask for other clothes. The settings keep its numbers.
class ChosenOutfit final : public Component {
public:
    void note(Character& player) {
        if (isDue_ && takesPart_ && player.wornNo == kit_) {  // it changes at the lockers, as everybody does
            player.model = kitModel_;
            player.cosNo = kit_;
        }
        if (isDue_) return;  // it never came back to it
        EnvData& settings = player.main->env1;
        settings.model = player.model;
        settings.cosNo = player.cosNo;
        set_ = setOf(player);
    }
    /// Pyjamas and what is worn at the beach stay on as long as the player stays there, and what a lesson or a club
    /// asks for as long as the player stays with it. It is only worn: what is saved meanwhile is what was chosen.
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
    /// Not in the water.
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
        if (player.cosNo != outfit_) isDue_ = false;  // it has put on something else meanwhile
        if (!isDue_ || player.inPool || isInBaths(player) || isKept(player)) return;
        if (staysDressed_ && (player.inBeach || player.inOnsen || isInOwnHouse(player))) return;
        isDue_ = false;
        player.main->costumeChangePlus(player.no);
        dressAnew(player);
        wearSet(player, set_);
    }

private:
    WornSet set_;
    int outfit_ = 0;              ///< as long as it is this, nobody has dressed the player otherwise
    int kitModel_ = 0, kit_ = 0;  ///< of the lesson or club
    bool isDue_ = false, staysDressed_ = false, takesPart_ = false;
    vec3 place_{0};     ///< of the lesson or club
    float period_ = 0;  ///< and its time
};

/// Out of the air, down to where one can walk.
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

/// Nobody else goes on with what a player was at: whom it holds, what it plays and aims at.
void breakOffDeeds(Character& player) {
    player.ordered = {};  // a meal that has come goes along, and is eaten
    player.stopAll();
    letGo(player);
    if (isBulky(player.holdItem) || isCalled(player.holdItem, {"Barricade"})) setDownBeside(player, player.object());
    leavePlaces(player);
    player.AimWeaponOff();
    player.standUp();
}

void beginAutopilot(Character& player) {
    if (isKept(player)) return;  // it goes on when it is let go
    const bool goesByBus = player.isBus && player.busName == "bus";
    breakOffDeeds(player);
    if (goesByBus) return boardBus(player, st::mobile, st::sea);  // that is where the riders get off
    getOff(player);
    player.object().setParent(nullptr);
    land(player);
    if (player.type != student) return;
    if (player.isIndoors) player.shoes = 1;  // as is seen: it need not come in by the lockers once more
    player.taikuNo = lessonOfClass(player);
    player.event = eventFor(player);  // its free time leads there
    const bool isEvening = player.main->isBetween(clockAt(18), clockAt(6));
    player.state = isEvening && player.event == st::none && isInOwnHouse(player) ? st::home : st::freetime;
    player.newGoal();
    player.stateCheckUpdate();  // a lesson calls at once, before it has left the room
}

void endAutopilot(Character& player) {
    const int worn = player.wornNo;
    const Order order = player.ordered;
    const bool getsUp = isOffFeet(player) && !player.isSitdown && !isAsleep(player);  // from a stool, or a lounger
    player.stopAll();
    if (player.wornNo != worn && worn == pajamasFor(player) && !player.sex)  // whose routine would have dressed it
        changeInto(player, worn);
    player.event = st::none;  // nobody waits for it
    player.taikuNo = 0;
    player.showTalkText("");     // where it was going
    ::destroy(player.tempItem);  // a broom, an instrument
    player.tempItem = nullptr;
    if (isKept(player)) return;
    takePose(player, isAsleep(player) ? Pose::sleep : player.isSitdown ? Pose::sit : Pose::stand);
    if (player.cc) player.cc->setEnabled(true);
    if (getsUp) leaveSeat(player);
    if (player.strapped) {  // aboard it gets off when it likes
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
