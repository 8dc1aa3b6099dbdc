/*
 * Names each medicine bottle after its number, in one of two languages, from a fixed table.
 */
#include "items/medicine.h"

#include "engine/files/data.h"
#include "engine/scene/object.h"
#include "ui/texts.h"

namespace {
ComponentType<Medicine> medicine("Medicine");
ComponentType<Syringe> syringe("Syringe");

struct Kind {
    const char *japanese, *second;
};
// The place in the table is the medicine's number, so a new row belongs at the end: one put in
// between would rename the bottles after it.
constexpr Kind kinds[] = {{"毒薬", "Poison"},
                          {"蘇生薬", "Survive liquid"},
                          {"睡眠薬", "Sleeping liquid"},
                          {"ゾンビ薬", "Zombie liquid"},
                          {"レモネード", "Lemonade"},
                          {"抗ゾンビ薬", "AntiZombie liquid"},
                          {"空腹薬", "Hungry"},
                          {"HP回復薬", "HP Recovery"},
                          {"冷凍薬", "Frozen"},
                          {"石化薬", "Petrified"},
                          {"身長減薬", "Small liquid"},
                          {"身長増薬", "Big liquid"},
                          {"巨人薬", "Giant liquid"},
                          {"小人薬", "Microman liquid"}};
}  // namespace

// Numbers below 0 or past the last row get the name for an unknown liquid, so the table is never
// read outside its bounds.
std::string medicineName(int no) {
    bool known = no >= 0 && no < int(std::size(kinds));
    return known ? words(kinds[no].japanese, kinds[no].second) : words("不明の薬", "Unknown liquid");
}

// Has to be called again whenever `no` changes, as `name` is a stored copy.
void Medicine::updateName() { name = medicineName(no); }

void Medicine::onStart() { updateName(); }
void Medicine::read(const Data& data) { no = data.whole("no", no); }
