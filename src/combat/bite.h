// Who bites whom, and where arms and hands are meanwhile: a zombie takes somebody by an arm, at arm's length.
#pragma once
#include <vector>

#include "engine/base/maths.h"
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// Whoever bites somebody has it for itself, until it is done or gone.
class Bite {
public:
    Bite(Character& biter, Character& victim);
    Bite(const Bite&) = delete;
    Bite& operator=(const Bite&) = delete;
    ~Bite();
    static bool isHeld(const Character& victim);
    /// Who bites or is bitten there, within that many metres: the nearer one of the two.
    static Ref<Character> beside(const Character& who, float reach);
    /// A few quick steps to where the other one's arm can be had.
    Routine<> lunge();

private:
    friend void useClaws(Character& who);
    static Bite* of(const Character& biter);
    bool isOn() const;
    void holdArm(float firm);

    static inline std::vector<Bite*> all_;
    Ref<Character> biter_, victim_;
    float firm_ = 0;  ///< 1 with both hands round the arm
};

/// A human on its feet, or asleep: whoever was bitten already, or still falls, is no prey.
bool canBeBitten(const Character& who);

/// Between animation and drawing, of every zombie: both hands hold the arm that it bites. Else they hang while others
/// are near, and are stretched out only for those who are farther away.
void useClaws(Character& who);
