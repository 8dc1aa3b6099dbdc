// Steps of a person's frame that several files share. Steps for one file are functions in that file.
#pragma once
#include "character/character.h"

// Parts of `onFrame`
void comeBack(Character& who);
void Mob(Character& who);
void Zombie(Character& who);

// People who are dead, asleep or held still
void lieDead(Character& who);
void lieStill(Character& who);

// Needs
bool changeNeeds(Character& who);
void suffer(Character& who);
bool goToRestroom(Character& who);
void grumble(Character& who);
bool feedMyself(Character& who);

// Thoughts
bool think(Character& who);
void thinkAtOnce(Character& who);  ///< thinks in the next frame instead of after a pause
void updateEachSecond(Character& who);
bool decide(Character& who);
void showLove(Character& who);  ///< shows hearts over a person who sees a great love

// Witnesses
bool witnessCrime(Character& who);
void guardPrivacy(Character& who);
bool noticeAlarms(Character& who);
