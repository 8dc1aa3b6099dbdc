// The two channels heard everywhere.
#pragma once
#include "engine/scene/component.h"

class SoundSource;

struct Channels {
    /// Channel of the background music and of one-shot sounds heard everywhere (Main::playBGM, Main::playSound)
    Ref<SoundSource> audioSource;
    /// Loop channel for the player's footsteps and vehicle sounds (Main::playSoundLoop2, Main::stopSound2)
    Ref<SoundSource> audioSource2;
    /// Current background-music mode, changed by the status refresh: 0 normal (se19), 1 a chase is on (se18), 2
    /// zombie mode (se17), 3 the player at the seaside or in the boat (se32), 4 the player plays music (se37), 5
    /// game over or the player dead (se20), 6 the player in the hot spring (se51), 7 graduation (se52)
    int BGMmode = 0;
    int playMusic = 0;  ///< The player plays an instrument: 1 while playing (music mode 4), -1 after stopping
};
