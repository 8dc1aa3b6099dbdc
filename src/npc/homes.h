// Where people live, by slot. Eight students have rooms that always exist. The next twenty live in the town's houses,
// whose rooms are built when the player enters. Everybody else lives out of town.
#pragma once
#include "engine/scene/object.h"

class Character;

namespace homes {
/// The first slot that lives in each kind of home. Slots below `flats` live in houses.
enum : int { flats = 4, townHouses = 8, outOfTown = 28 };
}  // namespace homes

struct Rooms {
    ObjectRef door, sofa, bed;
};
/// The person's rooms if they always exist, otherwise none.
Rooms roomsOf(const Character& who);
/// The activity of a person who has come home.
int stateAtHome(const Character& who);
/// The person's house in the town. Nothing for people who live elsewhere.
ObjectRef townHouseOf(const Character& who);
vec3 doorstep(const Object& townHouse);
/// Puts the school bag away until the next school day, so that it doesn't lie in the street.
void leaveBagAtHome(Character& who);
bool isBagAtHome(const Character& who);
