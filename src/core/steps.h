// The steps of start-up, frame and periods that several files of the game manager share.
#pragma once
#include "core/main_manager.h"

// Steps of start-up, and of the start of play.
void findThings(Main& main);  ///< rides, games and machines

// Parts of its frame.
void passTime(Main& main);
void passHours(Main& main);  ///< begins the day and the hour that are due, and sets the clocks on the walls
void zombieWave(Main& main);

/// Whoever chose another time, and something to do then, finds the school at that time first.
void followLeap(Main& main);

/// When a bell rings next that ends something, as seconds of the day: that of the morning, when none is left today.
float nextBell(const Main& main);

/// The lesson that begins next on this day; the clock is -1 when there is none.
struct LessonBell {
    float clock = -1;
    int period = 0;
};
LessonBell nextLesson(const Main& main);

/// Who chooses a lesson finds class and teacher at school, and not on the way back from lunch.
void meetClass(Main& main);
/// Who chooses the clubs' time finds them together and dressed.
void meetClubs(Main& main);
/// Who chooses the time after school finds some still at the lockers, the others before the gate, and in town later on.
void spreadAfterSchool(Main& main);
/// Nobody is still on the way to where it set out for on a free day before a leap.
void arriveOnDayOff(Main& main);
/// School days know when all have eaten; free ones only how much time was left out.
void growHungryOnDayOff(float time);

// What several periods do.
void chime(Main& main);
void openCells();  ///< for those whose time there is over
void endLessons();
void learn(Character& who);      ///< what a lesson is good for
void learnInClass(Main& main);   ///< whichever bell ends a lesson, a player who is there has learned something
void beginDay(Main& main);       ///< everybody is back from the night, with pocket money or wages, and no fire burns
void passMorning(Main& main);    ///< whoever leaps over seven o'clock has slept and eaten all the same
void getUpOnDayOff(Main& main);  ///< pupils and staff: rested, and dressed to go out
void bringBack(Character& who);  ///< who has left the scene is there again
void refreshForMorning(Main& main, Character& who);
void setOutForSchool(Main& main, Character& who);  ///< from where it has spent the night
