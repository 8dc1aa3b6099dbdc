// Copies the player's looks into a record. Both the settings and a saved game keep them.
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
    if (!Main::Auto) record.cosNo = player.cosNo;  // in automatic mode the day chooses the outfit, not the player
}
