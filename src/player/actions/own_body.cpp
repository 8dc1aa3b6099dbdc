// The player's own posture: standing, crouching, sitting, kneeling, lying, sleeping.
#include "character/bystanders.h"
#include "character/poses.h"
#include "character/water.h"
#include "combat/beside.h"
#include "combat/bodies.h"
#include "costume/size.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "town/furniture.h"
#include "world/rides/rides.h"

namespace {
struct FloorPose {
    Pose pose;
    float behind, ahead;  ///< metres of floor that the body needs
};
constexpr FloorPose row[] = {{Pose::stand, 0, 0}, {Pose::crouch, 0, 0},    {Pose::ground, 0, 0.8f},
                             {Pose::kneel, 0, 0}, {Pose::lie, 0.7f, 0.8f}, {Pose::sleep, 0.7f, 0.8f}};

/// True if nobody lies or stands where the head, the seat or the feet will be.
bool hasRoomFor(const Character& who, const FloorPose& next, vec3 place, const quat& facing) {
    const vec3 ahead = facing * vec3(0, 0, sizeOf(who));
    const auto isFree = [&](float along) {
        return !isOverSomebody(who, place + ahead * along) && !isCrowded(who, place + ahead * along);
    };
    return isFree(0) && (next.behind == 0 || isFree(-next.behind)) && (next.ahead == 0 || isFree(next.ahead));
}
bool hasRoomFor(const Character& who, const FloorPose& next) {
    return hasRoomFor(who, next, who.object().position(), who.object().rotation());
}

/// True if no wall or furniture is where the body will lie.
bool isFloorFree(const Character& who, const FloorPose& next, vec3 place, const quat& facing) {
    constexpr float low = 0.2f, high = 0.5f, elbows = 0.8f, crown = 0.3f;  // high enough to miss stairs and slopes
    const vec3 size = vec3(elbows, high - low, next.behind + next.ahead + crown) * sizeOf(who);
    const vec3 middle(0, (low + high) / 2, (next.ahead - next.behind - crown) / 2);
    return touchingBox(place + facing * middle * sizeOf(who), size, facing, seesStandard, false).empty();
}

/// Turns the player beside a wall so that head and feet have room, and moves them an elbow's width away from it.
void turnToRoom(Character& who, const FloorPose& next) {
    if (next.behind + next.ahead == 0) return;
    const vec3 here = who.object().position();
    for (const float aside : {0.f, 0.2f, -0.2f, 0.4f, -0.4f})
        for (const float turn : {0, 30, -30, 60, -60, 90, -90, 120, -120, 150, -150, 180}) {
            const quat facing = who.object().rotation() * yaw(turn);
            const vec3 place = here + facing * vec3(aside * sizeOf(who), 0, 0);
            if (isFloorFree(who, next, place, facing) && hasRoomFor(who, next, place, facing))
                return who.object().setPose(place, facing);
        }
}

std::string_view upLine(const Character& player) {
    return isInDeepWater(player) ? wording("(B)浮上", "(B)Surface", "(B)Subir")
                                 : wording("(B)起立", "(B)Stand up", "(B)Levantarse");
}

/// The last posture that (B) reaches before it starts again.
int lastPose(const Moment& now) {
    const Character& player = now.player;
    if (carriesFurniture(player) || person(player.isDakko) || isUpToTheNeck(player)) return 0;
    const bool isBehindThing = takesBothHands(player.holdItem) && !isCalled(player.holdItem, {"tray", "tray2"});
    // With full hands and in deep water the player can only crouch.
    if (hasBurden(player) || isBehindThing || isInDeepWater(player)) return 1;
    if (!now.main.caniOS()) return 2;
    return isInBaths(player) || player.waterDepth() > 0.2f ? 3 : 5;  // people can kneel in water, but not lie
}

void changePosture(Moment& now) {
    Character& player = now.player;
    if (player.isBus && (hasBurden(player) || isPublicCar(player.busName)))
        return;                                         // (B) puts the person down or gets off
    if (dragsSomebody(player)) return;                  // stays low while dragging somebody
    if (now.main.onSwing || now.main.onSwing2) return;  // (B) gets off
    const int last = lastPose(now);
    const bool sneaked = player.isCrouch && player.sitType == 0;  // after walking crouched, (B) stands up
    const bool rests = isOnSeat(player);
    int next = sneaked || rests || player.sitType >= last ? 0 : player.sitType + 1;
    while (next > 0 && !hasRoomFor(player, row[next])) next = next == last ? 0 : next + 1;
    if (next == 0 && player.sitType == 0 && !sneaked && !rests) return;
    if (!now.press(next == 0               ? upLine(player)
                   : next > 1              ? wording("(B)次の姿勢", "(B)Next pose")
                   : isInDeepWater(player) ? wording("(B)潜る", "(B)Dive", "(B)Bucear")
                                           : wording("(B)しゃがむ", "(B)Crouch", "(B)Agacharse")))
        return;
    if (rests) getUp(player);
    turnToRoom(player, row[next]);
    takePose(player, next == 2 && !now.main.caniOS() ? Pose::kneel : row[next].pose);
    player.sitType = next;
    fitController(player);  // stays low under a table
    if (row[next].behind > 0) lookFromHead(player);
    if (next == 3) player.loverComeOn();
    if (isInBaths(player) && !player.object().findNamed("HandTowel")) {
        player.AcceEquip(create("HandTowel"));
        player.TowelOrShampooHat = true;
    }
}

void stopDancing(Moment& now) {
    if (dances(now.player) && now.press(wording("(B)踊りをやめる", "(B)Stop dancing")))
        takePose(now.player, Pose::stand);
}

void standUp(Moment& now) {
    Character& player = now.player;
    if ((!isLow(player) && !isOnSeat(player)) || hasBurden(player) || !now.press(upLine(player))) return;
    getUp(player);
    fitController(player);
}

constexpr Action all[] = {stopDancing, changePosture}, up[] = {standUp};
}  // namespace

const Actions actions::ownBody = all, actions::standingUp = up;
