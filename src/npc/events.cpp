#include "npc/events.h"

#include "character/everybody.h"
#include "combat/bodies.h"
#include "engine/base/one_of.h"
#include "npc/requests.h"
#include "social/conversations.h"

namespace {
bool leads(const Character& who, int event) {
    if (event == st::live) return who.livePos >= 0;
    return event == st::physicalMeasure || who.type == principal;
}
}  // namespace

bool takesPart(const Character& who, int event) {
    return activityOf(who) == event && isHuman(who) && !who.sleep && !isPetrified(who) && who.isDakkoed < 0;
}

bool goesOn(int event) {
    for (Character& who : everybody())
        if (takesPart(who, event) && leads(who, event)) return true;
    return false;
}

int eventFor(const Character& who) {
    for (int event : {st::allSchoolMeetings, st::graduation, st::live})
        if (goesOn(event)) return event;
    return who.isToBeMeasured && goesOn(st::physicalMeasure) ? st::physicalMeasure : st::none;
}

bool speaksToAll(const Character& who) {
    return isOneOf(who.event, {st::allSchoolMeetings, st::graduation}) && who.type != student;
}

bool canBegin(int leader) {
    for (Character& who : everybody())
        if (who.type == leader && who.main->canChangeEventNPC(who.no) &&
            !isOneOf(who.state, {st::allSchoolMeetings, st::graduation, st::physicalMeasure, st::sea, st::ski}))
            return true;
    return false;
}

int afterInterruption(Character& who) {
    if (who.event == st::none) return st::freetime;
    return goesOn(who.event) ? who.event : leaveEvent(who);
}

void comeTo(Character& who) {
    if (who.event != st::none && who.state == who.event) who.state = st::freetime;
}

void endEvents() {
    for (Character& who : everybody()) {
        const bool isThere =
            isOneOf(activityOf(who), {st::graduation, st::allSchoolMeetings, st::physicalMeasure, st::live});
        who.event = st::none;
        who.livePos = -1;
        if (!isThere) continue;
        who.main->graduation = false;  // also ends the music
        who.pose("Piano", false);
        request(who, st::freetime);
    }
}

int leaveEvent(Character& who) {
    who.event = st::none;
    constexpr float schoolIsOut = 10, evening = 11;
    const float period = isOfSchool(who.type) ? who.main->timeSchedule : 0;
    return period == evening ? st::afterSchool : period == schoolIsOut ? st::gotoGate2 : st::freetime;
}
