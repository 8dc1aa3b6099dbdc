// What is known of a deed, and what somebody does about it: at once, whatever went on before.
//     giveChase(who, {.murderNo = culprit.no, .captureReason = reason::theft});
#pragma once
#include <string>

class Character;
struct Deed;

/// Out of reach. `danger`: a slot, or -1.
void fleeFrom(Character& who, int danger);
/// Runs from the culprit, and tells a teacher of it.
void runToTell(Character& who, const Deed& deed);
/// After the culprit. Nobody runs after those in a mask.
void giveChase(Character& who, const Deed& deed);

/// Why somebody is chased or arrested, in a word; see `reason`.
std::string reasonText(int arrest);
/// Whose deed it was no longer matters: forgiven, in the cell, or dead. Whoever fled or gave chase has free time.
void forgetCulprit(int no2);
/// The body is alive again, or gone.
void forgetBody(int no2);
