// The player calls people, takes them along, and lets them go.
#pragma once
class Character;

/// Chases, flees, or is under arrest: no wave, no call and no curiosity comes first.
bool isBeyondCall(const Character& who);

/// Everybody near who has time: to go where somebody goes, or to come there.
void sendFollowMe(Character& who);
void sendCall(Character& who);
/// Those who came or follow go on with their day.
void sendByeBye(Character& who);
