#include "social/presents.h"

#include "character/claims.h"
#include "character/everybody.h"
#include "combat/bombs.h"
#include "core/main_manager.h"
#include "costume/hair.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "items/kinds.h"
#include "social/closeness.h"
#include "social/conversations.h"
#include "social/ratings.h"
#include "town/errands.h"
#include "ui/missions.h"
#include "ui/texts.h"

namespace {
/// Puts on hats, ears and scarves at once, if the place is free.
bool wears(Character& who, Character& other, const ObjectRef& thing) {
    const std::string name = thing->name().text();
    const bool isEars = Main::isNekoMimi(name), isHat = other.main->isHat(name);
    if (!isEars && !isHat && name != "scarf") return false;
    if ((isEars && other.nekoMimi) || (isHat && other.hatNo)) return false;  // something is already on the head
    who.holdItem = nullptr;
    who.isItemHave = -1;
    other.AcceEquip(thing);
    if (isEars) other.nekoMimi = Main::nekoMimiNo(name), other.myEar = thing;
    if (isHat) other.hatNo = other.main->hatNo(name), other.myHat = thing;
    fitHairToHat(other);
    return true;
}

/// What a person says about a thing they have just been given.
std::string remark(const Character& other, const ObjectRef& thing) {
    if (isCalled(thing, {"cart"})) return words("重いよ", "This is heavy");
    if (isCalled(thing, {"bag"}) && isStaff(other.type))
        return words("教科書\n無くても\nいいのか？", "You don't\n need a\n textbook?");
    if (other.wantAny < 0) return words("ありがとう", "Thank you!");
    return filled(words("{food}\nと違う", "{food}\nquite unlike"),
                  {{"food", thingName(Character::foods[size_t(other.wantAny)])}});
}

/// Things that the player has given away, each with the slot of its new owner.
std::vector<std::pair<ObjectRef, int>> presents;

void remember(const ObjectRef& thing, const Character& other) {
    std::erase_if(presents, [&](const auto& one) { return !one.first || one.first == thing; });
    presents.emplace_back(thing, other.no);
}

/// Waits for the wished food until a bell rings, a lesson begins, or the person has to go. The wish remains.
Routine<> waitForFood(Ref<Character> who) {
    constexpr float urgent = 80;
    const Holding still(*who, &Character::wait);
    const int doing = activityOf(*who);
    for (float patience = 300; patience > 0 && who && who->wantAny >= 0 && !who->isDead; patience -= 0.5f) {
        if (activityOf(*who) != doing || who->hasLesson() || who->urine >= urgent) co_return;
        co_await seconds(0.5);
    }
}

/// Eats the present, after a pause in which the thanks can be read.
Routine<> tasteIt(Ref<Character> who) {
    co_await seconds(2);
    if (who && !who->isDead) co_await eatUp(*who);
}
}  // namespace

bool isPresent(const ObjectRef& thing) {
    const Ref<Character> holder = holderOf(thing);
    return holder && std::find(presents.begin(), presents.end(), std::pair(thing, holder->no)) != presents.end();
}

bool canTake(const Character& who) { return !who.holdItem || !who.holdItem2; }

void awaitFood(Character& who) { who.start(waitForFood(who)); }

void givePresent(Character& who, Character& other) {
    const ObjectRef thing = who.holdItem;
    if (!thing || !canTake(other)) return;
    auto likes = [&](int points) { other.sendEval0(who.no, float(points)); };
    const bool isFood = isMeal(thing);
    if (isPlayer(who)) remember(thing, other);
    if (wears(who, other, thing)) {
        other.showTalkText(words("ありがとう", "Thank you!"));
        return likes(randomInt(15, 34));
    }
    if (isCalled(thing, {"Cat", "Bunny", "Bear"})) {
        other.holdItem2 ? other.takeInHand(thing) : other.stow(thing);
        other.showTalkText(words("ありがとう", "Thank you!"));
        return likes(randomInt(15, 34));
    }

    if (other.holdItem) other.stow(other.holdItem);
    other.takeInHand(thing);
    arm(*thing);
    other.LookAtNow(who.no);
    other.talkTimer = isFood ? 6.f : 4.f;  // long enough to read it, and to taste the food
    if (isFood) other.main->SetMissionComplete(mission::giveFood);
    if (other.wantAny >= 0 && thing->name() == Character::foods[size_t(other.wantAny)]) {
        other.wantAny = -1;
        other.showTalkText(words("ありがとう\n信じてたよ", "Thank you!\nI believe you"));
        other.start(tasteIt(other));
        return likes(2 * randomInt(20, 49));
    }
    if (isCalled(thing, {"choco"}) && may(Closeness::court, who, other)) {
        other.showTalkText(filled(words("{name}\nチョコ\nありがとう！", "{name}\nchoco!\nThanks!"),
                                  {{"name", Character::getLname(who.no)}}));
        likes(2 * randomInt(20, 49));
        return who.wow(true, &other);
    }
    other.showTalkText(remark(other, thing));
    if (!isFood || other.wantAny >= 0) return;
    if (other.hungry > 50) likes(randomInt(20, 49));
    other.start(tasteIt(other));
}
