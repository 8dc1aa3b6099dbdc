// What a thing can be used for. The name of its object tells what it is.
#include "items/kinds.h"

#include <algorithm>
#include <unordered_map>

#include "character/character.h"
#include "combat/blades.h"
#include "combat/guns.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "engine/files/data.h"
#include "engine/scene/loader.h"
#include "items/medicines.h"
#include "items/tray.h"

bool isCalled(const ObjectRef& thing, std::initializer_list<const char*> names) {
    return thing && isOneOf(thing->name(), names);
}

// Either the tag or the name is enough to fix a thing in its place. The list of names is read
// once, at the first call.
bool isLoose(const Object& thing) {
    static const std::vector<std::string> fixed = Data::load("tables/item_names.json").field("fixed").texts();
    return !isOneOf(thing.tag(), {"StandStore", "CafeFood", "CafeFood2", "CafeFood3", "CafeFood4", "Kagu", "Toy"}) &&
           std::find(fixed.begin(), fixed.end(), thing.name().text()) == fixed.end();
}

// A bottle goes by its medicine, and a tray by the burger on it. Results of dishIn such as "no
// bun" or "unknown" don't end in "burger", so the tray then keeps its own name.
std::string thingName(const ObjectRef& thing) {
    if (!thing) return {};
    if (Ref<Medicine> bottle = thing->get<Medicine>()) return bottle->name;
    if (thing->name() == "tray")
        if (const std::string burger = dishIn(thing); burger.ends_with("burger")) return thingName(burger);
    return thingName(thing->name().text());
}

// Getting the key back from TL counts as having no text for it. The bare kind is shown then,
// without the "thing " in front.
std::string thingName(const std::string& kind) {
    const std::string key = "thing " + kind, name = Main::TL(key);
    return name == key ? kind : name;
}

// A model "foods/soup" gives "soup", unless the "eatable" list has that name already.
std::vector<std::string> furtherFoods() {
    constexpr std::string_view folder = "foods/";
    const std::vector<std::string> listed = Data::load("tables/item_names.json").field("eatable").texts();
    std::vector<std::string> further;
    for (const std::string& model : storedModels())
        if (model.starts_with(folder))
            if (std::string name = model.substr(folder.size());
                std::find(listed.begin(), listed.end(), name) == listed.end())
                further.push_back(std::move(name));
    return further;
}

// Looks the name up in a table made at the first call and kept from then on. The transparent hash
// lets a string_view be looked up without making a string of it.
int itemCode(std::string_view name, int from) {
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    static const auto* codes = [] {
        auto* made = new std::unordered_map<std::string, std::vector<int>, Hash, std::equal_to<>>;
        Data held = Data::load("tables/item_names.json").field("held");
        int first = 0;
        // Foods count from 0, weapons from 100 and items from 200. A list with more than 100 names
        // would run into the numbers of the next.
        for (const char* list : {"foods", "weapons", "items"}) {
            int code = first;
            for (const Data& one : held.field(list).list()) (*made)[one.asText()].push_back(code++);
            first += 100;
        }
        // These count on from 300 in the order furtherFoods gives them, so their numbers can shift
        // when models are added.
        for (const std::string& food : furtherFoods()) (*made)[food].push_back(first++);
        return made;
    }();
    const auto found = codes->find(name);
    if (found == codes->end()) return -1;
    // A name in several lists has several numbers, in rising order as the search needs. With 12
    // and 205, a `from` of 0 gives 12 and a `from` of 200 gives 205.
    const auto code = std::ranges::lower_bound(found->second, from);
    return code == found->second.end() ? -1 : *code;
}

// Counts in hundreds as itemCode does, but over Main's own lists: the third weapon is 102. The
// first list with the name wins.
int Main::getItemNo(std::string_view name) const {
    int first = 0;
    for (const auto* list : {&foods, &weapons, &items}) {
        if (auto found = std::find(list->begin(), list->end(), name); found != list->end())
            return first + int(found - list->begin());
        first += 100;
    }
    return -1;
}

bool Character::isFoods(ObjectRef ob) {
    return ob && ob->name() != "medicine" && std::find(foods.begin(), foods.end(), ob->name().text()) != foods.end();
}

// Numbers 0, 1 and 11 to 15 fall outside both ranges.
bool Character::isBuyFood(int num) { return (num >= 2 && num <= 10) || (num >= 16 && num <= 20); }

bool Character::isAimWeapon() const {
    if (isMobile && mobileNo == vehicle::helicopter) return true;
    return gunNamed(holdItem);
}

bool Character::isPistol() const {
    const Gun* gun = gunNamed(holdItem);
    return gun && gun->is(Gun::oneHanded);
}

bool Character::isSwingWeapon() const { return bladeNamed(holdItem); }

// False as well when there is nobody in that slot.
bool Character::unknown(int no2) {
    Ref<Character> who = person(no2);
    return who && isCalled(who->holdItem2, {"Anbumask", "Anbumask2"});
}
