// Sends everybody elsewhere when a new school period begins.
#pragma once
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "npc/activities.h"
#include "npc/events.h"
#include "npc/requests.h"
#include "social/conversations.h"
#include "ui/texts.h"

/// Calls `visit` for everybody who follows the timetable, in the order of their slots. People whose activity or event
/// is in `spared` are skipped, and so are those in an emergency or on the bus to the sea. Masked killers stop what they
/// do, and hunt.
template <class F>
void wholeCast(std::initializer_list<int> spared, F&& visit) {
    for (size_t s = 0; s < Main::chcc.size(); s++) {
        Ref<Character> who = Main::chcc[s];
        if (!who || who->zomFlag) continue;
        if (who->killerFlag) {
            if (!isOneOf(who->state, {st::jason, st::escape2})) request(*who, st::freetime);
            continue;
        }
        const int does = activityOf(*who);
        if (isOneOf(does, spared) || outlastsBells(does)) continue;
        if (isOneOf(who->event, spared) && goesOn(who->event)) continue;
        if (does == st::mobile && who->nextState == st::sea) continue;
        who->event = st::none;
        visit(*who);
    }
}

/// Lessons, breaks and clubs don't interrupt these, nor people at the sea.
inline constexpr std::initializer_list<int> schoolEvents = {st::graduation, st::allSchoolMeetings, st::live,
                                                            st::physicalMeasure, st::sea};
/// The stage show while its dancers are still gathering, which no bell interrupts. Afterwards bells end the show, and
/// this returns the graduation, which they never interrupt.
inline int dueShow() { return isShowDue() ? st::live : st::graduation; }

/// The effects of a night at home and of breakfast.
inline void rest(Character& who) {
    who.power = 100;
    who.hungry = 0;
    who.hp = who.hpMax;
}

inline bool isTownsfolk(const Character& who) { return !isOfSchool(who.type); }
/// Leaves the beach by bus for the next activity. Students and staff put on their uniforms.
inline void leaveBeach(Character& who, int next) {
    if (!isTownsfolk(who)) {
        who.setSchoolUniform();
        who.showTalkText(words("制服にチェンジ", "I changed into my uniform"));
    }
    who.nextState = next;
    request(who, st::busStop2);
}
/// Gives people from the town free time, whatever the school does.
inline void strollInTown(Character& who) {
    if (activityOf(who) == st::sea)
        leaveBeach(who, st::freetime);
    else
        request(who, st::freetime);
}
