#include "world/rides/traffic.h"

#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "world/markers.h"

namespace {
ComponentType<CarAI> traffic("CarAI");
ComponentType<Car> cars("Car");
ComponentType<bus> buses("Bus");
ComponentType<tram> trams("Tram");
ComponentType<lift> lifts("Lift");
}  // namespace

void CarAI::onStart() { pt = listed(object(), "pt"); }

void Car::onStart() { rb = object().get<Body>(); }

void bus::read(const Data& data) { wayPath_ = data.text("way", wayPath_); }

void bus::onStart() {
    way.clear();
    if (ObjectRef line = find(wayPath_))
        for (Object& point : line->children()) way.push_back(point);
}

void tram::onStart() {
    if (ObjectRef streets = find("/CarAI")) cars = streets->get<CarAI>();
}

void lift::read(const Data& data) {
    no = data.whole("no", no);
    next = data.whole("next", next);
}
