// What a class has now: a lesson in its classroom, or something instead.
#pragma once
#include <string>

#include "engine/scene/object.h"

class Character;
class Main;

bool isInOwnClassroom(const Character& pupil);
/// Has the teacher of its class begun, in the classroom?
bool isLessonOpen(const Character& who);
/// By the numbers of the clubs; 0 for nothing.
int lessonOfClass(const Character& pupil);
/// Where a club meets, and a class for the lesson of that kind; none for the tea ceremony.
ObjectRef clubRoom(const Main& main, int club);
/// For whoever is elsewhere while its club meets.
std::string whereClubMeets(const Character& pupil);
/// For whoever looks for its class, also before the bell: empty when that is in the classroom.
std::string whereLessonIs(const Character& pupil);
/// For whoever asks for help: the lesson that comes, wherever it is; between two of these, nothing.
std::string adviceOnLessons(const Character& pupil);
