// What the player's wand does.
#pragma once
#include <string>

#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// On a wand: the spell that it is turned to.
class magic final : public Component {
public:
    enum Spell { lift, strike, pierce, blades, spells };
    int type = lift;
    std::string name() const;
    void read(const Data& data) override;
};

constexpr float spellCost = 10;  ///< of `mp`
/// Ten blades line up over the head and follow it, wherever they were; lost ones are made anew.
Routine<> bladeWorks(Character& who);
void dismissBlades(Character& who);
/// The ten blades come back if they are away, and fly off together.
Routine<> bladeWorks2(Character& who);
Routine<> setMagic(int type, Character& who);
