// Medicine bottles, the syringe that is filled from them, and what a dose does.
#pragma once
#include <string>

#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

constexpr int medicineKinds = 14;
std::string medicineName(int no);
bool isPoison(int no);
std::string medicineHint();  ///< how to use a bottle, for a player who has just got one
/// Starts the effect of medicine number `no`, which comes after its delay. `by` is the slot of the person who gave it:
/// the medicine works even if they are gone by then.
void takeMedicine(Character& who, int no, int by);
/// `by` injects what is in the syringe they hold, into `who` or into themselves. Both hold still meanwhile.
Routine<> inject(Character& by, Ref<Character> who);

class Medicine final : public Component {
public:
    std::string name;  ///< as shown to the player
    int no = 0;        ///< the kind: 0 poison, 1 revives, 2 sleep ...
    void updateName();
    void onStart() override;
    void read(const Data& data) override;
};

class Syringe final : public Component {
public:
    std::string mname;  ///< the name of the medicine in it
    int no = 0;
    int zansu = 0;  ///< doses left
    void fill(const Medicine& bottle);
    void use();
    void onStart() override;

private:
    void showLiquid();
};
