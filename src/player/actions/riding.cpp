// Getting on and off whatever carries the player.
#include "engine/animation/animator.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "player/actions/actions.h"
#include "world/landmarks.h"
#include "world/rides/bus.h"
#include "world/rides/rides.h"
#include "world/rides/ski_board.h"
#include "world/rides/vehicles.h"

namespace {
bool isNear(const Moment& now, const ObjectRef& place, float reach) {
    return place && glm::distance(place->position(), now.player.object().position()) < reach;
}

/// "(A)Ride bicycle": carriers are called by plain words.
std::string prompt(std::string text, const Name& carrier) {
    const std::string key = "thing " + carrier.text();
    return filled(std::move(text), {{"vehicle", Main::TL(key)}});
}

void drive(Moment& now) {
    if (!now.player.isMobile) return;
    const bool flies = now.player.mobileNo == vehicle::helicopter;
    const std::string_view text =
        flies ? wording("(A)降りる (L)下降 (R)上昇", "(A)降落 (L)下 (R)上") : wording("(A)降りる", "(A)降落");
    if (now.offer(text, "", Moment::Line::lasting) != 'A') return;
    getOff(now.player);
    now.player.playSound(Main::se22);
}

void skiLift(Moment& now) {
    Character& player = now.player;
    if (player.isMobile || !isNear(now, now.main.liftStart, 2)) return;
    if (now.offer(wording("(A)リフトに乗る", "(A)ride lift"))) player.start(rideSkiLift(player));
}

void ski(Moment& now) {
    if (!now.player.isSki) return;
    if (now.offer(wording("(A)ボードを降りる", "(A)Get Off Board"), Main::se22, Moment::Line::lasting))
        getOff(now.player);
}

void takeBus(Moment& now) {
    if (now.player.isBus) return;
    for (size_t stop : {mark::busStopTown, mark::busStopBeach})
        if (isNear(now, landmark(now.main.main2, stop), 0.6f)) {
            if (now.offer(wording("(A)バスに乗る", "(A)Take the Bus"))) boardBusWithCompany(now.player);
            return;
        }
}

void mount(Moment& now) {
    Character& player = now.player;
    if (player.isStraddle >= 0 || player.isSitdown || player.titan < 1 || now.held({"cart"})) return;
    for (int code = 0; code < int(std::size(vehicles)); code++) {
        const ObjectRef vehicle = vehicleAt(code);
        if (driverOf(code) >= 0 || !isNear(now, vehicle, vehicles[code].reach)) continue;
        if (!now.offer(prompt(words("(A){vehicle}に乗る", "(A)Ride {vehicle}"), vehicle->name()))) return;
        mountVehicle(player, code);
        Main::SendAnalyticsEvent("ride " + vehicle->name().text());
        return;
    }
}

void takeBoard(Moment& now) {
    Character& player = now.player;
    const ObjectRef board = now.thing({"Ski"});
    if (!board || holderOf(board) || isBulky(player.holdItem) || now.held({"Ski"}) || isCalled(player.holdItem2, {"Ski"})) return;
    switch (now.offer(wording("ボード\n(A)乗る (B)拾う", "Board\n(A)Ride (B)Pick up"))) {
        case 'A':
            return rideBoard(player, board);
        case 'B':
            player.start(player.itemPickup(board));
    }
}

void leave(Moment& now) {
    Character& player = now.player;
    if (!player.isBus) return;
    const std::string text = prompt(words("(A){vehicle}を降りる", "(A)Get Off {vehicle}"), Name(player.busName));
    if (now.offer(text, Main::se22, Moment::Line::lasting)) getOff(player);
}

constexpr Action going[] = {drive, skiLift, ski}, gettingOn[] = {takeBus, mount, takeBoard}, stepping[] = {leave};
}  // namespace

const Actions actions::riding = going, actions::rides = gettingOn, actions::gettingOff = stepping;
