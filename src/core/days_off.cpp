// Weekends, and skipping to the next day.
#include "character/everybody.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "core/steps.h"
#include "core/whole_cast.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "npc/activities.h"
#include "npc/homes.h"
#include "player/camera/tps_camera.h"
#include "player/camera/turn_view.h"
#include "player/stance.h"
#include "social/company.h"
#include "social/conversations.h"
#include "town/pastimes.h"
#include "ui/texts.h"
#include "world/landmarks.h"
#include "world/rides/rides.h"

namespace {
/// Where this person goes on a free day; -1: continues the current activity.
int outing(const Character& who) {
    struct Choice {
        int state;
        float chance;
    };
    constexpr Choice choices[] = {{st::shrine, 0.15f}, {st::cafe, 0.15f}, {st::library, 0.15f}};
    bool inClub = who.type == student && who.clubNo >= tennisClub && who.clubNo < president;
    if (inClub && who.state != st::gotoLocker && chance(0.4f)) return st::gotoLocker;
    for (auto [state, often] : choices)
        if (who.state != state && chance(often)) return state == st::shrine ? shrineOrPark(who) : state;
    if (!isOneOf(who.state, {st::sea, st::busStop2, st::mobile}) && who.state != st::busStop1 && chance(0.5f))
        return st::busStop1;
    if (isOneOf(who.state, {st::liftStop1, st::ski})) return -1;
    return st::liftStop1;
}
}  // namespace

void getUpOnDayOff(Main& main) {
    beginDay(main);
    for (const Ref<Character>& who : Main::chcc) {
        if (!who || who->isDead || isTownsfolk(*who)) continue;
        if (!isSteered(*who)) {
            who->shoes = who->taikuNo = 0;
            who->setSchoolUniform();  // many went home in pajamas
            leaveBagAtHome(*who);
            rest(*who);
        }
        if (who->type == lecturer) request(*who, st::freetime);  // lecturers don't go on outings
    }
}

void Main::beginDayOff() {
    getUpOnDayOff(*this);
    holiday();
}

void Main::holiday() {
    wholeCast({st::graduation, dueShow()}, [](Character& who) {
        if (!isAlive(who) || who.type > ::nurse) return;
        if (comesBack(who)) return;                   // already out with a friend
        if (activityOf(who) == st::busStop1) return;  // the bus to the sea is coming
        if (who.type == clerk || who.type == ::nurse) return request(who, st::freetime);
        int next = outing(who);
        if (next < 0) return;
        who.nextState = -1;
        if (activityOf(who) == st::sea && next != st::busStop1 && next != st::liftStop1)
            leaveBeach(who, next);
        else
            request(who, next);
    });
}

namespace {
/// Places the player beside their bed, or in front of their house. In the first game they start at school.
void wakePlayer(Main& main, Character& player) {
    setFree(player);
    stepOff(player);
    if (player.isSleep && player.seat) return getUp(player);
    const bool isAtSchool = main.env1.playCount < 2;
    const ObjectRef start = find(isAtSchool ? "/WayPoint/SpawnP" : "/WayPoint/home");
    if (!start) return;
    main.warp(&player, start->position());
    player.object().setRotation(yaw(100));
    if (isAtSchool) turnView(player, towardsSchool);  // as on the first day
}
}  // namespace

void Main::NextDay() {
    if (datetime >= clockAt(7)) day++;  // after midnight the new day has already begun
    datetime = clockAt(7);
    leaptFrom = -1;
    timeSchedule = 0;
    state = st::gotoSchool;
    beginDay(*this);
    passPauses(overNight);
    if (Ref<Character> player = person(playerNo); player && !player->isDead && !isCaptive(*player))
        wakePlayer(*this, *player);
    for (size_t s = 0; s < chcc.size(); s++) {
        if (!chcc[s] || isTownsfolk(*chcc[s]) || (chcc[s]->isDead && chcc[s]->type == student)) continue;
        Character& who = *chcc[s];
        if (isCaptive(who)) continue;
        stepOff(who);
        refreshForMorning(*this, who);
        if (isSteered(who)) continue;
        who.event = st::none;
        who.leaderNo = -1;  // nobody follows the player all night
        setOutForSchool(*this, who);
    }
}

bool Main::canChangeEventNPC(int no2) const {
    Ref<Character> who = person(no2), player = person(playerNo);
    if (!who || isSteered(*who) || (player && player->isDakko == no2)) return false;
    if (!isAwake(*who) || who->wait) return false;
    // People in the ropeway or on the ski slope get the request when they arrive.
    if (!who->strapped && (who->freeze || who->object().parent())) return false;
    return who->state != st::mobile && !outlastsBells(who->state);
}

void Main::setMyState(int no) {
    Ref<Character> who = person(no);
    if (!who) return;
    ObjectRef goal;
    if (state == st::gotoSchool || state == st::gotoClassRoom) {
        goal = getMyDesk(no);
        if (int teacher = no - TeacherStartNo; state == st::gotoClassRoom && who->type == classTeacher)
            goal = find("/School/TeacherRoom/Chair" + (teacher ? " (" + std::to_string(teacher) + ")" : ""));
    } else if (state == st::gotoShop) {
        goal = landmark(main2, mark::schoolStore);
    }
    request(*who, state, goal);
}
