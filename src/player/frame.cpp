// The player's frame: the ground below, the buttons, and the effects of the player's actions.
#include "character/everybody.h"
#include "character/poses.h"
#include "character/water.h"
#include "combat/bodies.h"
#include "combat/magic.h"
#include "core/main_manager.h"
#include "costume/hair.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "npc/states.h"
#include "player/doorsteps.h"
#include "player/joypad.h"
#include "player/menus.h"
#include "player/stance.h"
#include "player/steering.h"
#include "ui/game_panel.h"
#include "ui/texts.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"
#include "world/turntable.h"

namespace {
/// Updates that are only needed every 0.3 seconds.
void refresh(Character& player) {
    if (!Main::Auto) player.timerFast = 0.3f;
    if (!Main::Auto && !isOnSeat(player)) player.seat.giveBack();  // whatever made the player get up
    if (player.holdItem && player.holdItem == player.holdItem2) emptyBack(player);
    player.updateKasa();
    if (isLow(player) && isUpToTheNeck(player) && !hasBurden(player)) getUp(player);
    fitHairToHat(player);
    player.informationUpdate();
    constexpr float growl = 3;  // seconds for which a zombie's words are shown
    if (player.zomFlag)
        player.ballonTalkTimer = std::min(player.ballonTalkTimer, growl);
    else
        player.ZombieModeCheck();
    player.playerStatusUpdate();
    if (!dances(player)) showZoom(false);
    stepOnTurntable(player);
}

bool isSeaAnimal(const Hit& hit) { return isOneOf(hit.object->name(), {"Shark", "Orca", "Dolphin", "Turtle"}); }

/// Steps onto moving floors and animals, and off them.
void stepOnto(Character& player, const Hit& ground) {
    Name floor = ground.object->name();
    const bool animal = isSeaAnimal(ground);
    if (!animal && !isPublicCar(floor.text())) {
        if (player.isBus) stepOff(player);
        return;
    }
    if (player.object().parent() || player.isJump || !player.isGround) return;
    if (animal && (ground.object == player.holdItem || ground.object == player.holdItem2)) return;
    if (!animal && player.titan > 1) return;  // a giant doesn't fit below a roof
    if (!animal) takeCompanyAboard(player, ground.object);
    board(player, ground.object);
    player.isBus = true;
    player.busName = floor;
    // These don't stop, so a running player would fall off at the other side.
    player.stickWaits = isOneOf(floor, {"liftFloor", "Tram"});
    if (!animal) return;
    takePose(player, "Seiza");
}

void feelGround(Character& player) {
    if (player.cc && player.cc->enabled() && player.cc->grounded()) player.isGround = true;
    constexpr float lift = 0.05f;  // a ray that starts inside the floor misses it
    const vec3 feet = player.object().position();
    player.hit = castRay(feet + vec3(0, lift, 0), {0, -1, 0}, 10);
    // Sea animals are things. A player who lands on one rides it.
    if (const Hit back = castRay(feet + vec3(0, lift, 0), {0, -1, 0}, 0.1f + lift, seesItems);
        back && isSeaAnimal(back))
        player.hit = back;
    constexpr float lowest = -0.5f;  // the lowest place in the world that has nothing below it
    if (vec3 ground; !player.hit && feet.y < lowest && nav::nearest({feet.x, 0, feet.z}, 40, ground))
        player.object().setPosition(ground);  // the player fell out of the world
    if (!player.hit) return;
    if (ObjectRef shadow = player.main->shadow) shadow->setPosition(player.hit.point + vec3(0, 0.01f, 0));
    if (player.hit.distance < 0.1f + lift)
        player.isGround = true;
    else  // the edge of a ropeway's car touches the player: gets on
        for (const Ref<Collider>& edge : touchingSphere(feet, 0.35f, seesStandard, false))
            if (edge->object().name() == "liftFloor") player.hit.object = edge->object();
    stepOnto(player, player.hit);
}

void tire(Character& player) {
    player.power -= player.speed * frameTime * 0.3f;
    const float hunger = player.speed * frameTime * 0.05f;
    player.hungry += hunger;
    const bool mealTime =
        player.main->isBetween(clockAt(11), clockAt(12)) || player.main->isBetween(clockAt(18), clockAt(19));
    if (player.hungry >= 40 && mealTime) player.hungry += hunger;
}

void swim(Character& player) {
    const bool floats = isAfloat(player);
    // In the sea the player starts to swim at chest depth.
    const bool deep = floats || (!player.inWater && player.waterDepth() > 0.95f * sizeOf(player));
    bool swims = ((player.isSwim && player.titan <= 1) || deep) && player.speed >= 2;
    player.anim->set("Swim", swims);
    if (swims) {
        player.anim->set("FlyMove", 0);
        player.speed *= 0.4f;
    } else if (floats) {  // treading water
        player.anim->set("FlyMove", 1);
        const vec3 at = player.object().position();
        player.object().setPosition({at.x, swimmersFeet(player), at.z});
    } else if (!player.isJump) {
        player.anim->set("FlyMove", fallsDeep(player) ? 2 : 0);
    }
}

/// True if the player touches no control, and nothing is going on that needs every frame.
bool isIdle(const Character& player) {
    const Main& main = *player.main;
    const bool acts = Main::Auto || Main::isGunUse || Main::isBlackBoard || main.MiniGameMode != 0 || player.zomFlag ||
                      player.isJump || player.isMobile || player.isRagDoll || !player.isNoRagDoll || player.freeze ||
                      player.wait || player.sleep || player.isCommunicate || player.object().parent();
    return !acts && !usesButtons(main) && !pushesStick(player);
}

/// Decides when to look for possible actions and for the ground. That happens in every frame while the player does
/// something. Otherwise it happens less often, and the texts on the screen stay.
class Lookout {
public:
    bool isDue(const Character& player) {
        constexpr double aMoment = 1.5, often = 0.06;  // in seconds
        if (!isIdle(player) || hasMoved(player)) busyAt_ = timeNow();
        const bool isDue = std::abs(timeNow() - busyAt_) < aMoment || std::abs(timeNow() - lookedAt_) > often;
        if (isDue) lookedAt_ = timeNow();
        return isDue;
    }

private:
    bool hasMoved(const Character& player) {
        constexpr float step = 0.05f, turn = 0.999f;  // in metres; and the cosine of 2.5 degrees
        const bool isOther = player.holdItem != held_ || player.pickupItemObj != atHand_;
        held_ = player.holdItem, atHand_ = player.pickupItemObj;
        return bearing_.hasChanged(player, step, turn) || isOther;
    }

    Bearing bearing_;
    ObjectRef held_, atHand_;
    double busyAt_ = 0, lookedAt_ = 0;
} lookout;

void clearLines(Character& player) {
    player.showActionText("");
    player.showActionText1("");
    player.showActionText2("");
    player.showActionStatic("");
}
}  // namespace

void Character::Player() {
    const bool isMasked = holdItem2 && holdItem2->name() == "JasonMask";
    if (std::exchange(killerFlag, isMasked) != isMasked) UpdateStatusName();
    for (const Ref<Renderer>& hair : {myHair, myHair2, myHair3})
        if (hair && !hair->visible()) hair->setVisible(true);
    if (!isAimWeapon()) gunLine(vec3(0), vec3(0));
    const bool hasWand = isCalled(holdItem, {"Wand"}) || reachesFor;
    if (!hasWand || zomFlag) dismissBlades(*this);
    BaloonUpdate();
    showWayOut(*this);
    if (Main::isGameOver) return GameOver();
    const bool looks = lookout.isDue(*this);
    if (looks) clearLines(*this);
    letGoAtDoor(*this);
    if (timerFast <= 0) refresh(*this);
    turnWith(*this);
    if (looks) isGround = isAfloat(*this);
    if (!anim || isRagDoll || !isNoRagDoll) return;
    if (looks && !Main::Auto && !isDriving(*this)) feelGround(*this);
    if (Main::Auto) {
        if (informationWindow && informationNo >= 0) information(informationNo);
        if (main->joystickLx() != 0 || main->joystickLy() != 0)
            showMessage(words("自動操作中。「設定」で止められる", "Autopilot is on. The settings end it"));
        return;
    }
    if (freeze) return;

    state = st::freetime;
    if (!Main::isBlackBoard) PlayerControl();
    closeForgottenMenu(*this);
    if (looks) Player2();
    for (Ref<Joypad> pad :
         {main->_joypadA, main->_joypadB, main->_joypadX, main->_joypadY, main->_joypadL, main->_joypadR})
        if (pad) pad->onClicked = false;
    if (wait) anim->set("speed", 0);
    if (wait || isCommunicate) return;
    tire(*this);
    if (isDriving(*this) || object().parent() || isStraddle >= 0) return;
    swim(*this);
}

void Character::restControls() {
    if ((freeze || sleep) && !isDead && !Main::isGameOver) {
        closeMenus(*this);
        clearLines(*this);
        if (std::exchange(UIoff, 0)) showIcons(*main, true);  // asleep or frozen players can still use the icons
    }
}
