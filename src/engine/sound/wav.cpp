/*
 * Turns a clip into 16-bit samples, left and right in turn when there are two sides, and writes
 * them behind a 44-byte header.
 */
#include "engine/sound/wav.h"

#include <fstream>

namespace synth {

bool writeWav(const std::string& path, const Clip& clip) {
    const uint16_t channels = clip.right.empty() ? 1 : 2;
    std::vector<int16_t> data;
    // Clamped first, since 1.2 would become 39320, more than 16 bits hold.
    const auto add = [&](float x) { data.push_back(int16_t(std::lround(std::clamp(x, -1.f, 1.f) * 32767))); };
    for (size_t i = 0; i < clip.left.size(); ++i) {
        add(clip.left[i]);
        if (channels == 2) add(clip.right[i]);
    }
    std::ofstream file(path, std::ios::binary);
    const auto number = [&](auto n) { file.write(reinterpret_cast<const char*>(&n), sizeof n); };
    const uint32_t bytes = uint32_t(data.size() * 2);
    // This size leaves out the first 8 of the header's 44 bytes, hence 36. `number` writes as many
    // bytes as its argument's type has.
    file << "RIFF", number(36 + bytes), file << "WAVEfmt ", number(uint32_t(16)), number(uint16_t(1)), number(channels);
    number(uint32_t(sampleRate)), number(uint32_t(sampleRate * channels * 2)), number(uint16_t(channels * 2)),
        number(uint16_t(16));
    file << "data", number(bytes);
    file.write(reinterpret_cast<const char*>(data.data()), bytes);
    return bool(file);
}

}  // namespace synth
