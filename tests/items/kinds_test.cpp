/*
 * Checks the tables that turn a thing's name into its number and tell food and drink from the
 * rest, by names alone. The objects are bare ones, created only to carry a name.
 */
#include "items/kinds.h"

#include <doctest/doctest.h>

#include "character/people.h"

TEST_CASE("a thing's name tells its item number and whether it is food") {
    People people;
    struct Row {
        const char* name;
        int held, gift;
        bool eaten;
    };
    // -1 means that there is no number, since 0 is a real one (Cola). Case matters: "chair" and
    // "Chair" differ. Food doesn't need a number, as "burger" shows.
    for (const Row& row :
         {Row{"Cola", 0, 0, true}, Row{"Tuna", 14, -1, true}, Row{"medicine", 13, 13, false}, Row{"fish", 10, 10, true},
          Row{"chair", 101, 101, false}, Row{"Chair", 257, 202, false}, Row{"swimRing1", 21, -1, false},
          Row{"burger", -1, -1, true}, Row{"Parfait_03", 100, -1, true}, Row{"bag", 204, 14, false},
          Row{"flower6", 191, -1, false}, Row{"nothing", -1, -1, false}}) {
        CAPTURE(row.name);
        CHECK(itemCode(row.name) == row.held);
        CHECK(people.main->getItemNo(row.name) == row.gift);
        CHECK(Character::isFoods(createObject(row.name)) == row.eaten);
    }
    CHECK_FALSE(Character::isFoods(nullptr));
}

TEST_CASE("drinks are told from other food") {
    People people;
    for (const char* drink : {"Cola", "coffee", "Beer"}) CHECK_MESSAGE(Character::isDrink(createObject(drink)), drink);
    CHECK_FALSE(Character::isDrink(createObject("Parfait_01")));
}
