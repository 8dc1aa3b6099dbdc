/*
 * Measures how loud a clip seems and scales it to a target. Samples are filtered, squared and
 * summed in short hops, and the loudest run of eight hops counts. Finishing filters both sides
 * first, since that changes the loudness, then scales and rounds peaks in turns with the left side
 * as gauge, and fades last.
 */
#include "engine/sound/level.h"

#include <numeric>

namespace synth {

float loudness(const Samples& clip, float seconds, float lowest) {
    Filter phone;
    phone.tune(lowest, .7f);
    const size_t part = std::min(clip.size(), size_t(toSamples(seconds))), hop = part / 8 + 1;
    // The 8 spare sums stay 0, so even a clip shorter than the window has a full run of eight.
    std::vector<double> sums(clip.size() / hop + 8);
    float dull = 0;
    for (size_t i = 0; i < clip.size();) {
        float sum = 0;
        for (const size_t end = std::min(clip.size(), i + hop); i < end; ++i) {
            const float x = phone.high(clip[i]);
            dull += .2f * (x - dull);  // below 1.5 kHz
            const float heard = 1.5f * x - .5f * dull;
            sum += heard * heard;
        }
        sums[(i - 1) / hop] = sum;
    }
    double loudest = 0;
    for (size_t i = 0; i + 8 <= sums.size(); ++i)
        loudest = std::max(loudest, std::accumulate(&sums[i], &sums[i] + 8, 0.));
    // Divides by the whole window even if the clip is shorter: half a window of steady sound
    // measures 3 dB less. The tiny addend turns silence into -120 dB instead of the logarithm of
    // 0.
    return 10 * std::log10(float(loudest) / float(toSamples(seconds)) + 1e-12f);
}

void finish(Clip& clip, float target, float seconds, float lowest, float highest) {
    const std::array sides{&clip.left, &clip.right};
    for (Samples* side : sides) {
        if (side->empty()) continue;
        Filter low, high;
        low.tune(highest, .6f);
        high.tune(lowest, .7f);
        pass(*side, clip.loop, .1f, [&](float x) { return high.high(low.low(x)); });
    }
    bool rounded = true;
    // Rounding off peaks costs some loudness, which the next round makes up for.
    for (int look = 0; look < 6 && rounded; ++look) {
        const float gain = std::pow(10.f, (target - loudness(clip.left, seconds)) / 20);
        rounded = false;
        for (Samples* side : sides)
            for (float& x : *side) {
                x *= gain;
                const float over = std::abs(x) - .6f;
                if (over <= 0) continue;
                // Bends whatever exceeds .6 towards .88: a peak of 1 becomes about .76.
                x = std::copysign(.6f + .28f * over / (.28f + over), x);
                rounded = true;
            }
    }
    // Fades would be heard as a dip each time the loop comes round.
    if (clip.loop) return;
    for (Samples* side : sides) {
        Samples& s = *side;
        const int in = 24, out = std::min(int(s.size()) / 4, 900);
        for (int i = 0; i < in && out > 0; ++i) s[i] *= float(i) / in;
        for (int i = 0; i < out; ++i) s[s.size() - 1 - i] *= float(i) / float(out);
    }
}

}  // namespace synth
