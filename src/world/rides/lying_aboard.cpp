// People who fall inside a bus, a tram or a cabin: they lie on its floor and ride along until they get up or are
// dragged out.
#include <algorithm>

#include "character/everybody.h"
#include "character/poses.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/physics/physics.h"
#include "engine/physics/ragdoll.h"
#include "engine/scene/scene.h"
#include "social/company.h"
#include "world/rides/bus.h"
#include "world/rides/public_cars.h"
#include "world/rides/rides.h"
#include "world/rides/ropeway.h"

namespace {
ObjectRef carAround(const Character& who) {
    ObjectRef car = carrierOf(who);
    if (who.isMobile || !car) return nullptr;
    if (const Ref<Body> body = car->getAbove<Body>()) car = body->object();  // seats are children of the bus
    if (const ObjectRef floor = car->childNamed("liftFloor")) car = floor;
    return isPublicCar(car->name().text()) ? car : nullptr;
}

ObjectRef carBelow(const Character& who) {
    constexpr float lift = 0.1f, deep = 1.2f;
    const vec3 hips = who.playerHipmaster->position();
    const Hit floor = castRay(hips + vec3(0, lift, 0), {0, -1, 0}, deep, seesStandard);
    return floor && isPublicCar(floor.object->name().text()) ? floor.object : nullptr;
}

void lieOn(Character& who, const ObjectRef& car) {
    who.object().setParent(car);
    who.carrier = car;
    who.isBus = bool(car);
    who.busName = car ? car->name().text() : std::string();
    who.ridesWith = who.rideLiftNo = -1;
}

/// Lets a person off the tram, which has no stops.
Routine<> leaveTram(Character& who) {
    while (isInCar(who) && who.ridesWith < 0) {
        co_await seconds(3);
        if (!isFree(who)) continue;
        getOff(who);
        co_return who.newGoal();
    }
}

int numberOf(const Main& main, const Object& cabin) {
    if (const Ref<lift> car = cabin.getAbove<lift>()) return car->no;
    const auto found = std::find(main.kanranGondra.begin(), main.kanranGondra.end(), &cabin);
    return found == main.kanranGondra.end() ? -1 : int(found - main.kanranGondra.begin());
}
}  // namespace

bool isInCar(const Character& who) { return bool(carAround(who)); }

void fallAboard(Character& who) {
    const ObjectRef car = carAround(who);
    if (!car) return getOff(who);
    if (who.strapped) takePose(who, Pose::stand);
    who.strapped.reset();
    lieOn(who, car);
}

void lieAboard(Character& who) {
    const Ref<Ragdoll> limbs = who.modelObject ? who.modelObject->get<Ragdoll>() : nullptr;
    if (!limbs || !who.playerHipmaster || (who.object().parent() && !who.carrier)) return;
    const bool isDragged = bool(bearerOf(who));
    ObjectRef car = carAround(who);
    if (isDragged || (!car && !limbs->atRest())) {
        const ObjectRef below = carBelow(who);
        if (below != car || car != who.carrier) lieOn(who, car = below);
    }
    constexpr float anywhere = 100;
    limbs->cabin = {car, car && !isDragged ? publicCar(car->name().text())->lying : vec2(anywhere)};
    if (car) who.dropPositionY = who.object().position().y;  // the cabin's descent is no fall
}

void standUpAboard(Character& who) {
    const ObjectRef car = carAround(who);
    if (!car || isSteered(who)) return;
    if (hasDoors(car->name().text())) {
        standOnFloor(who, *car);
        if (car->name() == "Tram") befall(who, leaveTram(who));
        return;
    }
    who.isBus = false;
    if (sitInCar(who, car))
        who.rideLiftNo = numberOf(*who.main, *car);
    else
        getOff(who);
}
