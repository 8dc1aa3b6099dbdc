// Places for one person at a time: chairs, stools, benches, beds and cabins. The place itself records who has it
// (`chair`, in markers.h). The player and others use the same functions.
//     if (isTaken(*place, who)) return;
//     who.seat = takeSeat(who, place);  // until this person leaves
#pragma once
#include "character/claims.h"
#include "character/poses.h"

/// A person's claim to a place, while they sit there or are on the way. Gives the place back by itself.
struct Seat : Claim {
    Seat() = default;
    Seat(Claim&& claim, ObjectRef where) : Claim(std::move(claim)), place(std::move(where)) {}
    void giveBack() {
        Claim::giveBack();
        place = nullptr;
    }
    ObjectRef place;  ///< none once it is given back
};

/// True if somebody else has the place, sits or lies on it, or is on the way to it. Compares positions, since a bed may
/// have several names.
bool isTaken(const Object& place, const Character& who);
/// The slot of that person, who may still be far away; -1 if the place is free for `who`.
int takenBy(const Object& place, const Character& who);
/// Slot of the person who has the place; -1 none.
int whoHas(const Object& place);
/// Takes a place; none if somebody else has it.
Seat takeSeat(const Character& who, const ObjectRef& place);
/// True if the player, or a friend who joins them, may sit down there: the place is empty, and its owner is still some
/// metres away. People on their own way keep to `isTaken`.
bool mayComeFirst(const Object& place, const Character& who);
/// Takes such a place. Its former owner looks for something else to do.
Seat comeFirst(const Character& who, const ObjectRef& place);
/// Takes the nearest free place; none if all are taken.
Seat takeNearest(const Character& who, const std::vector<ObjectRef>& places);
/// Where a person stands before sitting or lying down there, and after getting up: in front of the seat, or beside it
/// if a table is in the way. Returns the place itself if people can walk there, such as a cushion on the floor.
vec3 beforeSeat(const Character& who, const Object& place);
/// Moves a person onto a place, or onto the chair behind it if the place is a mark in front of a desk.
void placeOn(Character& who, const Object& place, Pose pose = Pose::sit);
/// Moves a person onto a place in the pose that suits it: sitting, typing, kneeling or lying. Check `isTaken` before.
void settle(Character& who, const Object& place);
/// Turns the camera to the side of a bed, a low table or a barber's chair. Elsewhere the quilt would hide the sleeper,
/// or a guest or the hairdresser would be in the way.
void lookFromBeside(const Character& player, const Object& place);
/// Lays a person down on a bed, with the head on the pillow at its far end.
void lieDownOn(Character& who, const Object& bed);
