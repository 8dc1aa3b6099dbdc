// Brings every clip to the same loudness, as heard from a phone.
#pragma once
#include "engine/sound/synth.h"

namespace synth {

/// Finished samples, -1..1. `right` is empty for sounds that have a place in the world: those are mono.
struct Clip {
    Samples left, right;
    bool loop = false;
};

/// Loudness of the loudest part of this many seconds, in dB below full scale. Tones below `lowest` Hz don't count,
/// because a phone can't play them. Tones that the ear hears best count more.
float loudness(const Samples& clip, float seconds, float lowest = 300);

/// Removes what makes small speakers rattle or hiss, sets the loudness, rounds off peaks and fades both ends.
void finish(Clip& clip, float target, float seconds, float lowest, float highest);

}  // namespace synth
