// Writes samples as a WAV file.
#pragma once
#include "engine/sound/level.h"

namespace synth {
/// False when the file can't be written.
bool writeWav(const std::string& path, const Clip& clip);
}  // namespace synth
