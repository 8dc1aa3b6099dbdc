// Two sound sources that are heard everywhere.
#pragma once
#include "engine/scene/component.h"

class SoundSource;

struct Channels {
    Ref<SoundSource> audioSource;   ///< music and single sounds
    Ref<SoundSource> audioSource2;  ///< the engine of the player's vehicle
    int BGMmode = 0;                ///< the current music: see ui/status_line.cpp
    int otherMusicDue = 0;          ///< seconds for which other music has been more fitting
    int playMusic = 0;              ///< 1 while the player plays the piano, -1 afterwards
};
