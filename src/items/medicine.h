// Bottles, and the syringe that is filled from them.
#pragma once
#include <string>

#include "engine/scene/component.h"

std::string medicineName(int no);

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
};
