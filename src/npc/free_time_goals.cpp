// Where free time leads: a favourite spot, somebody dear, a free chair, or just round the corner.
#include "character/character.h"
#include "character/steps.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/seats.h"

namespace {
/// Who goes to a spot with benches sits down there.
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

/// Mostly near the infirmary.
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

void Character::getFreeTimeGoal() {
    goalBias = vec3(0);
    if (seat && (!seat.place || glm::distance(seat.place->position(), object().position()) > 2)) seat.giveBack();
    if (type == classTeacher || type == clerk) {
        goal = getMySeat();
        return;
    }
    goal = nullptr;
    goalNo = -1;
    if (type == ::nurse) return chooseForNurse(*this);

    const bool isElder = type == principal || type == lecturer;
    int choice = randomInt(0, isElder ? 8 : 13);
    if (isElder && choice > 4) choice = choice < 7 ? 9 : 11;
    if (choice == 5 && sex == 1) choice = 11;
    if (!isElder) {
        if (lover >= 0 && !unknown(lover) && person(lover) && mayFollow(*this, *person(lover)) && chance(0.3f)) {
            goalNo = lover;
            return showTalkText(words("好き", "I love someone"));
        }
        if (power < 30) {
            showTalkText(words("疲れたあ", "I'm tired"));
            choice = 9;
        }
    }
    Ref<Character> love = LoveMaxNo != no ? person(LoveMaxNo) : nullptr;
    if (love && (love->zomFlag || love->isDead || murderNo == LovedMaxNo || !mayFollow(*this, *love))) love = nullptr;
    const vec3 aside(randomFloat(-0.5f, 0.5f), 0, randomFloat(-0.5f, 0.5f));

    if (choice <= 4) {
        chooseSpot(*this, choice, isElder ? vec3(0) : aside);
    } else if (choice == 5) {
        goal = toilet03;
        goalBias = aside;
    } else if (choice == 6 && love && LoveMax > 40) {
        goalPos = love->object().position();
        showTalkText(words("気になる", "Have a crush\n on someone"));
        return;
    } else if (choice == 7 && love && LoveMax > 60) {
        goalNo = LoveMaxNo;
        showTalkText(words("好きかも", "I've feelings"));
        return;
    } else if (choice == 8) {
        goal = main->getMyDesk(no);
    } else if (choice == 9 || choice == 10) {
        getSeat();
    }
    if (!goal) goalPos = getPosInSight(5);
}
