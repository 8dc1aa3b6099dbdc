// Eating and drinking: what it does to people, and what happens after food that nobody should eat. A meal that is
// stolen, thrown or gone has no effect.
#include <optional>

#include "character/character.h"
#include "character/claims.h"
#include "character/everybody.h"
#include "combat/dying.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/tray.h"
#include "town/errands.h"
#include "town/purse.h"
#include "ui/texts.h"

namespace {
bool isZombieHead(std::string_view name) { return isOneOf(name, {"ZomOyaji_head", "zgirl_head"}); }
}  // namespace

bool Character::isDrink(ObjectRef ob) {
    return ob && isOneOf(ob->name(), {"Cola", "water_bottle", "Milk", "Milk2", "drink", "Wine_1", "Wine_2", "Soda_01",
                                      "Soda_02", "Soda_03", "Bottle_01", "Bottle_02", "Bottle_03", "coffee", "Beer"});
}

void Character::EatOrDrinkSound() {
    if (!holdItem) return;
    float drunk = 0;
    if (holdItem->name() == "tray2") {
        Ref<tray> plate = holdItem->get<tray>();
        ObjectRef dish = plate ? nextDish(*plate) : nullptr;
        if (isDrink(dish) && !isOneOf(dish->name(), {"Cola", "water_bottle", "Milk", "Milk2", "drink"})) drunk = 10;
    } else if (isDrink(holdItem)) {
        drunk = 20;
    } else if (holdItem->name() != "tray" && !isFoods(holdItem)) {
        return;
    }
    urine += drunk;
    playSound(drunk > 0 ? Main::se23 : Main::se24);
}

namespace {
struct Meal {
    float hunger, mood, strength;
};
constexpr Meal snack{50, 0, 30}, lunch{50, 30, 30}, ownFood{50, 10, 30}, ownDrink{30, 0, 20}, ownDish{20, 5, 10},
    buffetDish{25, 3, 10};

void feed(Character& who, const Meal& meal) {
    who.hungry = std::max(0.f, who.hungry - meal.hunger);
    who.emotion += meal.mood;
    who.power = std::min(100.f, who.power + meal.strength);
    who.hp = std::min(float(who.hpMax), who.hp + meal.strength);
    who.pointText(filled(Main::TL("-{n}hungry"), {{"n", std::to_string(int(meal.hunger))}}), 0xFFFFFF);
}

void judge(Character& who, std::string_view food) {
    const bool awful = isZombieHead(food);
    who.showTalkText(awful ? words("まずい", "not delicious") : words("うまい", "delicious"));
    awful ? who.sadSakura() : who.smileSakura();
}

/// Moves a dish from the plate to the hand. The dish goes back if it isn't eaten.
struct Lifted {
    ObjectRef plate, dish;
    vec3 place;
    quat turn;
    Lifted(Character& who, ObjectRef from, ObjectRef what)
        : plate(from), dish(what), place(what->localPosition()), turn(what->localRotation()) {
        who.itemEquipRightHand(dish);
        who.holdsLevel = !who.isSitdown;   // a standing person's hand comes from the tray, not from the hip
        plate->setHidden(!who.isSitdown);  // hides the plate, which nobody holds now, unless it stands on a table
    }
    ~Lifted() {
        if (plate) plate->setHidden(false);
        if (!dish || !plate) return;
        dish->setParent(plate);
        dish->setLocalPose(place, turn);
    }
};

/// Lifts the held food to the mouth and chews. False if the food has gone meanwhile.
Routine<bool> takeBite(Character& who, double lifts, double chews) {
    const ObjectRef food = who.holdItem;
    const Ref<tray> under = food && food->name() == "tray" ? food->get<tray>() : nullptr;
    std::optional<Holding> busy;
    std::optional<Lifted> burger;
    if (under) {
        if (!who.isStateEat) busy.emplace(who, &Character::isStateEat);
        burger.emplace(who, food, burgerOn(*under));
    }
    if (who.anim) who.anim->trigger(lifts < 2 ? "Eat2" : "Eat");
    co_await seconds(lifts);
    if (!food || food != who.holdItem) co_return false;
    who.EatOrDrinkSound();
    co_await seconds(chews);
    co_return (food && food == who.holdItem);
}

/// The after-effects of a zombie's head and of a raw pumpkin.
Routine<> sufferFrom(Character& who, std::string food) {
    if (isZombieHead(food) && !who.zomFlag && !who.isDead) {
        who.pose("APPREHENDED", true);
        co_await seconds(5);
        who.pose("APPREHENDED", false);
        who.murderNo = -1;
        who.makeZombie(who.no);
    } else if (food == "Pumpkin") {
        who.showTalkText(words("お腹が痛い", "stomachache"));
        who.sadSakura();
        co_await seconds(5);
        who.pose("APPREHENDED", true);
        dieOf(who, DeathBy::food, 10);
    }
}

/// Eats the dish that was added last. The plate disappears with its last dish.
Routine<> eatFromPlate(Character& who, const Meal& meal, double lifts, double chews) {
    Ref<tray> plate = who.holdItem->get<tray>();
    Lifted lifted(who, who.holdItem, nextDish(*plate));
    if (!co_await takeBite(who, lifts, chews) || !plate || !lifted.dish) co_return;
    ::destroy(lifted.dish);
    feed(who, meal);
    judge(who, "");
    if (!nextDish(*plate)) who.itemDelete();
}

/// The player eats more slowly than others.
Routine<> eatOwnFood(Character& who) {
    Holding busy(who, &Character::isStateEat);
    if (who.holdItem->name() == "tray2") {
        co_await eatFromPlate(who, ownDish, 2, 4);
        co_return;
    }
    const bool drinks = Character::isDrink(who.holdItem);
    const std::string food = who.holdItem->name();
    if (food == "tray" && !pay(who, mealPrice)) co_return;
    if (!co_await takeBite(who, 2, 4)) co_return;
    who.itemDelete();
    feed(who, drinks ? ownDrink : ownFood);
    judge(who, food);
    if (!isZombieHead(food) && food != "Pumpkin") co_return;
    co_await seconds(4);
    co_await sufferFrom(who, food);
}
}  // namespace

bool isMeal(const ObjectRef& thing) {
    Ref<tray> carries = thing ? thing->get<tray>() : nullptr;
    return carries ? nextDish(*carries) != nullptr : Character::isFoods(thing);
}

int chooseMeal(Character& who) {
    if (chance(0.3f)) return st::buffets;
    who.cafeType = -1;
    return st::cafe;
}

Routine<> Character::eatFood() {
    if (isStateEat || !isMeal(holdItem)) co_return;
    if (isSteered(*this)) co_return co_await eatOwnFood(*this);
    Holding busy(*this, &Character::isStateEat);
    if (holdItem->name() == "tray2") {
        co_await eatFromPlate(*this, buffetDish, 1, 2.5);
        co_return;
    }
    const ObjectRef food = holdItem;
    co_await seconds(1);
    if (!food || food != holdItem) co_return;
    const std::string name = food->name();
    if (anim) anim->trigger("Eat2");
    EatOrDrinkSound();
    feed(*this, snack);
    judge(*this, name);
    co_await seconds(isZombieHead(name) || name == "Pumpkin" ? 4 : 2);
    if (food && food == holdItem) itemDelete();
    co_await sufferFrom(*this, name);
}

void leaveMeal(Character& who) {
    const ObjectRef left = who.holdItem;
    emptyHand(who);
    putDown(left);
    left->destroy(60);
}

Routine<> eatUp(Character& who) {
    while (isMeal(who.holdItem)) {
        co_await who.eatFood();
        co_await seconds(randomFloat(2, 3));
    }
}

/// Eats a snack from a store.
Routine<> haveSnack(Character& who) {
    const ObjectRef food = who.holdItem;
    if (!isMeal(food)) co_return who.ItemInventryToHand();  // somebody has stolen the snack
    who.exclaim(words("いただきます！", "Itadakimasu!"));
    co_await seconds(2);
    if (co_await takeBite(who, 2, 5)) {
        feed(who, lunch);
        co_await seconds(2.5);
        if (food == who.holdItem && who.anim) who.anim->trigger("Eat2");  // the last bite
        co_await seconds(2.5);
        if (food && food == who.holdItem) {  // no thanks if somebody has stolen the rest
            who.itemDelete();
            co_await seconds(10);
            who.showTalkText(words("ごちそうさま！", "Gochisosama!"));
        }
    }
    who.ItemInventryToHand();
}

Routine<> haveMeal(Character& who) {
    if (!co_await takeBite(who, 2, 4)) co_return;
    who.itemDelete();
    co_await seconds(1);
    who.showTalkText(words("おいしかった", "Good"));
    feed(who, lunch);
    co_await who.scaledWait(5, 5);
    co_await seconds(1);
}
