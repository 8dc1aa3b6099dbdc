// Functions of the game manager that several of its files share.
#pragma once
#include "core/main_manager.h"

// Steps of start-up and of starting a game.
void findThings(Main& main);  ///< finds rides, games and machines

// Parts of the frame.
void passTime(Main& main);
void passHours(Main& main);  ///< starts a new day and hour when due, and sets the clocks on the walls
void zombieWave(Main& main);

/// If the player has moved the clock and then chosen an activity, lets the school follow the clock first.
void followLeap(Main& main);

/// Time of the next bell that ends a period, in seconds of the day. If none is left today, that of the morning.
float nextBell(const Main& main);

/// The next lesson today. `clock` is -1 if there is none.
struct LessonBell {
    float clock = -1;
    int period = 0;
};
LessonBell nextLesson(const Main& main);

/// Puts class and teacher into the classroom when the player has chosen a lesson.
void meetClass(Main& main);
/// Puts club members together, dressed for the club, when the player has chosen club time.
void meetClubs(Main& main);
/// When the player has chosen the time after school: puts some students at the lockers, others in front of the gate,
/// and, later on, in town.
void spreadAfterSchool(Main& main);
/// Lets everybody arrive at their destination after the clock has jumped on a free day.
void arriveOnDayOff(Main& main);
/// Makes people hungrier by the time that was skipped. Only for free days; school days have fixed meals.
void growHungryOnDayOff(float time);

// Parts of several periods.
void chime(Main& main);
void openCells();  ///< frees prisoners whose time is over
void endLessons();
void learn(Character& who);     ///< the effect of a lesson
void learnInClass(Main& main);  ///< lets the player learn if they are in class when any bell ends a lesson
void beginDay(Main& main);  ///< brings everybody back after the night, with pocket money or wages, and puts out fires
void passMorning(Main& main);    ///< the effects of sleep and breakfast, if the clock has jumped past seven
void getUpOnDayOff(Main& main);  ///< students and staff: rested, and dressed for going out
void bringBack(Character& who);  ///< returns a person who had left the game
void refreshForMorning(Main& main, Character& who);
void setOutForSchool(Main& main, Character& who);  ///< sends a person to school from where they spent the night
