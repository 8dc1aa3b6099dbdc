// What comes of walking into a zone, or out of it. zone_sensor.cpp has a row for each zone; what a row names stands
// with its subject: clothes in bathing.cpp, rackets and bats in games/courts.cpp.
#pragma once
#include "engine/physics/physics.h"

class Character;

struct Visit {
    Character& who;
    Object& zone;
    Ref<Collider> room;  ///< the zone's shape; none as soon as that is gone
    Component& sensor;   ///< runs what goes on there, whatever else the person does or stops doing
};
using OnWay = void (*)(const Visit& here);

void enterPool(const Visit& here);
void enterDeepWater(const Visit& here);
void leavePool(const Visit& here);
void enterHotSpring(const Visit& here);
void leaveHotSpring(const Visit& here);
void enterBath(const Visit& here);
void leaveBath(const Visit& here);
void leaveSlope(const Visit& here);
/// Whoever has put the school bag down there takes it along.
void fetchBag(const Visit& here);

void takeRacket(const Visit& here);
void putRacketAway(const Visit& here);
void enterBattersBox(const Visit& here);
void leaveBattersBox(const Visit& here);
