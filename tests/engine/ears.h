// Measures what can be heard during a test, after sound::startRecording.
#pragma once
#include <cmath>
#include <vector>

#include "engine/engine.h"
#include "engine/sound/sound.h"

/// Loudness of the left and the right channel.
struct Heard {
    double left = 0, right = 0, alike = 0;
    double both() const { return left + right; }
    /// 1 if both channels are the same, 0 if they have nothing in common.
    double likeness() const { return alike / std::sqrt(left * right + 1e-12); }
};

inline Heard listen(int frames) {
    Heard heard;
    for (int i = 0; i < frames; i++) {
        Engine::frame();
        const std::vector<float> samples = sound::record(frameTime);
        for (size_t n = 0; n < samples.size(); n += 2) {
            heard.left += samples[n] * samples[n];
            heard.right += samples[n + 1] * samples[n + 1];
            heard.alike += samples[n] * samples[n + 1];
        }
    }
    return heard;
}
