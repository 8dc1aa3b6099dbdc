// Free time of those who are on duty all the same: staff at their desks, the nurse, patrols, and the people of the
// town.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
void praisePupils(Character& who) {
    Ref<Character> best, last;
    for (const Ref<Character>& pupil : Main::chcc) {
        if (!pupil || pupil->type != student || pupil->isDead) continue;
        if (pupil->inteli > (best ? best->inteli : 5)) best = pupil;
        if (pupil->inteli < (last ? last->inteli : 10000)) last = pupil;
    }
    if (best && chance(0.5f))
        who.showTalkText(filled(words("一番学力優秀なのは\n{name}さんですね", "The most excllent\n student is\n{name}"),
                                {{"name", Character::getName(best->no)}}));
    else if (last)
        who.showTalkText(
            filled(words("一番学力が低いのは\n{name}さんですね", "{name} is\nthe lowest\n academic ability."),
                   {{"name", Character::getName(last->no)}}));
}
void praiseClub(Character& who) {
    size_t club = size_t(randomInt(tennisClub, sadohClub));
    std::string name = words(Character::clubNameJ[club], Character::clubNameE[club]);
    who.showTalkText(filled(words("{club}部\nがんばってますよ", "{club} club is\ndoing his best"), {{"club", name}}));
}
}  // namespace

Routine<> Character::sitInStaffRoom() {
    goalBias = vec3(0);
    goal = getMySeat();
    goalNo = -1;
    pose("typing", false);
    standUp();
    while (!co_await walkToGoal()) goal = main->getMyDesk(no);
    for (;;) {
        if (goal && goal->name().contains("Chair")) {
            sitDown(*goal);
            pose("SitDown", false);
            pose("typing", true);
        }
        if (type == clerk) co_return;
        co_await scaledWait(7, 20);
        const float topic = randomFloat(0, 1);
        if (topic < 0.2f)
            praisePupils(*this);
        else if (topic < 0.3f)
            praiseClub(*this);
        else
            showTalkText("");
    }
}

Routine<> Character::mindInfirmary() {
    for (;;) {
        getFreeTimeGoal();
        standUp();
        if (!co_await walkToGoal()) {
            co_await scaledWait(10, 10);
            continue;
        }
        if (goal && goal->name() == "nurse") sitDown(*goal);
        co_await scaledWait(5, 15);
        co_await seconds(2);
    }
}

/// In front of the post, or through the park.
Routine<> Character::patrol() {
    constexpr size_t post = 51, park = 23, fountain = 20;
    auto stroll = [&] { return getEscapePos(3); };
    for (;;) {
        goal = nullptr;
        goalNo = -1;
        auto point = [&](size_t number) {
            return number < main->points.size() && main->points[number] ? main->points[number]->position() : stroll();
        };
        if (cosNo == 1)
            goalPos = chance(0.3f) && main2 && main2->wayPoints.size() > post && main2->wayPoints[post]
                          ? main2->wayPoints[post]->position()
                          : stroll();
        else
            goalPos = chance(0.1f) ? point(park) : chance(0.1f) && !main->caniOS() ? point(fountain) : stroll();
        if (!co_await walkToGoal()) continue;
        personalSpace();
        co_await scaledWait(5, 10);
    }
}

Routine<> Character::keepShop() {
    showTalkText("");
    goalNo = -1;
    goal = main->points.empty() ? nullptr : main->points[0];
    if (!goal) co_return;
    while (!co_await walkToGoal()) co_await scaledWait(3, 5);
    if (goal && goal->name() == "shop") sitDown(*goal);
}

/// Anywhere, but never out of town; hardly anywhere when tired, or at night.
Routine<> Character::wander() {
    constexpr float town = 70;
    const ObjectRef square = find("/WayPoint/mob3");
    for (;;) {
        const bool strayed = square && glm::distance(square->position(), object().position()) > town;
        if (co_await walkNear(strayed ? getEscapePos(square->position(), 10) : getEscapePos(10))) {
            personalSpace();
            co_await (main->isNight() || power < 30 ? scaledWait(60, 90) : scaledWait(5, 15));
        } else {
            co_await scaledWait(3, 5);
        }
    }
}
