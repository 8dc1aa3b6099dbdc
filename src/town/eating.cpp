// A bite to eat: what it does to people, and what some things do that nobody should eat.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/scene/scene.h"
#include "items/tray.h"
#include "npc/claims.h"
#include "town/errands.h"
#include "ui/texts.h"

namespace {
bool isZombieHead(std::string_view name) { return isOneOf(name, {"ZomOyaji_head", "zgirl_head"}); }

/// The dish on top of a plate.
ObjectRef nextDish(tray& plate) {
    const auto dishes = plate.dishes();
    for (size_t i = dishes.size(); i-- > 0;)
        if (*dishes[i]) return *dishes[i];
    return nullptr;
}
}  // namespace

bool Character::isDrink(ObjectRef ob) {
    return ob && isOneOf(ob->name(), {"Cola", "water_bottle", "Milk", "Milk2", "drink", "Wine_1", "Wine_2", "Soda_01",
                                      "Soda_02", "Soda_03", "Bottle_01", "Bottle_02", "Bottle_03", "coffee"});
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
void feed(Character& who, float meal, float strength) {
    who.hungry = std::max(0.f, who.hungry - meal);
    who.power = std::min(100.f, who.power + strength);
    who.hp = std::min(float(who.hpMax), who.hp + strength);
    who.pointText(filled(Main::TL("-{n}hungry"), {{"n", std::to_string(int(meal))}}), 0xFFFFFF);
}
}  // namespace

Routine<> Character::eatFood() {
    if (isStateEat || !isFoods(holdItem)) co_return;
    Holding busy(*this, &Character::isStateEat);
    co_await seconds(1);
    if (!isFoods(holdItem)) co_return;
    if (anim) anim->trigger("Eat2");
    EatOrDrinkSound();
    feed(*this, 50, 30);
    const std::string what = holdItem->name();
    if (isZombieHead(what)) {
        showTalkText(words("まずい", "not delicious"));
        sadSakura();
    } else {
        showTalkText(words("うまい", "delicious"));
        smileSakura();
    }
    if (isZombieHead(what) && !zomFlag && !isDead) {
        co_await seconds(4);
        itemDelete();
        pose("APPREHENDED", true);
        co_await seconds(5);
        pose("APPREHENDED", false);
        murderNo = -1;
        makeZombie(no);
    } else if (what == "Pumpkin") {
        co_await seconds(5);
        itemDelete();
        showTalkText(words("お腹が痛い", "stomachache"));
        sadSakura();
        co_await seconds(5);
        pose("APPREHENDED", true);
        kill(object().forward(), 10, 0);
        if (isDead && no == playerNo) {
            Main::isGameOver = true;
            GameOver0();
        }
    } else {
        co_await seconds(2);
        itemDelete();
    }
}

/// A snack from a store, eaten in peace.
Routine<> haveSnack(Character& who) {
    who.showTalkText(words("いただきます！", "Itadakimasu!"));
    co_await seconds(2);
    if (who.anim) who.anim->trigger("Eat");
    co_await seconds(2);
    who.EatOrDrinkSound();
    co_await seconds(5);
    who.emotion += 30;
    feed(who, 50, 30);
    co_await seconds(5);
    who.itemDelete();
    co_await seconds(10);
    who.showTalkText(words("ごちそうさま！", "Gochisosama!"));
    who.ItemInventryToHand();
}
