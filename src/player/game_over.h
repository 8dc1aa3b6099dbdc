// What ends with the game, and with being human.
#pragma once

class Character;

/// Whatever the player looks through, draws on, reads or says: windows, scope, camera, chalk and talk.
void closeViews(Character& player);
