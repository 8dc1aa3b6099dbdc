/*
 * Moves the tram in a straight line towards one of two street corners and swaps the goal on
 * arrival, after telling the road users where it is and asking them how far it may go.
 */
#include "world/rides/tram.h"

#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "world/rides/traffic.h"

namespace {
ComponentType<tram> type("Tram");
constexpr RoadUser::Size size{6.5f, 1.2f, true};
}  // namespace

void tram::onStart() {
    main_ = gameManager();
    if (ObjectRef streets = find("/CarAI")) cars = streets->get<CarAI>();
}

void tram::onFrame() {
    if (!main_ || main_->pause || !cars || size_t(next) >= cars->pt.size()) return;
    const vec3 at = object().position(), goal = cars->pt[size_t(next)]->position();
    RoadUser& me = roadUser(*this, size);
    me.at = at, me.ahead = normalized(goal - at);
    // With a pace of 3 it slows down from 1.5 metres before the player: at 1 metre it goes 2.
    const float pace = std::min(speed * Main::speed2 * Main::speed4, 2 * wayToPlayer(me));
    const float step = std::min(pace * frameTime, freeWay(me));
    if (step > 0) object().setPosition(moveTowards(at, goal, step));
    if (glm::distance(object().position(), goal) < 0.6f) next = next == 13 ? 2 : 13;
}
