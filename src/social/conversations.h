// A talk is one thing that two people hold: both begin it together, and however it ends, both are free again, and no
// other talk ends with it.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Character;

/// Both sides begin, or neither does. Whoever is given no words murmurs.
bool startTalk(Character& who, Character& other, const std::string& text = "", const std::string& answer = "");
/// What somebody does, or goes on with after a talk.
int activityOf(const Character& who);
/// Whom somebody talks with.
Ref<Character> partnerOf(const Character& who);
/// Is free at once; the other one finishes its answer.
void leaveTalk(Character& who);
/// The player has left the talk, and this one still answers: it can be asked along, but hears no other word yet.
bool finishesAnswer(const Character& who);
/// Turns by as much as one does in a frame; whoever sits only turns its head.
void turnTowards(Character& who, const Character& other);
/// Steps before somebody, at arm's length, as far as there is ground.
void stepBefore(Character& who, const Character& other);
/// For every frame of a talk; those who sit only turn their heads.
void turnToPartner(Character& who);
/// Begins no more talks with the player until the next lesson or break.
void leavePlayerAlone(const Character& who);

// time_to_talk.cpp
/// Has somebody time for another one? Nobody is asked aloud.
bool Talkable(const Character& who, const Character& asking);
/// So far away may somebody be whom the player speaks to: people walk on.
constexpr float farthestTalk = 3;
/// No word stops a masked killer, and nobody listens to one. Captives can be set free all the same.
bool listensTo(const Character& who, const Character& player);
/// On the stairs nobody talks with somebody a step or two higher, or stops until it has time: the screen offers no
/// word.
bool mayBeAsked(const Character& who, const Character& player);
/// Something else is due: a lesson that this person doesn't attend, or the way home at night.
bool isExpected(const Character& who);
/// Has it time for the player again right after a talk?
bool talksOn(const Character& who, const Character& player);
/// Does the screen offer the player a word with this one? Then nobody else begins one with it.
bool isAddressed(const Character& who);
/// Called in each frame: makes a person stop and wait if the player walks up to them, until the player turns away.
void waitIfPlayerComes(const Character& who);
/// True if this person stands and waits for the player, who is coming to talk, has asked too early, or reads how long
/// it takes.
bool waitsForWord(const Character& who);
/// It has answered that it will have time soon.
bool hasBeenAsked(const Character& who);
/// By how much the pause before somebody's next talk runs faster than the clock: whoever is waited for hurries.
float hasteOfPause(const Character& who);
/// Seconds until somebody has time for the player, if that one waits; 0 for now.
float pauseBefore(const Character& who, const Character& player);
/// The pause that the player reads, who waits then: the other one is still there when the time has come. Whoever walks
/// on promises nothing, and stops when it is asked.
float promisedPause(const Character& who, const Character& player);
/// For whoever leaps over so many seconds: everybody has waited for as long.
void passPauses(float seconds);
inline constexpr float overNight = 3600;  ///< so many seconds of pauses pass in a night
/// The player begins, if the other one has time.
void talkTo(Character& player, Character& other);
/// Has somebody time for the player? If not, it mostly says why.
bool Talkable2(Character& who, const Character& player);
