// Where the delinquents hang about, and their rides through the town. They ask for their motorbikes back when somebody
// sits on them; if that person stays, they walk.
#include "character/character.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"
#include "world/rides/vehicles.h"

namespace {
/// True if the path there leads into or through a house.
bool leadsIndoors(vec3 from, vec3 to) {
    constexpr float step = 1.5f, head = 1.7f, ceiling = 7;
    const std::vector<vec3> corners = nav::findPath(from, to).corners;
    for (size_t i = 1; i < corners.size(); i++) {
        const int steps = int(glm::distance(corners[i - 1], corners[i]) / step) + 1;
        for (int k = 1; k <= steps; k++) {
            const vec3 at = glm::mix(corners[i - 1], corners[i], float(k) / float(steps));
            if (castRay(at + vec3(0, head, 0), vec3(0, 1, 0), ceiling)) return true;
        }
    }
    return false;
}

/// A point nearby that can be reached in the open, or the current position if there is none.
vec3 nextStop(Character& who) {
    const vec3 here = who.object().position();
    for (int tries = 0; tries < 20; tries++)
        if (const vec3 found = who.getEscapePos(20); !leadsIndoors(here, found)) return found;
    return here;
}

Routine<> tour(Character& who) {
    for (int leg = 0; leg < 5; leg++) {
        co_await who.gotoPos(nextStop(who));
        co_await who.scaledWait(0, 3);
    }
}

/// Walks to a vehicle, in up to three attempts.
Routine<bool> reach(Character& who, ObjectRef vehicle) {
    constexpr float beside = 1.4f;
    for (int tries = 0; tries < 3; tries++) {
        who.goalBias = vec3(0);
        co_await who.walkTo(vehicle);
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
    logNote("#" + std::to_string(who.no) + " bad State Start");
    co_await seconds(2);
    who.showTalkText("");
    who.speed = randomFloat(1, 2);
    if (who.type == badBoy) co_await rideAbout(who, vehicle::motorbike, mark::hangoutBicycles);
    if (who.no == slot::gangLeader) co_await rideAbout(who, vehicle::scooter, mark::hangoutGate);
    const size_t hangout = who.type != badGirl || !takesOutfits(who.model) ? mark::hangoutBicycles
                           : who.model == build::usual                     ? mark::hangoutGate
                                                                           : mark::hangoutLamp;
    const ObjectRef place = landmark(who.main2, hangout);
    if (!place || !co_await who.gotoPos(place->position())) co_return;
    if (chance(0.1f)) co_return who.goOnWith(st::inBox);  // nobody finds them there
    who.object().setRotation(place->rotation());
    for (;; co_await seconds(1))  // also after standing up for a talk
        if (isFree(who) && !isOffFeet(who)) takePose(who, Pose::squat);
}
