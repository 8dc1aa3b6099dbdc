// What people think of one another. Ratings are kept by slot.
#pragma once
#include <vector>

struct Relations {
    std::vector<float> reputation;         ///< ReputationMatrix row: this character's rating of every cast slot
    float emotion = 0;                     ///< Mood, kept within -100..100 by the per-frame step
    int lover = -1;                        ///< Lover
    int ridingLover = -1;                  ///< The lover that rides with the player
    int LoveMaxNo = -1, HateMaxNo = -1;    ///< Character this one rates highest (only above 10) and lowest
    int LovedMaxNo = -1, HatedMaxNo = -1;  ///< Character that rates this one highest (only above 10) and lowest
    float LoveMax = 0, HateMax = 0, LovedMax = 0, HatedMax = 0;  ///< The ratings belonging to the four slots
    /// Sum and average of the ratings this character receives; all eight values are recomputed by
    /// Character::informationUpdate
    float TotalEval = 0, AVGEval = 0;
    int goodRumorNo = -1, goodRumorPower = 0;  ///< Subject and strength of a good rumour this character carries
    int badRumorNo = -1, badRumorPower = 0;    ///< Subject and strength of a bad rumour
};
