// Getting on and off vehicles, rides and people's backs.
#include "character/everybody.h"
#include "character/poses.h"
#include "combat/bodies.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "social/company.h"
#include "social/conversations.h"
#include "world/landmarks.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"
#include "world/rides/ski_board.h"
#include "world/rides/vehicles.h"

namespace {
bool isNear(const Moment& now, const ObjectRef& place, float reach) {
    return place && glm::distance(place->position(), now.player.object().position()) < reach;
}

/// True if the player faces a person who would listen and isn't a follower.
bool standsBeforeSomebody(Moment& now) {
    const Ref<Character> other = now.listener();
    return other && faces(now.player, *other) && listensTo(*other, now.player) && !comesAlong(*other, now.player);
}

/// The horizontal vector to the nearest part of a vehicle.
vec3 wayTo(const Character& player, const Object& vehicle, const Collider& body) {
    constexpr float chest = 1.2f;  // measured at a swimmer's chest, since the feet are far below the boat
    const vec3 half = body.size / 2.f;
    vec3 here = player.object().position();
    here.y = std::clamp(vehicle.toWorld(body.centre).y, here.y, here.y + chest * sizeOf(player));
    const vec3 inside = glm::clamp(vehicle.toLocal(here), body.centre - half, body.centre + half);
    return vehicle.toWorld(inside) - here;
}
bool isAhead(const Character& player, vec3 way) {
    return glm::dot(normalized({way.x, 0, way.z}), player.object().forward()) > 0.6f;
}

/// True if the player is at this vehicle. Cars and the helicopter count from two steps away if the player walks up to
/// them. If the player faces a person, vehicles beside or behind don't count.
bool isBeside(Moment& now, const ObjectRef& vehicle, const Vehicle& row) {
    constexpr float longest = 40;
    if (!isNear(now, vehicle, longest)) return false;
    const Ref<Collider> body = vehicle->get<Collider>();
    if (!body) return false;
    const vec3 way = wayTo(now.player, *vehicle, *body);
    const bool isLong = row.kind == Vehicle::car || row.kind == Vehicle::helicopter;
    const bool comesUp = isLong && isAhead(now.player, way);
    if (!isNear(now, vehicle, row.reach) && glm::length(way) >= (comesUp ? 1.4f : 0.7f)) return false;
    return isAhead(now.player, way) || !standsBeforeSomebody(now);
}

/// Fills the vehicle's usual name into a text: "(A)Ride bicycle".
std::string prompt(std::string text, const Name& carrier) {
    const std::string key = "thing " + carrier.text();
    return filled(std::move(text), {{"vehicle", Main::TL(key)}});
}

/// Fires the helicopter's weapon. The gun fires as long as the button is held; rockets and bombs are fired one by one.
void fireAboard(Moment& now) {
    Character& player = now.player;
    if (player.mobileNo != vehicle::helicopter || !player.isMobile || !now.main.caniOS()) return;
    now.help(wording("(X)射撃", "(X)Shoot", "(X)Disparar"));
    if (now.press('X') || (player.weaponNo == 0 && now.hold('X'))) player.heliFire();
}

std::string_view wordsAboard(const Character& player) {
    if (player.mobileNo != vehicle::helicopter) return wording("(A)降りる", "(A)Get off");
    if (!player.main->caniOS()) return wording("(A)降りる (L)下降 (R)上昇", "(A)Get off (L)Down (R)Up");
    switch (player.weaponNo) {
        case 0:
            return wording("(A)降りる (L)下降 (R)上昇 (B)Gun", "(A)Get off (L)Down (R)Up (B)Gun");
        case 1:
            return wording("(A)降りる (L)下降 (R)上昇 (B)Rocket", "(A)Get off (L)Down (R)Up (B)Rocket");
        default:
            return wording("(A)降りる (L)下降 (R)上昇 (B)Bomb", "(A)Get off (L)Down (R)Up (B)Bomb");
    }
}

void drive(Moment& now) {
    Character& player = now.player;
    if (!player.isMobile) return;
    const char button = now.offer(wordsAboard(player), "", Moment::Line::lasting);
    if (button != 'A' && button != 'B') return;
    player.playSound(Main::se22);
    button == 'A' ? getOff(player) : void(player.weaponNo = (player.weaponNo + 1) % 3);
}

/// Offers getting off the swing. (A) is for talking to people nearby, and the lasting line is for the thing in the
/// hand.
void swing(Moment& now) {
    if ((!now.main.onSwing && !now.main.onSwing2) || now.player.itemWindow || now.player.messageWindow) return;
    const auto line = itemMenuLine(now.player).empty() ? Moment::Line::lasting : Moment::Line::usual;
    if (!now.suggest(wording("(B)降りる", "(B)Get off"), Main::se22, line)) return;
    getOff(now.player);
    takePose(now.player, Pose::stand);
}

void skiLift(Moment& now) {
    Character& player = now.player;
    constexpr float reach = 2;  // metres; the lift hangs above the ground, and can be reached from anywhere on the mark
    if (player.isMobile || player.titan > 1 || hasBurden(player) || !isNear(now, now.main.liftStart, reach)) return;
    if (now.offer(wording("(A)リフトに乗る", "(A)ride lift"))) player.start(rideSkiLift(player));
}

void ski(Moment& now) {
    if (!now.player.isSki) return;
    if (now.offer(wording("(A)ボードを降りる", "(A)Get Off Board"), Main::se22, Moment::Line::lasting))
        getOff(now.player);
}

/// True if the player stands among the people who wait for the bus. They can get on without standing at the sign.
bool isBesideWaitingBus(const Moment& now) {
    const ObjectRef vehicle = find("/bus");
    const Ref<bus> line = vehicle ? vehicle->get<bus>() : nullptr;
    if (!line || !line->standsAtStop()) return false;
    constexpr float halfWidth = 1.25f, halfLength = 5.5f, aPavement = 4.5f;
    const vec3 at = vehicle->toLocal(now.player.object().position());  // the doors are on the right
    return at.x > 0 && at.x < halfWidth + aPavement && std::abs(at.y) < 1 && std::abs(at.z) < halfLength;
}

void takeBus(Moment& now) {
    if (now.player.isBus || now.player.titan > 1) return;  // giants don't fit through the door
    constexpr float atTheSign = 0.6f, aBusLength = 11;
    for (size_t stop : {mark::busStopTown, mark::busStopBeach})
        if (const ObjectRef sign = landmark(now.main.main2, stop);
            isNear(now, sign, atTheSign) || (isNear(now, sign, aBusLength) && isBesideWaitingBus(now))) {
            if (now.offer(wording("(A)バスに乗る", "(A)Take the Bus"))) boardBusWithCompany(now.player);
            return;
        }
}

void mount(Moment& now) {
    Character& player = now.player;
    if (player.isStraddle >= 0 || player.isSitdown) return;
    for (int code = 0; code < int(std::size(vehicles)); code++) {
        if (!fitsOn(player, code)) continue;
        const ObjectRef vehicle = vehicleAt(code);
        if (driverOf(code) >= 0 || !isBeside(now, vehicle, vehicles[code])) continue;
        if (isBulky(player.holdItem))
            return void(now.suggest(capital(prompt(
                words("{vehicle}\n乗るには手を空けて", "{vehicle}\nFree your hand to ride it"), vehicle->name()))));
        if (!now.offer(prompt(words("(A){vehicle}に乗る", "(A)Ride {vehicle}"), vehicle->name()))) return;
        letGo(player);  // no room for pets and carried people
        setDownBeside(player, player.object());
        mountVehicle(player, code);
        turnView(player, yawOf(vehicle->forward()));  // the first push of the stick drives forward
        Main::SendAnalyticsEvent("ride " + vehicle->name().text());
        return;
    }
}

void takeBoard(Moment& now) {
    Character& player = now.player;
    const ObjectRef board = now.thing({"Ski"});
    if (!board || holderOf(board) || isBulky(player.holdItem) || now.held({"Ski"}) ||
        isCalled(player.holdItem2, {"Ski"}) || !isOfUsualSize(player))
        return;
    const std::string text(wording("ボード\n(A)乗る (B)拾う", "Board\n(A)Ride (B)Pick up"));
    switch (now.offer(leaveB(player, text))) {
        case 'A':
            setDownBeside(player, player.object());
            rideBoard(player, board);
            return turnView(player, yawOf(board->forward()));
        case 'B':
            player.start(player.itemPickup(board));
    }
}

/// True right after getting on, when the second press of a double press would get off again.
bool hasJustBoarded(const Character& player) {
    constexpr double moment = 0.6;
    static ObjectRef car;
    static double since = 0;
    if (std::exchange(car, player.carrier) != player.carrier) since = timeNow();
    return player.carrier && timeNow() - since < moment;
}

void leave(Moment& now) {
    Character& player = now.player;
    if (hasJustBoarded(player) || !player.isBus) return;
    std::string text = prompt(words("(A){vehicle}を降りる", "(A)Get Off {vehicle}"), Name(player.busName));
    const bool isLaden = hasBurden(player);
    if (!isLaden && isPublicCar(player.busName))  // (A) is for talking to people nearby
        text = onButton('B', text);
    const char button = now.offer(stopLine(player) + text + orPutDown(player), Main::se22, Moment::Line::lasting);
    if (button == 'B' && isLaden) return letGo(player);
    if (!button) return;
    player.standUp();
    getOff(player);
}

constexpr Action going[] = {fireAboard, drive, swing}, gettingOn[] = {skiLift, ski, takeBus, mount, takeBoard},
                 parked[] = {mount}, stepping[] = {leave};
}  // namespace

const Actions actions::riding = going, actions::rides = gettingOn, actions::vehicles = parked,
              actions::gettingOff = stepping;
