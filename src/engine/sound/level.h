// Brings every clip to the same loudness, as heard from a phone.
#pragma once
#include "engine/sound/synth.h"

namespace synth {

/// Finished samples, -1..1. `right` is empty for sounds that have a place in the world: those are mono.
struct Clip {
    Samples left, right;
    bool loop = false;
};

/// Loudness in dB below full scale of the loudest part so many seconds long.
/// What lies below `lowest` doesn't count, as a phone can't play it; what the ear hears best counts more.
float loudness(const Samples& clip, float seconds, float lowest = 300);

/// Removes what makes small speakers rattle or hiss, sets the loudness, rounds off peaks and fades both ends.
void finish(Clip& clip, float target, float seconds, float lowest, float highest);

}  // namespace synth
