// Who lives where, by slot: eight pupils in rooms that are always there, and the next twenty in the houses of the town,
// whose rooms are made when the player comes in. Everybody else lives out of town.
#pragma once
#include "engine/scene/object.h"

class Character;

namespace homes {
enum : int { flats = 4, townHouses = 8, outOfTown = 28 };  ///< the first slots that live there; houses come before
}

struct Rooms {
    ObjectRef door, sofa, bed;
};
/// The rooms of somebody whose rooms are always there; none of everybody else.
Rooms roomsOf(const Character& who);
/// What somebody does who has come home.
int stateAtHome(const Character& who);
/// The house in the town where somebody lives; none of those who live elsewhere.
ObjectRef townHouseOf(const Character& who);
vec3 doorstep(const Object& townHouse);
/// A pupil carries no school bag until the next school day, and it lies nowhere in the street.
void leaveBagAtHome(Character& who);
bool isBagAtHome(const Character& who);
