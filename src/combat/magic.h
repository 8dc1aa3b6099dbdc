// The spells of the player's wand.
#pragma once
#include <string>

#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

/// On a wand: the selected spell.
class magic final : public Component {
public:
    enum Spell { lift, strike, pierce, blades, spells };
    int type = lift;
    std::string name() const;
    void read(const Data& data) override;
};

constexpr float spellCost = 10;  ///< magic points for a spell, see `Health::mp`
/// Ten blades line up above the head and follow the person. Blades that are away return, and lost ones are replaced.
Routine<> bladeWorks(Character& who);
void dismissBlades(Character& who);
/// Calls the ten blades back if they are away, and sends them off together.
Routine<> bladeWorks2(Character& who);
Routine<> setMagic(int type, Character& who);
