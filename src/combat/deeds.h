// Reactions to a crime. They start at once and replace the current activity.
//     giveChase(who, {.murderNo = culprit.no, .captureReason = reason::theft});
#pragma once
#include <string>

class Character;
struct Deed;

/// Runs out of reach. `danger` is a slot, or -1.
void fleeFrom(Character& who, int danger);
/// Runs from the culprit and tells a teacher.
void runToTell(Character& who, const Deed& deed);
/// Chases the culprit. Nobody chases masked people.
void giveChase(Character& who, const Deed& deed);

/// The reason for a chase or an arrest as a word; see `reason`.
std::string reasonText(int arrest);
/// Makes everybody forget a culprit who was forgiven, jailed or killed. People who fled or chased them have free time
/// again.
void forgetCulprit(int no2);
/// Makes everybody forget a body that is alive again or gone.
void forgetBody(int no2);
