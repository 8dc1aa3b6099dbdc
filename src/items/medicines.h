// Bottles, the syringe that is filled from them, and what a dose does.
#pragma once
#include <string>

#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Character;

constexpr int medicineKinds = 14;
std::string medicineName(int no);
bool isPoison(int no);
std::string medicineHint();  ///< how a bottle is used, for whoever has just got one
/// Is in the blood now, and does its work there whatever becomes of `by`, the slot of whoever gave it.
void takeMedicine(Character& who, int no, int by);
/// With what the hand of the first one holds, into somebody or into itself. Both hold still meanwhile.
Routine<> inject(Character& by, Ref<Character> who);

class Medicine final : public Component {
public:
    std::string name;  ///< as shown
    int no = 0;        ///< what it is: 0 poison, 1 revives, 2 sleep ...
    void updateName();
    void onStart() override;
    void read(const Data& data) override;
};

class Syringe final : public Component {
public:
    std::string mname;  ///< of the medicine in it
    int no = 0;
    int zansu = 0;  ///< doses left
    void fill(const Medicine& bottle);
    void use();
    void onStart() override;

private:
    void showLiquid();
};
