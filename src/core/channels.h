// The two channels heard everywhere.
#pragma once
#include "engine/scene/component.h"

class SoundSource;

struct Channels {
    Ref<SoundSource> audioSource;   ///< music, and sounds heard once
    Ref<SoundSource> audioSource2;  ///< the engine of what the player drives
    int BGMmode = 0;                ///< which music plays: see ui/status_line.cpp
    int otherMusicDue = 0;          ///< for so many seconds another one would have fitted better
    int playMusic = 0;              ///< 1 while the player plays the piano, -1 afterwards
};
