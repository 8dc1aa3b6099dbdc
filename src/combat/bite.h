// A zombie's attack: it grabs the victim's arm at arm's length and bites.
#pragma once
#include <vector>

#include "engine/base/maths.h"
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// Reserves a victim for one zombie until the bite is over or one of them is gone.
class Bite {
public:
    Bite(Character& biter, Character& victim);
    Bite(const Bite&) = delete;
    Bite& operator=(const Bite&) = delete;
    ~Bite();
    static bool isHeld(const Character& victim);
    /// The nearest person within this distance who bites or is bitten.
    static Ref<Character> beside(const Character& who, float reach);
    /// Takes a few quick steps to where the victim's arm can be grabbed.
    Routine<> lunge();

private:
    friend void useClaws(Character& who);
    static Bite* of(const Character& biter);
    bool isOn() const;
    void holdArm(float firm);

    static inline std::vector<Bite*> all_;
    Ref<Character> biter_, victim_;
    float firm_ = 0;  ///< 1 when both hands hold the arm
};

/// True for humans who stand or sleep. People who were bitten or are still falling can't be bitten.
bool canBeBitten(const Character& who);

/// Places the hands of every zombie between animation and drawing: both hold the arm it bites. Otherwise the arms hang
/// down if people are near, and stretch out only towards people farther away.
void useClaws(Character& who);
