// What a class has now: a lesson in its classroom, or something instead.
#pragma once
#include <string>

class Character;

/// Has the teacher of its class begun, in the classroom?
bool isLessonOpen(const Character& who);
/// By the numbers of the clubs; 0 for nothing.
int lessonOfClass(const Character& pupil);
/// For whoever looks for its class, also before the bell: empty when that is in the classroom.
std::string whereLessonIs(const Character& pupil);
/// For whoever asks for help: the lesson that comes, wherever it is; between two of these, nothing.
std::string adviceOnLessons(const Character& pupil);
