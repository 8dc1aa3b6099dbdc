// How people hold things in a hand, or carry them on the back or the head.
#pragma once
#include <string_view>

#include "engine/animation/animator.h"

class Character;

/// How a carried thing hangs on a bone. The model of a thing has its grip at the origin and its length along z.
struct CarryPlace {
    Bone bone = Bone::rightHand;
    vec3 at{0};           ///< offset from the bone's joint in metres, with the body in its modelled pose
    vec3 along{0, 0, 1};  ///< the direction of the thing's length
    vec3 upper{0, 1, 0};  ///< the direction of the thing's upper side
    vec3 size{1};
    quat turn() const;
};
CarryPlace placeInHand(std::string_view thing);
CarryPlace placeOnBody(std::string_view thing);
void hang(ObjectRef thing, ObjectRef bone, const CarryPlace& place);
/// Lays the straps of a satchel over the shoulders while it's worn. Otherwise they hang down.
void strap(const ObjectRef& bag, bool worn);
/// The person who has this thing in the hand, on the back or on the head. Null when nobody has it.
Ref<Character> holderOf(const ObjectRef& thing);
/// Makes the person who has this thing drop it.
void takeFromHolder(const ObjectRef& thing);
/// Things that nobody may take from the person who has them.
bool staysWithOwner(const ObjectRef& thing);
/// Is it a cart, a classroom chair or furniture? These fit neither on a back nor into a bag.
bool isBulky(const ObjectRef& thing);
/// Does holding this thing need both hands, so that no arm is left to hold a person?
bool takesBothHands(const ObjectRef& thing);
/// Clears everything this person knows about the thing in the hand. The thing itself stays where it is.
void emptyHand(Character& who);
/// Clears the slot of the thing on the back or the head. Without a mask the person's name shows again, without a hat
/// all of the hair.
void emptyBack(Character& who);
/// Clears the hand or the back of this person, whichever holds `thing`.
void forgetThing(Character& who, const ObjectRef& thing);
/// Makes a thing solid that nobody holds any more, and lets it fall.
void putDown(const ObjectRef& thing);
/// Puts a person's thing on the ground beside a seat, unless the thing is thinner than `thinnest` metres.
void standBeside(Character& who, ObjectRef thing, const Object& seat, float thinnest = 0);
/// For a person who sits down or drives off. A thick thing in the hand would go through the seat, the table or the
/// saddle, so it's put down beside them.
void setDownBeside(Character& who, const Object& seat);
/// For a person who needs both hands. They let go of the people they hold, and put down trays, carts and shields beside
/// them.
void freeHands(Character& who);
/// Puts the thing in the hand on the table this person sits at or stands in front of. False where there is no table.
bool setDownOnTable(Character& who);
/// Does this thing hang on the back or the head, though it counts as held in the hand?
bool hangsBehindHands(const ObjectRef& thing);
/// Puts down the thing in the hand. One that hung on the back is laid in front of the person instead of falling behind
/// them.
void setDown(Character& who);
/// Does this thing have a place on the back, as weapons and brooms have? Food and the like stay in a hand.
bool hangsOnBack(const ObjectRef& thing);
/// Frees the right hand: as long as this object lives, the thing it held hangs on the back, if there's room.
class FreeHand {
public:
    explicit FreeHand(Character& who);
    FreeHand(const FreeHand&) = delete;
    FreeHand& operator=(const FreeHand&) = delete;
    ~FreeHand();

private:
    Ref<Character> who_;
    ObjectRef thing_;
};
/// Drops everything the player has put into this bag at their feet.
void emptyBag(Character& player, const ObjectRef& bag);
