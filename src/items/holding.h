// Where things hang that people hold in a hand or carry along.
#pragma once
#include <string_view>

#include "engine/animation/animator.h"

class Character;

/// Things are made with the grip at their origin and their length along z.
struct CarryPlace {
    Bone bone = Bone::rightHand;
    vec3 at{0};           ///< from the bone's joint, on a body that stands as modelled
    vec3 along{0, 0, 1};  ///< where its length points
    vec3 upper{0, 1, 0};  ///< where its upper side looks
    vec3 size{1};
    quat turn() const;
};
CarryPlace placeInHand(std::string_view thing);
CarryPlace placeOnBody(std::string_view thing);
void hang(ObjectRef thing, ObjectRef bone, const CarryPlace& place);
/// The straps of a satchel lie over the shoulders of whoever wears it, and hang down otherwise.
void strap(const ObjectRef& bag, bool worn);
/// Whoever has it in the hand or stowed; none for what lies about.
Ref<Character> holderOf(const ObjectRef& thing);
/// Out of the hands or off the back of whoever has it.
void takeFromHolder(const ObjectRef& thing);
/// Nobody takes these off whoever has them.
bool staysWithOwner(const ObjectRef& thing);
/// Carts, classroom chairs and furniture fit neither on a back nor into a bag.
bool isBulky(const ObjectRef& thing);
/// Held before the chest, or pushed: no arm is left for anybody.
bool takesBothHands(const ObjectRef& thing);
/// The hand forgets what it held, wherever that is now.
void emptyHand(Character& who);
/// Back and head forget what they held: without a mask the name is seen again, without a hat all of the hair.
void emptyBack(Character& who);
/// Hand, back or head forgets this thing, whichever held it.
void forgetThing(Character& who, const ObjectRef& thing);
/// A thing that nobody holds any more is solid, and falls to wherever it lands.
void putDown(const ObjectRef& thing);
/// Whoever sits down, or drives off, lets go of what would stick through seat, table or saddle: it stands beside them.
void setDownBeside(Character& who, const Object& seat);
/// For whoever holds on with both hands: people are let go, and trays, carts and shields stand beside them.
void freeHands(Character& who);
/// Whoever sits at a table, or stands before one, puts down on it what is in the hand. False where there is none.
bool setDownOnTable(Character& who);
/// What is held without a hand: on the back, or the head.
bool hangsBehindHands(const ObjectRef& thing);
/// Puts down what the hand holds; what hung on the back doesn't fall there, but is laid ahead.
void setDown(Character& who);
/// Weapons and brooms have a place there; food and the like stay in a hand.
bool hangsOnBack(const ObjectRef& thing);
/// The right hand is needed: what it holds hangs on the back as long as this lives.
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
/// What the player has put into this bag falls before its feet.
void emptyBag(Character& player, const ObjectRef& bag);
