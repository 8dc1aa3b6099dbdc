// Moving a player on foot by the sticks: walking, running, crouching, level flight, leaving a seat.
#include "character/bystanders.h"
#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/water.h"
#include "combat/bodies.h"
#include "combat/guns.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/stance.h"
#include "player/steering.h"
#include "town/furniture_places.h"
#include "ui/game_panel.h"
#include "world/games/balls.h"
#include "world/markers.h"
#include "world/rides/rides.h"
#include "world/swings.h"

namespace {
constexpr float fullSpeed = 3;    ///< value of `speed` for a run
constexpr float stride = 1.5f;    ///< metres a second for each unit of `speed`
constexpr float patience = 1.5f;  ///< seconds of walking after which the icons are hidden

bool holds(const Character& player, std::string_view thing) {
    return player.holdItem && player.holdItem->name() == thing;
}
/// True if the stick turns the player like a cart instead of pointing the way.
bool steers(const Character& player) { return gyroView() || player.main->env1.Fps; }

float push(const Character& player) {
    return std::min(fullSpeed * (player.ax * player.ax + player.ay * player.ay), fullSpeed);
}

/// How much the feet may move, 0..1. They hardly do during a blow, a kick or digging.
float footing(const Character& player) {
    constexpr const char* standing[] = {"Kick", "Kick2", "Punch", "Dig"};
    const bool stands = player.main->inAttack || std::any_of(std::begin(standing), std::end(standing),
                                                             [&](const char* one) { return player.isAnime(one); });
    return stands ? 0.15f : 1;
}

/// Hides the icons while the player walks, unless the Menu button is pressed.
void showTools(Character& player) {
    const bool isAsked = ui::pressesMenu();
    if (pushesStick(player) && !isAsked) {
        if (player.OnOffUiTimer > 0) player.OnOffUiTimer -= frameTime;
        if (player.UIoff || player.OnOffUiTimer > 0) return;
    } else {
        if (!isAsked) player.speed = 0;
        player.OnOffUiTimer = patience;
        if (!player.UIoff) return;
    }
    player.UIoff = !player.UIoff;
    showIcons(*player.main, !player.UIoff);
}

/// True if nobody stands where the broom goes.
bool hasRoomToSweep(const Character& player) {
    constexpr float reach = 1.5f;
    for (const Character& who : everybody()) {
        const vec3 way = who.object().position() - player.object().position();
        const float away = glm::length(way);
        if (!isPlayer(who) && away < reach && glm::dot(way, player.object().forward()) > away / 2) return false;
    }
    return true;
}

/// Sweeps while the player stands still. In the item window the broom is held upright again: put down from the floor,
/// it would lean on the player.
void sweep(Character& player) {
    Animator& anim = *player.anim;
    bool upright = !player.isSitdown && !player.isSleep && !player.isSki;
    const bool sweeps =
        upright && !player.itemWindow && isCalled(player.holdItem, {"deckbrush", "Broom"}) && hasRoomToSweep(player);
    if (sweeps && !player.isCrouch) {
        if (anim.playing("idle")) anim.set("Sanity", true);
    } else if (anim.playing("Sanity") && !sweeps) {
        anim.set("Sanity", false);
    }
}

bool canAct(const Character& player) {
    const Animator& anim = *player.anim;
    return !anim.playing("Surprised") && !anim.playing("damage") && !getsUp(player) &&
           !anim.changing("idle", "SitDown2") && !anim.changing("idle", "SitDown");
}

/// Turns the player to the direction of the stick. With a dragged body they turn slowly, or it would sweep past their
/// own feet.
void turnAhead(Character& player) {
    constexpr float withBody = 150;  // degrees a second
    const quat before = player.object().rotation(), after = lookYaw(wayOf(player), before);
    const float turn = angleBetween(yawOf(before * vec3(0, 0, 1)), yawOf(after * vec3(0, 0, 1)));
    const float most = dragsSomebody(player) ? withBody * frameTime : 180;
    player.object().setRotation(std::abs(turn) <= most ? after : yaw(std::copysign(most, turn)) * before);
}

void setPace(Character& player) {
    float hunger = player.hungry > 150 ? 0.7f : 1;
    player.speed = (gyroView() ? fullSpeed * player.ay * player.ay : push(player)) * hunger * footing(player);
    if (const Gun* gun = gunNamed(player.holdItem)) player.speed *= 1 - 0.04f * gun->weight;
    // An aiming player who pulls the stick back walks backwards. During a blow the player keeps facing the opponent.
    bool keepsBearing = steers(player) || (player.isAimWeapon() && player.ay < 0) || player.main->inAttack;
    if (!keepsBearing) turnAhead(player);
    if (steers(player) && player.ax * player.ax > player.ay * player.ay) turnBy(player, player.ax);
}

/// True if there is room to fly lying. The body is longer than its collider, so in front of a wall it hangs upright:
/// otherwise the head would be in the wall.
bool hasRoomToLie(const Character& player) {
    constexpr float hips = 0.9f, thin = 0.1f, length = 1.7f, steady = 0.4f;
    const float ahead = length + (player.anim->value("FlyMove") == 2 ? steady : 0);
    const vec3 from = player.object().position() + vec3(0, hips * sizeOf(player), 0);
    return !castSphere(from, player.object().forward(), thin * sizeOf(player), ahead * sizeOf(player), seesStandard);
}

void flyLevel(Character& player) {
    Animator& anim = *player.anim;
    for (const char* pose : {"Aim", "AimP", "Swim"}) anim.set(pose, false);
    anim.set("FlyMove", hasRoomToLie(player) ? 3 : 2);
    anim.set("speed", 0);
    crouch(player, false);
    bool broom = holds(player, "Broom") || (player.holdItem2 && player.holdItem2->name() == "Broom");
    player.speed *= broom ? 3 : 1.5f;
    player.upspeed = 0;
}

/// Moves the player in the batter's box. They step sideways, face the pitcher, and return to the best place when the
/// stick is released.
void stepInBox(Character& player) {
    constexpr float toMound = -110, pace = 2.5f;
    player.object().setRotation(yaw(toMound));
    vec3 step = wayOf(player) * (pace * frameTime);
    if (!pushesStick(player)) {
        const vec3 at = player.object().position();
        step = moveTowards(at, battersPlace(player), pace * frameTime) - at;
    }
    player.anim->set("speed", glm::length(step) > 0.001f ? 1 : 0);
    player.going = slide(player, step + vec3(0, player.upspeed * frameTime, 0)) / frameTime;
}

/// Stops a cart at walls. If the player turns it into one, they step back. Kerbs and stairs don't stop it.
vec3 pushCart(const Character& player, vec3 way) {
    constexpr float front = 1.2f, high = 1, thick = 0.15f, steady = 8, quickest = 2;
    const float size = sizeOf(player);
    const vec3 ahead = player.object().forward(), grip = player.object().position() + vec3(0, high * size, 0);
    const Hit wall = castSphere(grip, ahead, thick * size, (front - thick) * size, seesStandard);
    if (!wall) return way;
    const float tooNear = (front - thick) * size - wall.distance;
    return way - ahead * (std::max(glm::dot(way, ahead), 0.f) + std::min(tooNear * steady, quickest));
}

/// Metres by which a carried load reaches ahead of the body. Long pieces count as shorter, so that the player can turn
/// in a small room.
float reachOfLoad(const Character& player) {
    constexpr float inArms = 0.55f, barricade = 0.75f, longest = 1.5f;
    if (player.isDakko >= 0) return player.dakkoType ? 0 : inArms;
    if (holds(player, "Barricade")) return barricade;
    if (!isBulky(player.holdItem)) return 0;
    const FurnitureBox box(*player.holdItem);
    float most = 0;
    for (float end : {box.low.z, box.high.z})
        most = std::max(most, player.object().toLocal(player.holdItem->toWorld({0, 0, end})).z);
    return std::min(most, longest);
}

/// Keeps a carried load out of walls: the player moves along them.
vec3 carryPastWalls(const Character& player, vec3 way) {
    constexpr float high = 1, thick = 0.15f, slows = 0.6f, steady = 8;  // in metres, and in metres a second
    const float size = sizeOf(player), front = reachOfLoad(player) * size;
    if (front <= 0) return way;
    const vec3 hands = player.object().position() + vec3(0, high * size, 0);
    const Hit wall = castSphere(hands, player.object().forward(), thick * size, front + slows, seesStandard);
    if (!wall) return way;
    const vec3 out = normalized(flat(wall.normal));
    const float left = std::max(wall.distance + thick * size - front, 0.f), into = -glm::dot(way, out);
    return way + out * std::max(into - left * steady, 0.f);
}

/// Slows the player down if a dragged body is stuck at a rail or corner, so that it can be led round it.
vec3 waitForBody(const Character& player, vec3 way) {
    const Ref<Joint> grip = player.playerRightHand ? player.playerRightHand->get<Joint>() : nullptr;
    if (!grip || !grip->partner) return way;
    constexpr float slack = 0.75f, taut = 1.1f;
    const vec3 pull = grip->partner->object().position() - player.playerRightHand->toWorld(grip->anchor);
    const vec3 towards = normalized({pull.x, 0, pull.z});
    const float flees = std::max(0.f, -glm::dot(way, towards));
    return way + towards * (flees * glm::smoothstep(slack, taut, glm::length(pull) / sizeOf(player)));
}

/// `heading` is where the feet go. For an aiming player who walks backwards it isn't the direction they face.
void advance(Character& player, vec3 heading) {
    if (player.cc && rests(player)) {
        player.going = vec3(0);
        return player.cc->rest();
    }
    float giant = player.main->titanSpeed(player.no);
    vec3 way(0);
    if (steers(player)) {
        if (player.ay * player.ay > player.ax * player.ax)
            way = player.object().forward() * (player.ay * 3 * giant * footing(player));
    } else {
        if (player.isSleep) player.upspeed = 0;
        way = heading * (stride * player.speed * giant);
    }
    way = holds(player, "cart") ? pushCart(player, way) : carryPastWalls(player, way);
    if (dragsSomebody(player)) way = waitForBody(player, way);
    if (!player.isJump) way *= 1 - 0.45f * glm::smoothstep(0.3f, 0.9f, player.waterDepth() / sizeOf(player));
    const bool stood = player.cc && player.cc->grounded();
    way.y = player.upspeed;
    const vec3 went = stepAmongOthers(player, way);
    // The sea floor doesn't count as a step for swimmers.
    if (!stood || !player.cc->grounded() || isAfloat(player)) return;
    constexpr float stair = 0.07f;  // metres; a slope rises less in a frame
    if (std::abs(went.y) > stair * sizeOf(player)) player.anim->stepUp(went.y / sizeOf(player));
}

/// The speed at which the legs move. If a wall stops the player, they slow down, since a running body leans far ahead
/// of its feet.
float shownPace(const Character& player) {
    constexpr float calms = 6;  // change a second
    if (!player.cc || !player.cc->hitSide()) return player.speed;
    const float real = std::hypot(player.going.x, player.going.z) / (stride * player.main->titanSpeed(player.no));
    return std::min(player.speed, moveTowards(player.anim->value("speed"), real, calms * frameTime));
}

void walk(Character& player) {
    Animator& anim = *player.anim;
    Main& main = *player.main;
    sweep(player);
    const bool acts = canAct(player);
    if (acts && main.inBatterBox && isCalled(player.holdItem, {"Bat", "Bat2"})) return stepInBox(player);
    if (acts && gyroView()) turnBy(player, player.ax2);
    vec3 heading = player.object().forward();
    if (acts && pushesStick(player) && !isHemmedIn(player)) {
        if (rests(player)) player.going = wayOf(player);  // gets up on that side
        leavePlaces(player);
        endPoses(player);  // before turning round: a seated player gets up in front of them
        setPace(player);
        heading = dragsSomebody(player) ? player.object().forward() : wayOf(player);
        if (player.isJump) {
            flyLevel(player);
        } else {
            if (player.isCrouch) player.speed *= 0.5f;
            anim.set("speed", shownPace(player));
            anim.set("Swim", false);
        }
    } else if (!pushesStick(player) || player.isSitdown) {
        anim.set("AnimSpeed", 0);
        anim.set("speed", 0);
    }
    if (main.onSwing || main.onSwing2) return swingOn(player);
    if (player.isJump2) {
        anim.set("speed", 0);
        player.speed *= 0.1f;
    }
    advance(player, heading);
}

/// Rides on a person's back. In first person the stick steers as in a vehicle.
void ride(Character& player) {
    const float giant = player.main->titanSpeed(player.no);
    vec3 way(0, player.upspeed, 0);
    player.speed = push(player);
    if (pushesStick(player)) {
        if (steers(player))
            turnBy(player, player.ax);
        else
            player.object().setRotation(lookYaw(wayOf(player), player.object().rotation()));
        takePose(player, "Onbu");
        if (!steers(player) || player.ay > 0) way += player.object().forward() * (player.speed * giant);
    }
    stepAmongOthers(player, way);
}
}  // namespace

void Character::PlayerControl() {
    if (!isPlayer(*this) || !main) return;
    if (cc && cc->enabled() && !isCrouch) fitController(*this);
    if (Main::Auto || wait || sleep || freeze || isCommunicate || Main::isGameOver) {
        going = vec3(0);
        if (isMobile) speed = 0;  // the vehicle stands still and hurts nobody
        return;
    }
    if (!anim || isRagDoll || !isNoRagDoll) return;
    ax = main->joystickLx(), ay = main->joystickLy();
    if (!pushesStick(*this)) stickWaits = false;
    if (stickWaits && !isDriving(*this)) ax = ay = 0;
    input = {ax, 0, ay};
    showTools(*this);
    ax2 = main->joystickRx();
    if (isSki) return;
    if (isMobile) return drive();
    if (person(isStraddle)) return ride(*this);
    if (cc) cc->setEnabled(true);
    if (zomFlag) return zombieControl();
    walk(*this);
}
