// What people think of each other. Ratings are stored by slot.
#pragma once
#include <vector>

struct Relations {
    float emotion = 0;  ///< mood, -100..100
    int lover = -1;
    int ridingLover = -1;           ///< slot of the partner who rides on the player's vehicle
    std::vector<float> reputation;  ///< this person's rating of everybody, by slot: see ratings.h
    /// Slots of the people this person likes and hates most, and of those who like and hate this person most; -1 if
    /// nobody stands out.
    int LoveMaxNo = -1, HateMaxNo = -1, LovedMaxNo = -1, HatedMaxNo = -1;
    float LoveMax = 0, HateMax = 0, LovedMax = 0, HatedMax = 0;  ///< the ratings of these four
    float TotalEval = 0, AVGEval = 0;  ///< the sum and the average of all ratings of this person
    // Known rumours: the people they are about, and how strong they are.
    int goodRumorNo = -1, goodRumorPower = 0;
    int badRumorNo = -1, badRumorPower = 0;
};
