// Destinations in free time: a favourite place, a friend, a free chair, or just a few steps.
#include <span>

#include "character/character.h"
#include "character/privacy.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
/// A free bench near this place, if there is one.
ObjectRef freeBenchAt(const Object& spot, const Character& who) {
    constexpr float around = 5;
    if (!who.main2) return nullptr;
    for (const ObjectRef& bench : who.main2->SeaChairs)
        if (bench && bench->name().contains("Bench") && !isTaken(*bench, who) &&
            glm::distance(bench->position(), spot.position()) < around)
            return bench;
    return nullptr;
}

void chooseSpot(Character& who, int choice, vec3 aside) {
    who.goal = landmark(who.main2, mark::freeTimeSpots + size_t(choice));
    who.goalBias = aside;
    if (ObjectRef bench = who.goal ? freeBenchAt(*who.goal, who) : nullptr) {
        who.goal = bench;
        who.goalBias = vec3(0);
    }
}

/// Chooses the nurse's place, mostly near the infirmary.
void chooseForNurse(Character& who) {
    const int choice = randomInt(0, 9999);
    if (choice <= 2999 && who.nurse4)
        who.goalPos = who.getEscapePos(who.nurse4->position(), 1.5f);
    else if (choice <= 4999)
        who.goal = who.nurse;
    else
        who.goalPos = who.getPosInSight(5);
}
}  // namespace

/// Wishes for a break, all equally likely. The first ones are the favourite places in their order.
namespace wish {
enum Wish : uint8_t { spot, restroom, crush, love, desk, seat, stroll };
constexpr Wish pupils[] = {spot, spot, spot, spot, spot,   restroom, crush,
                           love, desk, seat, seat, stroll, stroll,   stroll};
constexpr Wish elders[] = {spot, spot, spot, spot, spot, seat, seat, stroll, stroll};
}  // namespace wish

void Character::getFreeTimeGoal() {
    goalBias = vec3(0);
    if (seat && (!seat.place || glm::distance(seat.place->position(), object().position()) > 2)) seat.giveBack();
    if (type == classTeacher || type == clerk) {
        goal = getMySeat();
        return;
    }
    headFor(ObjectRef());
    if (type == ::nurse) return chooseForNurse(*this);

    const bool isElder = type == principal || type == lecturer;
    const std::span<const wish::Wish> wishes = isElder ? std::span<const wish::Wish>(wish::elders) : wish::pupils;
    const int lot = randomInt(0, int(wishes.size()) - 1);
    wish::Wish next = wishes[size_t(lot)];
    if (!isElder) {
        if (lover >= 0 && !unknown(lover) && person(lover) && mayFollow(*this, *person(lover)) && chance(0.3f)) {
            goalNo = lover;
            return showTalkText(words("好き", "I love someone"));
        }
        if (power < 30) {
            showTalkText(words("疲れたあ", "I'm tired"));
            next = wish::seat;
        }
    }
    Ref<Character> dear = LoveMaxNo != no ? person(LoveMaxNo) : nullptr;
    if (dear && (dear->zomFlag || dear->isDead || murderNo == LovedMaxNo || !mayFollow(*this, *dear))) dear = nullptr;
    const vec3 aside(randomFloat(-0.5f, 0.5f), 0, randomFloat(-0.5f, 0.5f));

    if (next == wish::spot) {
        chooseSpot(*this, lot, isElder ? vec3(0) : aside);
    } else if (next == wish::restroom && !sex) {
        goal = toilet03;
        goalBias = aside;
    } else if (next == wish::crush && dear && LoveMax > 40) {
        goalPos = dear->object().position();
        return showTalkText(words("気になる", "Have a crush\n on someone"));
    } else if (next == wish::love && dear && LoveMax > 60) {
        goalNo = LoveMaxNo;
        return showTalkText(words("好きかも", "I've feelings"));
    } else if (next == wish::desk) {
        goal = main->getMyDesk(no);
    } else if (next == wish::seat) {
        getSeat();
    }
    if (!goal) goalPos = getPosInSight(5);
}
