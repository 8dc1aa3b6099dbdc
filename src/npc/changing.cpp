// Changing at the lockers: into the outfit of a club or lesson, and back into the uniform. Outfits change at once.
#include "character/everybody.h"
#include "character/walking.h"
#include "core/main_manager.h"
#include "costume/outfits.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "npc/lockers.h"
#include "player/camera/turn_view.h"
#include "ui/texts.h"
#include "world/seats.h"

namespace {
constexpr int uniform = -1;

std::string wordsFor(int outfit) {
    switch (outfit) {
        case boys::swimmingTrunks:
        case girls::swimsuit:
            return words("水着にチェンジ", "I changed to swimsuit");
        case boys::jersey:
            return words("体操着にチェンジ", "I changed to jersey");
        case girls::gymSuit:
            return words("体操着にチェンジ", "I changed to the gym suit");
        case girls::karateSuit:
            return words("空手着にチェンジ", "I changed to karate suit");
        default:
            return words("制服にチェンジ", "I changed into my uniform");
    }
}
}  // namespace

ObjectRef Character::getLockerDoor(int no2) {
    ObjectRef locker = getLocker(no2);
    return locker ? locker->childNamed("door") : nullptr;
}

void putOn(Character& who, int outfit) {
    who.cosNo = outfit;
    leaveOwnDress(who);
    wearDayClothes(who);
}

namespace {
bool isShared(const ObjectRef& locker, const Character& who) {
    for (const Character& one : everybody())
        if (&one != &who && one.type == student && Character::getLocker(one.no) == locker) return true;
    return false;
}

/// Waits a step behind while somebody else uses the locker: most boys share one.
Routine<Seat> waitForLocker(Character& who, ObjectRef locker) {
    constexpr float stepBehind = 1.4f, patience = 40;
    Seat turn;
    if (!isShared(locker, who)) co_return turn;
    if (!co_await walkRightTo(who, locker->position() + locker->forward() * stepBehind)) co_return turn;
    for (float left = patience; left > 0 && !(turn = takeSeat(who, locker)); left--) co_await seconds(1);
    co_return turn;
}

/// Changes at the locker. If it can't be reached, returns false and changes nothing.
Routine<bool> changeClothes(Character& who, int outfit, bool leavesBag) {
    if (ObjectRef locker = Character::getLocker(who.no)) {
        who.standUp();
        const Seat turn = co_await waitForLocker(who, locker);
        if (!co_await walkRightTo(who, locker->position() + locker->forward() * 0.5f)) co_return false;
        who.LookAtNow(locker);
        // The camera looks between the open doors, which would hide the player from elsewhere.
        if (isPlayer(who)) turnView(who, locker->angles().y + 180);
        if (leavesBag) who.putDownBag();
        OpenClothesLocker open(Character::getLockerDoor(who.no));
        co_await who.scaledWait(5, 5);
        co_await seconds(1);
    }
    outfit == uniform ? who.setSchoolUniform() : putOn(who, outfit);
    who.showTalkText(wordsFor(outfit));
    co_return true;
}
}  // namespace

Routine<> changeIntoUniform(Character& who) {
    if (!who.sex) who.speed = 2;
    co_await changeClothes(who, uniform, false);
}

bool isDressedToSwim(const Character& who) {
    return who.type == student && !hasOwnDress(who.model) && clubHourOf(swimmingClub)->isDressed(who);
}

bool isInSportswear(const Character& who) {
    return who.type == student && takesOutfits(who.model) && isSportswear(who.sex, who.cosNo);
}

Routine<> changeAfterSports(Character& who) {
    const ObjectRef goal = who.goal;
    const vec3 place = who.goalPos;
    const int somebody = who.goalNo;
    who.speed = 2.5f;
    co_await changeIntoUniform(who);
    if (isDressedToSwim(who) || isInSportswear(who)) who.setSchoolUniform();  // the locker couldn't be reached
    who.goal = goal;
    who.goalPos = place;
    who.goalNo = somebody;
}

Routine<> dressForMeal(Character& who) {
    if (who.type != student || who.isUniform(who.no)) co_return;
    // Nobody changes for a snack between two games of the club.
    if (isSwimwear(who) || who.main->state == st::gotoShop ||
        (!who.main->isWeekend() && who.main->timeSchedule < periods::clubs)) {
        const ObjectRef counter = who.goal;
        co_await changeIntoUniform(who);
        who.goal = counter;
    }
}

Routine<bool> changeIntoGymSuit(Character& who) {
    const bool isInIt = !dressesOf(who.model) && who.cosNo == gymSuitFor(who);
    co_return isInIt || co_await changeClothes(who, gymSuitFor(who), true);
}

void changeIntoPajamas(Character& who) {
    if (wearsParts(who.model)) return;  // this body has no pajamas
    changeInto(who, pajamasFor(who));
    who.showTalkText(words("パジャマにチェンジ", "I change to the pajamas"));
}

/// Changes for a lesson outside the classroom, or for the club.
Routine<> Character::stateLocker() {
    const int kind = taikuNo ? taikuNo : clubNo;
    const ClubHour* hour = clubHourOf(kind);
    int next = hour ? hour->state : int(st::none);
    if (!hour && taikuNo == sadohClub) next = st::sadouClub;  // the tea club has no outfit
    if (type != student || next == st::none) co_return goOnWith(st::freetime);
    const int outfit = hour ? hour->outfit(sex) : uniform;
    if (outfit == uniform ? !isUniform(no) : !hour->isDressed(*this)) {
        const std::string name = words(clubNameJ[size_t(kind)], clubNameE[size_t(kind)]);
        showTalkText(filled(taikuNo
                                ? words("{club}の授業です\nロッカーに行きます", "{club} class\nI'll go to my locker")
                                : words("{club}部です\nロッカーに行きます", "{club} club \nI'll go to my locker"),
                            {{"club", name}}));
        if (!co_await changeClothes(*this, outfit, true)) co_return goOnWith(st::freetime);
    }
    goOnWith(next);
}

/// Changes back before going home.
Routine<> Character::stateLocker2() {
    if (type != student) co_return goOnWith(st::freetime);
    if (!isUniform(no)) {
        showTalkText(words("ロッカーに行きます", "I'll go to my locker"));
        if (!co_await changeClothes(*this, uniform, false)) setSchoolUniform();
    }
    goOnWith(st::gotoGate2);
}
