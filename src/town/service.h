// Being served: a turn in a queue, an order, and whoever brings it. Cafe, burger shop and stands share this, and the
// player may stand on either side of the counter. The order itself is a record of the guest's, see town/needs.h.
//     Visit visit(guest, Counter::cafe);
//     if (co_await askFor(guest, "Cake")) ...   // the hand holds it, and it is paid for
#pragma once
#include "character/character.h"
#include "character/claims.h"

/// As long as it lasts, somebody is a guest there, and may order. It ends early when the order is taken from the guest.
class Visit {
public:
    Visit(Character& guest, Counter counter);
    Visit(const Visit&) = delete;
    Visit& operator=(const Visit&) = delete;
    ~Visit();

private:
    Ref<Character> guest_;
};

/// Waits until nobody has the turn, and takes it; none for somebody who doesn't want it any more. `keeper` owns the
/// number.
Routine<Claim> queueFor(Character& who, Ref<Component> keeper, int& turn, bool (*wants)(const Character&));
/// Goes to a shop's queue, waits for its turn there, and says when that has come.
Routine<Claim> waitForTurn(Character& who, ObjectRef queue, int& turn, bool (*wants)(const Character&));

/// Says what somebody would like until it is in the hand, sends back anything else, and pays. False when nobody comes.
Routine<bool> askFor(Character& guest, std::string dish);
/// Has it said what it would like, and a hand free for it? Whoever serves asks this first.
bool isWaitingFor(const Character& guest, Counter counter);
/// Puts a dish into the hand of somebody who waits for one; false when nobody does any more.
bool serve(Character& guest, const ObjectRef& dish);
/// Out of the counter's kitchen. None for what it doesn't have.
ObjectRef makeDish(Counter counter, const std::string& dish);
/// In short, for whoever asks once more.
void repeatOrder(Character& guest);
/// Is somebody's order its own to bring, or its scissors waited for?
bool hasCustomer(const Character& clerk);
