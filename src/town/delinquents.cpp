// Where the delinquents hang about, and their rounds through the town. They want their motorbikes back from whoever
// sits on them; but who doesn't listen keeps them, and they walk.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"

namespace {
Routine<> tour(Character& who) {
    for (int leg = 0; leg < 5; leg++) {
        co_await who.gotoPos(who.getEscapePos(20));
        co_await who.scaledWait(0, 3);
    }
}

/// Three tries.
Routine<bool> reach(Character& who, ObjectRef vehicle) {
    constexpr float beside = 1.4f;
    for (int tries = 0; tries < 3; tries++) {
        who.goal = vehicle;
        who.goalNo = -1;
        who.goalBias = vec3(0);
        co_await who.walkToGoal();
        if (vehicle && glm::distance(vehicle->position(), who.object().position()) < beside) co_return true;
        co_await seconds(1);
    }
    co_return false;
}

Routine<> rideAbout(Character& who, int code, size_t hangout) {
    const ObjectRef vehicle = vehicleAt(code), place = landmark(who.main2, hangout);
    if (!vehicle || !place) co_return;
    const vec3 parking = place->position() - vec3(2, 0, 2);
    if (who.isMobile) {
        who.speed = 4;
        co_await tour(who);
    } else {
        who.speed = 3;
        if (!co_await reach(who, vehicle)) co_return;
        if (const Ref<Character> other = person(driverOf(code)); other && other != &who) {
            who.personalSpace();
            who.LookAtNow(other->no);
            who.showTalkText(words("降りろ！", "Get Off!"));
            co_await who.scaledWait(4, 4);
            who.LookAtNow(other->no);
            co_return;
        }
        mountVehicle(who, code);
    }
    who.speed = 4;
    co_await who.gotoPos(parking);
    if (chance(0.3f)) {
        co_await tour(who);
        co_await who.gotoPos(parking);
    }
    getOff(who);
}
}  // namespace

Routine<> hangAbout(Character& who) {
    constexpr int scooterRider = 63;
    logNote("#" + std::to_string(who.no) + " bad State Start");
    co_await seconds(2);
    who.showTalkText("");
    who.speed = randomFloat(1, 2);
    if (who.type == badBoy) co_await rideAbout(who, vehicle::motorbike, mark::hangoutBicycles);
    if (who.no == scooterRider) co_await rideAbout(who, vehicle::scooter, mark::hangoutGate);
    const size_t hangout = who.type != badGirl || !takesOutfits(who.model) ? mark::hangoutBicycles
                           : who.model == build::usual                     ? mark::hangoutGate
                                                                           : mark::hangoutLamp;
    const ObjectRef place = landmark(who.main2, hangout);
    if (!place || !co_await who.gotoPos(place->position())) co_return;
    if (chance(0.1f)) co_return who.goOnWith(st::inBox);  // nobody finds them there
    who.object().setRotation(place->rotation());
    who.pose("SitDown3", true);
    who.isSitdown = true;
}
