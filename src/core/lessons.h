// What a class has now: a lesson in its classroom, or something instead.
#pragma once
#include <string>

class Character;

/// Has the teacher of its class begun, in the classroom?
bool isLessonOpen(const Character& who);
/// By the numbers of the clubs; 0 for nothing.
int lessonOfClass(const Character& pupil);
/// For whoever looks for its class: empty when that is in the classroom.
std::string whereLessonIs(const Character& pupil);
