// How guests are served: their turn in a queue, their order, and the clerk who brings it. Cafe, burger shop and stands
// share this, and the player may stand on either side of the counter. The order is a record of the guest, see
// town/needs.h.
//     Visit visit(guest, Counter::cafe);
//     if (co_await askFor(guest, "Cake")) ...   // the guest holds a paid cake
#pragma once
#include "character/character.h"
#include "character/claims.h"

/// Makes somebody a guest of a counter as long as this object lives. It ends early if the order is cancelled.
class Visit {
public:
    Visit(Character& guest, Counter counter);
    Visit(const Visit&) = delete;
    Visit& operator=(const Visit&) = delete;
    ~Visit();

private:
    Ref<Character> guest_;
};

/// Waits until the turn is free, and claims it. None if the person doesn't want it any more. `keeper` owns the variable
/// `turn`.
Routine<Claim> queueFor(Character& who, Ref<Component> keeper, int& turn, bool (*wants)(const Character&));
/// Walks to a shop's queue, waits for the turn there, and announces it.
Routine<Claim> waitForTurn(Character& who, ObjectRef queue, int& turn, bool (*wants)(const Character&));

/// Repeats the order until the dish is in the guest's hand, sends back wrong dishes, and pays. False if nobody serves.
Routine<bool> askFor(Character& guest, std::string dish);
/// True if the guest has ordered and has a free hand. Check this before serving.
bool isWaitingFor(const Character& guest, Counter counter);
/// Gives the dish to a guest who waits for one. False if they don't wait any more.
bool serve(Character& guest, const ObjectRef& dish);
/// A new dish of this counter. None if it doesn't exist there.
ObjectRef makeDish(Counter counter, const std::string& dish);
/// Repeats the order in a few words when somebody asks again.
void repeatOrder(Character& guest);
/// True if the clerk has an order to bring, or a customer waiting for a haircut or clothes.
bool hasCustomer(const Character& clerk);
