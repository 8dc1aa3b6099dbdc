// The clock, the timetable, and the places it sends people to.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/component.h"

struct SchoolDay {
    int state = -1;  ///< School-wide period state, a Main::st value
    int day = 0;     ///< Day counter; the first one is a Monday
    bool isWeekend() const { return day % 7 >= 5; }
    float datetime = 25200;  ///< Clock, seconds of the day
    float leaptFrom = -1;    ///< The time that somebody has left for another, until the school follows; -1 none
    /// From ten to six: most people sleep.
    bool isNight() const { return datetime >= 22 * 3600 || datetime < 6 * 3600; }
    float timeSchedule = 0;  ///< School period 0-11 (schoolPeriod)
    int preHour = -1;        ///< Hour of the clock at the last hourly jobs; -1 before the first
    /// Per class (index class - 1): the class teacher has reached the teacher's place in the classroom and the
    /// lesson has begun; all six cleared whenever a period routine switches the school to a new period
    /// (Main::GotoSchool, Main::GotoClassRoom, Main::FreeTime, Main::ClubTime, Main::Graduation,
    /// Main::AllSchoolMeetings, Main::physicalMeasure), one cleared by Main::TaikuClass, set by the class teacher's
    /// classroom routine; a student who leaves for the restroom while it is set for the class says so to the
    /// teacher
    static inline std::vector<bool> startStudy;
    /// The two measuring stations of the physical measurement: -2 closed (set by the nurse when her routine
    /// starts), -1 free (set by the nurse when she is in place and after each person is measured), otherwise the
    /// slot of the person standing there
    static inline int mesure1 = 0, mesure2 = 0;
    /// The graduation ceremony is on: set by the graduation routine; the per-frame step of the person in slot 43
    /// clears it as soon as that person is not in the graduation state or is dead, a zombie, exited or frozen;
    /// selects music mode 7
    bool graduation = false;
    /// Desk chair of every student slot (filled by Main::setStudentChairs)
    static inline std::vector<ObjectRef> studentChair;
    /// The free-time chairs: entry i is found by the path "/School/FreeSeat/Chair (" followed by i and ")", i = 0
    /// to 36
    static inline std::vector<ObjectRef> freeSeat;
    static inline ObjectRef Toilet01Pos, Toilet02Pos;  ///< The two girls' toilet stalls
    /// Entry i is the marker found by the path "/Waypoint/ (" followed by i and ")", i = 0 to 14
    static inline std::vector<ObjectRef> waypoint;
    std::vector<ObjectRef> points;  ///< Fixed town points by number (home and sofa spots, patrol points, the shop)
    std::vector<ObjectRef> myHome;  ///< The town houses; entry slot - 8 is the home of student slot 8-27
    /// Number of dancers in the stage show, set by its event button; dancers stand at offsets centred on the stage
    int danceMax = 0;
    std::vector<ObjectRef> ClockLong2, ClockShort2;  ///< Minute and hour hands of the school's clocks
    std::vector<std::string> weekly, weeklyE;        ///< Weekday names, indexed by day % 7
};
