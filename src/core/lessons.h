// What a class has instead of a lesson in its classroom.
#pragma once
#include <string>

class Character;

/// By the numbers of the clubs; 0 for nothing.
int lessonOfClass(const Character& pupil);
/// For whoever looks for its class: empty when that is in the classroom.
std::string whereLessonIs(const Character& pupil);
