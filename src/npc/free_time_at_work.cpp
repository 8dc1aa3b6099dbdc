// The free time of people on duty: staff at their desks, the nurse, patrols, and people who work in town.
#include "character/character.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/doing.h"
#include "ui/texts.h"
#include "world/landmarks.h"

namespace {
void praisePupils(Character& who) {
    Ref<Character> best;
    for (const Ref<Character>& pupil : Main::chcc) {
        if (!pupil || pupil->type != student || pupil->isDead) continue;
        if (pupil->inteli > (best ? best->inteli : 5)) best = pupil;
    }
    if (best)
        who.showTalkText(filled(words("一番学力優秀なのは\n{name}さんですね", "The most excllent\n student is\n{name}"),
                                {{"name", Character::getName(best->no)}}));
}
void praiseClub(Character& who) {
    size_t club = size_t(randomInt(tennisClub, sadohClub));
    std::string name = words(Character::clubNameJ[club], Character::clubNameE[club]);
    who.showTalkText(filled(words("{club}部\nがんばってますよ", "{club} club is\ndoing his best"), {{"club", name}}));
}
}  // namespace

Routine<> sitInStaffRoom(Character& who) {
    who.goalBias = vec3(0);
    who.headFor(who.getMySeat());
    who.pose("typing", false);
    who.standUp();
    while (!co_await who.walkToGoal()) who.goal = who.main->getMyDesk(who.no);
    for (;;) {
        if (who.goal && who.goal->name().contains("Chair") && who.sitDown(*who.goal)) takePose(who, Pose::type);
        const bool keepsStore = who.type == clerk;
        if (keepsStore && who.isSitdown) co_return;
        co_await who.scaledWait(7, 20);
        if (who.isCommunicate || keepsStore) continue;
        const float topic = randomFloat(0, 1);
        if (topic < 0.2f)
            praisePupils(who);
        else if (topic < 0.3f)
            praiseClub(who);
        else
            who.showTalkText("");
    }
}

Routine<> mindInfirmary(Character& who) {
    for (;;) {
        who.getFreeTimeGoal();
        who.standUp();
        if (!co_await who.walkToGoal()) {
            co_await who.scaledWait(10, 10);
            continue;
        }
        if (who.goal && who.goal->name() == "nurse") who.sitDown(*who.goal);
        co_await who.scaledWait(5, 15);
        co_await seconds(2);
    }
}

namespace {
/// The next place of a patrol: in front of the post or through the park, and mostly just a few steps on.
vec3 nextOnPatrol(Character& who) {
    ObjectRef place;
    if (who.keepsPost)
        place = chance(0.3f) ? landmark(who.main2, mark::squadPost) : nullptr;
    else if (chance(0.1f))
        place = who.main->pointAt(point::patrol);
    else if (chance(0.1f) && !who.main->caniOS())
        place = who.main->pointAt(point::fountain);
    return place ? place->position() : who.getEscapePos(3);
}
}  // namespace

Routine<> patrol(Character& who) {
    for (;;) {
        if (!co_await who.walkNear(nextOnPatrol(who))) continue;
        who.personalSpace();
        co_await who.scaledWait(5, 10);
    }
}

Routine<> keepShop(Character& who) {
    who.showTalkText("");
    const ObjectRef shop = who.main->pointAt(point::shop);
    if (!shop) co_return;
    while (!co_await who.walkTo(shop)) co_await who.scaledWait(3, 5);
    while (who.goal && who.goal->name() == "shop" && !who.sitDown(*who.goal)) co_await who.scaledWait(3, 5);
}

/// Walks anywhere within the town. Tired people, and everybody at night, rest for longer between walks.
Routine<> wander(Character& who) {
    constexpr float town = 70;
    const ObjectRef square = find("/WayPoint/mob3");
    for (;;) {
        const bool strayed = square && glm::distance(square->position(), who.object().position()) > town;
        if (co_await who.walkNear(strayed ? who.getEscapePos(square->position(), 10) : who.getEscapePos(10))) {
            who.personalSpace();
            co_await (who.main->isNight() || who.power < 30 ? who.scaledWait(60, 90) : who.scaledWait(5, 15));
        } else {
            co_await who.scaledWait(3, 5);
        }
    }
}
