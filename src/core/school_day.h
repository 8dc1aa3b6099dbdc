// The clock, the timetable, and places that it uses.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

/// A time of day in seconds.
constexpr float clockAt(int hour, int minute = 0) { return float(hour * 3600 + minute * 60); }

/// "07:05"
std::string clockText(float clock);

/// The next lesson. It is decided in advance, so that people can tell the player about it.
struct ComingLesson {
    int room = -1, kind = 0;  ///< the class (from 0) that has this special lesson; -1 while nothing is decided
    float lot = 0;            ///< 0 to 1: a low value replaces the lesson by an event for everybody
    bool isTold = false;      ///< the player has been told
};

/// Periods of a school day, as `timeSchedule` counts them: those that other files ask for.
namespace periods {
constexpr int lunch = 5, cleaning = 8, clubs = 9, wayHome = 10, evening = 11;
}

struct SchoolDay {
    int day = 0;  ///< day 0 is a Monday
    bool isWeekend() const { return day % 7 >= 5; }
    float datetime = clockAt(7);  ///< the time of day in seconds
    /// `until` is excluded, and may be on the next day.
    bool isBetween(float from, float until) const {
        const bool begun = datetime >= from, ended = datetime >= until;
        return from < until ? begun && !ended : begun || !ended;
    }
    /// From ten in the evening to six, when most people sleep.
    bool isNight() const { return isBetween(clockAt(22), clockAt(6)); }
    /// Lessons take the first half of each hour, except at lunch.
    bool isLessonHour() const {
        const int halves = int(datetime) / 1800, hour = halves / 2;
        return !isWeekend() && halves % 2 == 0 && hour >= 8 && hour <= 14 && hour != 12;
    }
    float leaptFrom = -1;  ///< the time before a jump of the clock, until the school has followed; -1 if there was none
    float lastClock = 0;   ///< the time in the previous frame
    int lastBell = -1;     ///< time of the last bell that began no new period; -1 if none since the clock went back
    int preHour = -1;      ///< the last hour for which the hourly tasks ran, counted from the first midnight
    int state = -1;        ///< the activity that the whole school is asked to do, one of `st`
    float timeSchedule = 0;  ///< number of the current period, 0 to 11: see core/timetable.cpp
    ComingLesson comingLesson;
    /// For each class (from 0): the teacher has started the lesson. People who leave now excuse themselves.
    static inline std::vector<bool> startStudy;
    bool graduation = false;  ///< the graduation is going on, with music
    /// Slots of the students at the two scales of the health check; -1: free, -2: closed.
    static inline int mesure1 = 0, mesure2 = 0;
    int danceMax = 0;  ///< dancers in the stage show

    static inline std::vector<ObjectRef> studentChair;  ///< the students' chairs, by slot
    static inline std::vector<ObjectRef> freeSeat;      ///< chairs for use in breaks
    static inline std::vector<ObjectRef> waypoint;      ///< places to stroll to
    static inline ObjectRef busStop;                    ///< the bus stop in the town; not used yet
    static inline ObjectRef Toilet01Pos, Toilet02Pos;   ///< the girls' cabins
    std::vector<ObjectRef> points;                      ///< places in the town, by number: see `point`
    /// Nothing if the scene has no such place.
    ObjectRef pointAt(size_t number) const { return number < points.size() ? points[number] : nullptr; }
    std::vector<ObjectRef> myHome;                   ///< houses by number
    std::vector<ObjectRef> ClockLong2, ClockShort2;  ///< hands of the school's clocks
    std::vector<std::string> weekly, weeklyE;        ///< names of the weekdays
};
