// What the settings and a saved game both keep of the player.
#pragma once
#include "character/character.h"
#include "core/main_manager.h"

template <class Record>
void copyLooks(const Character& player, Record& record) {
    record.clubNo = player.clubNo;
    record.sex = player.sex;
    record.hairNo = player.hairNo;
    record.rev = player.rev;
    record.hairColor = player.hairColor;
    record.megane = player.megane;
    record.eyeColor = player.eyeColor;
    if (!Main::Auto) record.cosNo = player.cosNo;  // or it is what the day asks for, not what was chosen
}
