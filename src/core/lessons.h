// A class's current lesson, in the classroom or elsewhere.
#pragma once
#include <string>

#include "engine/scene/object.h"

class Character;
class Main;

bool isInOwnClassroom(const Character& pupil);
/// True if the class teacher has started the lesson in the classroom.
bool isLessonOpen(const Character& who);
/// The special lesson of this student's class, by club number; 0 if there is none.
int lessonOfClass(const Character& pupil);
/// Where a club, or a class with that lesson, meets. Nothing for the tea ceremony.
ObjectRef clubRoom(const Main& main, int club);
/// Tells a student where their club is meeting, if they are elsewhere.
std::string whereClubMeets(const Character& pupil);
/// Tells a student where their class is, also before the bell. Empty if it is in the classroom.
std::string whereLessonIs(const Character& pupil);
/// Advice about the next lesson, wherever it is. Empty every other time.
std::string adviceOnLessons(const Character& pupil);
