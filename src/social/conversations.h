// A talk always has two people. Both start it together, and both are free when it ends in any way. Other talks aren't
// affected.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Character;

/// Starts a talk for both people or for neither. Without a text they murmur.
bool startTalk(Character& who, Character& other, const std::string& text = "", const std::string& answer = "");
/// The person's activity, or the one they continue after a talk.
int activityOf(const Character& who);
/// The person somebody is talking to.
Ref<Character> partnerOf(const Character& who);
/// Frees this person at once. The other one finishes their answer.
void leaveTalk(Character& who);
/// True if the player has left the talk while this person still answers. They can be asked to follow, but not spoken
/// to.
bool finishesAnswer(const Character& who);
/// Turns towards the other person for one frame. Sitting people only turn their heads.
void turnTowards(Character& who, const Character& other);
/// Steps in front of the other person, at arm's length, if the ground allows it.
void stepBefore(Character& who, const Character& other);
/// Called in every frame of a talk. Sitting people only turn their heads.
void turnToPartner(Character& who);
/// Prevents this person from starting talks with the player until the next lesson or break.
void leavePlayerAlone(const Character& who);

// time_to_talk.cpp
/// True if `who` has time for a talk with `asking`. Says nothing.
bool Talkable(const Character& who, const Character& asking);
/// The longest distance in metres between the player and a partner, who may be walking on.
constexpr float farthestTalk = 3;
/// False for masked killers, who listen to nobody, and if the player is one. A killer's captives can always be freed.
bool listensTo(const Character& who, const Character& player);
/// False if the other person is busy with a lottery ticket, and on stairs if the two stand at different heights or the
/// other person has no time now. The button isn't offered then.
bool mayBeAsked(const Character& who, const Character& player);
/// True if this person should be elsewhere: in a lesson that they don't attend, or at home at night.
bool isExpected(const Character& who);
/// True if this person is happy to talk to the player again right after a talk.
bool talksOn(const Character& who, const Character& player);
/// True if the screen offers the player a talk with this person. Nobody else may start one with them then.
bool isAddressed(const Character& who);
/// Called in each frame: makes a person stop and wait if the player walks up to them, until the player turns away.
void waitIfPlayerComes(const Character& who);
/// True if this person stands and waits for the player, who is coming to talk, has asked too early, or reads how long
/// it takes.
bool waitsForWord(const Character& who);
/// True if this person has told the player to wait a moment.
bool hasBeenAsked(const Character& who);
/// How many times faster this person's pause before the next talk runs. It runs faster if the player is waiting.
float hasteOfPause(const Character& who);
/// Seconds until this person has time for the player if they wait; 0: now.
float pauseBefore(const Character& who, const Character& player);
/// The waiting time shown to the player. The person stays there until then. 0 for people who are walking and stop only
/// when they are asked.
float promisedPause(const Character& who, const Character& player);
/// Shortens everybody's pauses by this time, after the clock has jumped.
void passPauses(float seconds);
inline constexpr float overNight = 3600;  ///< seconds of pauses that pass in a night
/// The player starts a talk if the other person has time.
void talkTo(Character& player, Character& other);
/// True if this person has time for the player. If not, they usually say why.
bool Talkable2(Character& who, const Character& player);
