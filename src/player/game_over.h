// What ends with the game, with being human, and with having one's own will.
#pragma once

class Character;

/// Whatever the player looks through, draws on, reads or says: windows, scope, camera, chalk and talk.
void closeViews(Character& player);
