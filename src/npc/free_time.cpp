// What people do in their free time: use a ticket, eat, stay where they are, work, or go out. Otherwise they spend a
// break at school, or walk through the town.
#include "character/character.h"
#include "character/everybody.h"
#include "character/steps.h"
#include "combat/captivity.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/clubs.h"
#include "npc/doing.h"
#include "town/errands.h"
#include "town/pastimes.h"
#include "town/purse.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/markers.h"
#include "world/seats.h"

namespace {
Routine<> spendBreak(Character& who);
Routine<> enjoyGoal(Character& who);

int goAndEat(Character& who) {
    if (who.money < mealPrice || who.hungry <= 20 || !chance(0.1f)) return st::none;
    return chooseStand(who) ? int(st::StandStore) : chooseMeal(who);
}

int enjoyPlace(Character& who) {
    if (!isOfSchool(who.type) && !isDelinquent(who.type) && who.type != reimu) return st::none;
    if (who.hasLesson()) return st::none;
    const std::pair<bool, int> places[] = {{who.inBeach, st::sea},
                                           {who.inSki, st::liftStop1},
                                           {who.inShrine && who.type != reimu, st::shrine},
                                           {who.inAmuse, st::amusument},
                                           {who.inOnsen, st::onsen}};
    // Delinquents are sent away at night. Otherwise they would start again each second, and have no time to eat.
    const bool mayStay = isOfSchool(who.type) || who.main->isBetween(clockAt(7), clockAt(20));
    for (auto [isThere, state] : places)
        if (isThere && mayStay) return state;
    return st::none;
}

/// Sends people back to the shoe lockers who were called away from there.
int goToShoeLocker(Character& who) {
    if (!wearsOthersShoes(who)) return st::none;
    return who.shoes == 0 ? st::gotoGate : st::gotoGate2;
}

int goToWork(Character& who) {
    if (isOfSchool(who.type) || who.type == crowd) return st::none;
    if (who.inOnsen && chance(0.7f)) return st::onsen;
    if (who.inBeach && who.type != standClerk && chance(0.7f)) return st::sea;
    switch (who.type) {
        case standClerk:
            return st::StandStoreClerk;
        case hairdresser:
            return st::barber;
        case naoko:
            return who.no == slot::clothesClerk ? st::clothes : st::cafeMaid;
        case badGirl:
        case badBoy:
            return st::bad;
        case reimu:
            return st::reimu;
        default:
            return st::none;
    }
}

/// Goes out: in the evening, and on weekends all day.
int goOut(Character& who) {
    const bool weekend = who.main->isWeekend();
    const bool works = !weekend || who.type == clerk;  // everybody comes to the shop for lunch, also on free days
    if (!isOfSchool(who.type) || (works && who.main->datetime < clockAt(18))) return st::none;
    if (who.type == nurse) return !weekend && who.shoes == 0 ? st::afterSchool : st::none;
    const int wish = randomInt(0, 5999);
    const bool late = who.main->datetime >= clockAt(19);  // too late for the sea and the mountain
    if (who.type == student && who.no == slot::helper && wish <= 3999) return st::cafeMaid;
    if (isBedtime(who)) return st::afterSchool;
    if (!late && wish <= 1499) return st::busStop1;
    if (!late && wish <= 2999) return st::liftStop1;
    const bool bathsAreOpen = who.main->caniOS();
    return wish <= 4499 && bathsAreOpen ? int(st::onsen) : shrineOrPark(who);
}

/// Sends people back to the bus stop who left it for a snack and still want to go to the sea.
int goBackToTrip(Character& who) {
    const bool wants = who.nextState == st::sea && who.main->isWeekend() && who.main->datetime < clockAt(16);
    return wants ? int(st::busStop1) : int(st::none);
}

/// Sends members back to their club after a snack, or to the lockers if they haven't changed yet.
int goBackToClub(const Character& who) {
    if (const int club = who.dueClub(); club != st::none) return club;
    const ClubHour* hour =
        who.type == student && who.main->timeSchedule == periods::clubs ? clubHourOf(who.clubNo) : nullptr;
    return hour ? int(st::gotoLocker) : int(st::none);
}
}  // namespace

Routine<> Character::stateFreeTime() {
    stackPoint = 0;
    if (isBelowHouse(*this)) co_return goOnWith(st::basement);  // in the basement nothing else is possible
    co_await stateKaguChair();
    if (!isSteered(*this)) ItemInventryToHand();
    if (hasLesson()) {
        // Sends the person to the lesson, which ends this activity; latecomers have no time for a meal.
        thinkAtOnce(*this);
        co_await seconds(0.5f);
    }

    if (const int service = whereToTakeTicket(*this); service != st::none) co_return goOnWith(service);
    for (auto decide : {goAndEat, enjoyPlace, goToShoeLocker, goToWork, goBackToTrip, goOut})
        if (int next = decide(*this); next != st::none) co_return goOnWith(next);

    if (type == sakura) co_return co_await patrol(*this);
    if (type == crowd2) co_return co_await keepShop(*this);
    if (!isOfSchool(type)) co_return co_await wander(*this);
    if (const int club = goBackToClub(*this); club != st::none) co_return goOnWith(club);
    if (main->isWeekend() && type != clerk && type != ::nurse) {
        if (type == student && !isUniform(no)) co_await changeIntoUniform(*this);
        co_return co_await wander(*this);
    }
    co_await scaledWait(1, 4);
    if (type == ::nurse) co_return co_await mindInfirmary(*this);
    if (type != student) co_return co_await sitInStaffRoom(*this);
    if (!isUniform(no)) co_await changeIntoUniform(*this);
    co_await spendBreak(*this);
}

namespace {
/// Does one thing after the other until the bell.
Routine<> spendBreak(Character& who) {
    for (;;) {
        while (who.isCommunicate) {
            who.emotion += frameTime;
            co_await nextFrame();
        }
        if (who.clubNo == librarian || chance(0.05f)) co_return who.goOnWith(st::library);
        if (who.clubNo >= president && who.clubNo <= treasurer) co_return who.goOnWith(st::council);
        if (who.state != st::freetime) co_return;  // waits where they stand
        who.getFreeTimeGoal();
        who.standUp();
        if (who.goal && who.goal->name().contains("Bench") && !(who.seat = takeSeat(who, who.goal))) {
            co_await who.scaledWait(1, 2);  // doesn't walk into the person who sits there
            continue;
        }
        if (co_await who.walkToGoal()) {
            co_await enjoyGoal(who);
        } else {
            who.personalSpace();
            co_await who.scaledWait(10, 10);
        }
        if (who.power < 30) {
            who.showTalkText(words("休憩", "I take a break"));
            co_await who.scaledWait(20, 20);
        }
    }
}

Routine<> enjoyGoal(Character& who) {
    auto shuffle = [&] {
        who.object().setPosition(who.object().position() + who.object().right() * randomFloat(-0.1f, 0.1f));
        who.personalSpace();
    };
    const Name place = who.goal ? who.goal->name() : Name();
    if (place.contains("Chair") && who.goal != who.main->getMyDesk(who.no)) {
        if (!who.sitDown(*who.goal)) co_return;
        who.emotion += 15;
        who.showTalkText(words("楽しいね", "It's fun"));
        co_await stay(who, 20, 50);
    } else if (place.contains("Chair")) {
        who.seat = takeSeat(who, who.goal->root());
        if (!who.seat) co_return who.personalSpace();
        who.sitDown(*who.seat.place);
        co_await who.stateGetItemFromDesk();
        co_await stay(who, 8, 20);
    } else if (place.contains("Bench") && who.main2) {
        who.sitDown(*who.goal);
        co_await stay(who, 20, 50);
    } else if (place.contains("Toilet03")) {
        who.emotion += 15;
        who.object().setRotation(who.goal->rotation());
        shuffle();
        co_await who.scaledWait(10, 30);
    } else {
        who.emotion += 10;
        shuffle();
        if (who.goalNo >= 0) {
            who.LookAtNow(who.goalNo);
            if (who.anim && chance(0.3f))
                who.anim->trigger("Greet");
            else if (who.anim && chance(0.3f))
                who.anim->trigger("Greet2");
        }
        co_await who.scaledWait(2, 5);
    }
}
}  // namespace
