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
/// Steps before somebody, at arm's length, as far as there is ground.
void stepBefore(Character& who, const Character& other);
/// For every frame of a talk; those who sit only turn their heads.
void turnToPartner(Character& who);

/// Has somebody time for another one? Nobody is asked aloud.
bool Talkable(const Character& who, const Character& asking);
/// So far away may somebody be whom the player speaks to: people walk on.
constexpr float farthestTalk = 3;
/// No word stops a masked killer, and nobody listens to one. Captives can be set free all the same.
bool listensTo(const Character& who, const Character& player);
/// The player begins, if the other one has time.
void talkTo(Character& player, Character& other);
/// Has somebody time for the player? If not, it mostly says why.
bool Talkable2(Character& who, const Character& player);
