// Whatever one person at a time sits or lies on, or shuts itself into: chair, stool, bench, bed, cabin. The thing
// itself bears the mark that says who has it (`chair`, in markers.h). The player asks in the same way as everybody.
//     if (isTaken(*place, who)) return;
//     who.seat = takeSeat(who, place);  // until it walks off
#pragma once
#include "character/claims.h"
#include "character/poses.h"

/// Somebody's place: it sits there, or is on the way. Gives itself back.
struct Seat : Claim {
    Seat() = default;
    Seat(Claim&& claim, ObjectRef where) : Claim(std::move(claim)), place(std::move(where)) {}
    void giveBack() {
        Claim::giveBack();
        place = nullptr;
    }
    ObjectRef place;  ///< none as soon as it is given back
};

/// Does somebody else have it, sit or lie on it, or is on the way to it? A bed may have several names: what counts is
/// where it stands.
bool isTaken(const Object& place, const Character& who);
/// Who that is; -1 when it is free for this person.
int takenBy(const Object& place, const Character& who);
/// Slot of whoever has it; -1 when it is free.
int whoHas(const Object& place);
/// None when somebody else has it.
Seat takeSeat(const Character& who, const ObjectRef& place);
/// Is it empty, and whoever has it, if anybody, still some way off?
bool mayComeFirst(const Object& place, const Character& who);
/// At noon each table of the canteen is somebody's before anybody is there: who comes first sits. Elsewhere only on
/// what is free.
bool maySitOn(const Object& place, const Character& who);
/// Takes it also from somebody who is that far away, and finds another one later.
Seat comeFirst(const Character& who, const ObjectRef& place);
/// The nearest free one; none when all are taken.
Seat takeNearest(const Character& who, const std::vector<ObjectRef>& places);
/// Onto it; onto the chair, where the place is only the mark before it to which people walk.
void placeOn(Character& who, const Object& place, Pose pose = Pose::sit);
/// Takes the place on it, and the pose that it asks for: sits, types, kneels or lies there. Ask `isTaken` before.
void settle(Character& who, const Object& place);
/// From the foot a quilt hides who lies under it, and at a low table the eye would be where the guest kneels.
void lookFromBeside(const Character& player, const Object& place);
/// With free arms, and the head on the pillow, which is at the far end.
void lieDownOn(Character& who, const Object& bed);
