/*
 * Moves a cabin round a closed loop of four landmarks and exchanges its passengers on the way. In
 * each unpaused frame the cabin spends that frame's distance on the way to the next landmark, and
 * what it does on arrival depends on the landmark's index. Boarding notes the cabin's number in
 * the passenger, and letting out goes by that number, so it has to differ from the other cabins'
 * numbers.
 */
#include "world/rides/ropeway.h"

#include <algorithm>

#include "character/everybody.h"
#include "combat/bodies.h"
#include "engine/base/random.h"
#include "engine/files/data.h"
#include "engine/nav/navigation.h"
#include "engine/scene/scene.h"
#include "player/steering.h"
#include "world/rides/rides.h"

namespace {
ComponentType<lift> type("Lift");
}

void lift::read(const Data& data) {
    no = data.whole("no", no);
    next = data.whole("next", next);
}

void lift::onStart() {
    main_ = gameManager();
    gates_ = find("/Mountain/top station/gates");
}

/// Opens the platform's gates while a cabin is there: without one there is nothing but air behind them. A gate doesn't
/// close on people.
void lift::moveGates() {
    constexpr float near = 4, clear = 1.5f;
    if (!gates_) return;
    const auto isFree = [](const Object& gate) {
        for (const Character& who : everybody())
            if (glm::distance(who.object().position(), gate.position()) < clear) return false;
        return true;
    };
    const auto isHere = [&](const Object& gate) { return glm::distance(gate.position(), object().position()) < near; };
    for (Object& gate : gates_->children())
        if (gate.isOn() && isHere(gate)) {
            gate.setOn(false);
            opened_.push_back(gate);
        }
    // A gate stays in the list until the cabin has left and nobody stands within `clear`, so
    // closing is tried again at each later check.
    std::erase_if(opened_, [&](const ObjectRef& gate) {
        if (isHere(*gate) || !isFree(*gate)) return false;
        gate->setOn(true);
        return true;
    });
}

void lift::onFrame() {
    if (!main_ || main_->pause) return;
    constexpr int often = 6;
    if (frameNumber() % often == 0) moveGates();
    float step = speed * Main::speed2 * Main::speed4 * frameTime;
    // What is left of the step after a landmark goes into the next stretch: with a step of 5 and 2
    // metres to go, 3 remain. The limit of four ends the loop even if landmarks coincide.
    for (int marks = 0; step > 0 && marks < 4; marks++) {
        const ObjectRef station = landmark(main_->main2, cross[size_t(next)]);
        if (!station) return;
        const vec3 at = object().position(), way = station->position() - at;
        object().setPose(moveTowards(at, station->position(), step), lookYaw(way, object().rotation()));
        if (step < glm::length(way)) return;
        step -= glm::length(way);
        if (next == 0) takeWaiting();
        if (next == 1 || next == 2) letOut();  // at the top station, before and after the cabin turns
        next = (next + 1) % 4;
    }
}

void lift::takeWaiting() {
    std::vector<Character*> waiting;
    for (Character& who : everybody())
        if (who.rideLiftNo == -1 && who.state == st::liftStop1 && isAwake(who) && !who.strapped && !bearerOf(who) &&
            flatDistance(who.object().position(), object().position()) < reach)
            waiting.push_back(&who);
    // Draws at random, so that the order of the list doesn't decide who gets a seat. The first
    // refusal means a full cabin; those left over get no number here and can take a later one.
    while (!waiting.empty()) {
        const size_t chosen = size_t(randomInt(0, int(waiting.size()) - 1));
        Character& who = *waiting[chosen];
        waiting.erase(waiting.begin() + long(chosen));
        if (!sitInCar(who, object())) return;
        who.rideLiftNo = no;
    }
}

void lift::letOut() {
    const ObjectRef top = landmark(main_->main2, mark::slopeTop);
    if (!top) return;
    constexpr float apart = 0.9f;
    float round = 0;  // each passenger gets off to another side
    for (Character& who : everybody()) {
        // A steered person without this cabin's number who rests the stick stays aboard.
        const ObjectRef floor = isSteered(who) && pushesStick(who) ? carrierOf(who) : nullptr;
        // Lets the player out who pushes the stick, or they would walk against the cabin's wall and ride down again.
        if (floor && floor->getAbove<lift>() == this) {
            getOff(who);
            continue;
        }
        if (who.rideLiftNo != no) continue;
        if (who.state == st::liftStop1) who.state = st::ski;  // unless they were called meanwhile
        stepOff(who);
        // Six passengers stand at 60, 120 and so on to 360 degrees, 0.9 metres from their
        // neighbours.
        const vec3 aside = yaw(round += 60) * vec3(0, 0, apart);
        who.object().setPose(nav::walkStraight(top->position(), top->position() + aside), top->rotation());
        who.personalSpace();
    }
}
