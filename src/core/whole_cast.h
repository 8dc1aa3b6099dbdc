// Everybody whom a new period of the day sends elsewhere.
#pragma once
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/one_of.h"
#include "npc/activities.h"
#include "npc/events.h"
#include "npc/requests.h"
#include "ui/texts.h"

/// Visits everybody in the order of their slots, but for those whom no period touches, and those who do what is
/// `spared`, or will be back at it. Masked killers end whatever it is, and hunt. Whoever is aboard a bus does what it
/// is sent to when it gets off in town; on the way to the sea it hears of nothing.
template <class F>
void wholeCast(std::initializer_list<int> spared, F&& visit) {
    for (size_t s = 0; s < Main::chcc.size(); s++) {
        Ref<Character> who = Main::chcc[s];
        if (!who || who->zomFlag) continue;
        if (who->killerFlag) {
            if (!isOneOf(who->state, {st::jason, st::escape2})) request(*who, st::freetime);
            continue;
        }
        if (isOneOf(who->state, spared)) continue;
        if (isOneOf(who->event, spared) && goesOn(who->event)) continue;
        if (outlastsBells(who->state)) continue;
        if (who->state == st::mobile && who->nextState == st::sea) continue;
        who->event = st::none;
        visit(*who);
    }
}

/// Lessons, breaks and clubs leave these alone, and who is at sea.
inline constexpr std::initializer_list<int> schoolEvents = {st::graduation, st::allSchoolMeetings, st::live,
                                                            st::physicalMeasure, st::sea};
/// Of a show only this is spared by the other bells: that people still gather for it. Else it is one more graduation,
/// which they spare anyway.
inline int dueShow() { return isShowDue() ? st::live : st::graduation; }

/// What a night at home is good for, and breakfast.
inline void rest(Character& who) {
    who.power = 100;
    who.hungry = 0;
    who.hp = who.hpMax;
}

inline bool isTownsfolk(const Character& who) { return !isOfSchool(who.type); }
/// By bus, and on with something else; pupils and staff change for it.
inline void leaveBeach(Character& who, int next) {
    if (!isTownsfolk(who)) {
        who.setSchoolUniform();
        who.showTalkText(words("制服にチェンジ", "我换了制服"));
    }
    who.nextState = next;
    request(who, st::busStop2);
}
/// Townsfolk have time, whatever the school does.
inline void strollInTown(Character& who) {
    if (who.state == st::sea)
        leaveBeach(who, st::freetime);
    else
        request(who, st::freetime);
}
