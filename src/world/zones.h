// Functions that run when a person enters or leaves a zone. zone_sensor.cpp has a row for each zone. The functions are
// with their subjects: clothes in bathing.cpp, rackets and bats in games/courts.cpp.
#pragma once
#include "engine/physics/physics.h"

class Character;

struct Visit {
    Character& who;
    Object& zone;
    Ref<Collider> room;  ///< the zone's collider; none if it has been removed
    Component& sensor;   ///< runs routines that go on whatever the person does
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
/// Returns the school bag to a person who has put it down there.
void fetchBag(const Visit& here);

void takeRacket(const Visit& here);
void putRacketAway(const Visit& here);
void enterBattersBox(const Visit& here);
void leaveBattersBox(const Visit& here);
