// The clock, the timetable, and the places it sends people to.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

/// A time of day, in seconds.
constexpr float clockAt(int hour, int minute = 0) { return float(hour * 3600 + minute * 60); }

/// "07:05"
std::string clockText(float clock);

/// What the next bell brings. It is drawn ahead, so that whoever asks can be told.
struct ComingLesson {
    int room = -1, kind = 0;  ///< this class, from 0, has this special lesson; -1 while nothing is drawn
    float lot = 0;            ///< 0 to 1: low ones bring an event to everybody instead
    bool isTold = false;      ///< to the player
};

/// Periods of a school day, as `timeSchedule` counts them: those that other files ask for.
namespace periods {
constexpr int lunch = 5, cleaning = 8, clubs = 9, wayHome = 10, evening = 11;
}

struct SchoolDay {
    int day = 0;  ///< the first one is a Monday
    bool isWeekend() const { return day % 7 >= 5; }
    float datetime = clockAt(7);  ///< seconds of the day
    /// The second time is no part of it, and may be tomorrow's.
    bool isBetween(float from, float until) const {
        const bool begun = datetime >= from, ended = datetime >= until;
        return from < until ? begun && !ended : begun || !ended;
    }
    /// From ten to six: most people sleep.
    bool isNight() const { return isBetween(clockAt(22), clockAt(6)); }
    /// The first half of an hour, but for lunch.
    bool isLessonHour() const {
        const int halves = int(datetime) / 1800, hour = halves / 2;
        return !isWeekend() && halves % 2 == 0 && hour >= 8 && hour <= 14 && hour != 12;
    }
    float leaptFrom = -1;    ///< the time that somebody has left for another, until the school follows; -1 none
    float lastClock = 0;     ///< in the frame before
    int lastBell = -1;       ///< that rang within a period, since the clock went back: when; -1 none
    int preHour = -1;        ///< of the last hourly jobs, counted from the first midnight
    int state = -1;          ///< what the whole school is asked to do now, as `st` names it
    float timeSchedule = 0;  ///< period of the timetable, 0 to 11: see core/timetable.cpp
    ComingLesson comingLesson;
    /// By class, from 0: its teacher has begun the lesson. Who leaves now says so.
    static inline std::vector<bool> startStudy;
    bool graduation = false;  ///< the ceremony is on, with its music
    /// Whose turn it is at the two scales of the health check: a slot, -1 nobody, -2 closed.
    static inline int mesure1 = 0, mesure2 = 0;
    int danceMax = 0;  ///< dancers in the stage show

    static inline std::vector<ObjectRef> studentChair;  ///< of each pupil, by slot
    static inline std::vector<ObjectRef> freeSeat;      ///< chairs for breaks
    static inline std::vector<ObjectRef> waypoint;      ///< places to stroll to
    static inline ObjectRef busStop;                    ///< in the town
    static inline ObjectRef Toilet01Pos, Toilet02Pos;   ///< the cabins of the girls
    std::vector<ObjectRef> points;                      ///< places in the town, by number: see `point`
    /// None where the world has none.
    ObjectRef pointAt(size_t number) const { return number < points.size() ? points[number] : nullptr; }
    std::vector<ObjectRef> myHome;                   ///< houses, by number
    std::vector<ObjectRef> ClockLong2, ClockShort2;  ///< hands of the school's clocks
    std::vector<std::string> weekly, weeklyE;        ///< names of the weekdays
};
