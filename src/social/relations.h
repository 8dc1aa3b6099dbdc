// What people think of one another. Ratings are kept by slot.
#pragma once
#include <vector>

struct Relations {
    float emotion = 0;  ///< mood, -100..100
    int lover = -1;
    int ridingLover = -1;           ///< slot of the lover who rides on the player's vehicle
    std::vector<float> reputation;  ///< what it thinks of everybody, by slot: see ratings.h
    /// Whom it likes most and least, and who likes it most and least; -1 when nobody stands out.
    int LoveMaxNo = -1, HateMaxNo = -1, LovedMaxNo = -1, HatedMaxNo = -1;
    float LoveMax = 0, HateMax = 0, LovedMax = 0, HatedMax = 0;  ///< how much, for each of these four
    float TotalEval = 0, AVGEval = 0;                            ///< what all think of it together, and on average
    // Rumours that it knows: about whom, and how strong they are
    int goodRumorNo = -1, goodRumorPower = 0;
    int badRumorNo = -1, badRumorPower = 0;
};
