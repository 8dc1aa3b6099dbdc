#include "engine/sound/synth.h"

namespace synth {
namespace {
/// A sine by two parabolas; a whole turn is 2^32, so phases wrap by themselves.
float sine(uint32_t phase) {
    const float x = float(int32_t(phase)) * 0x1p-31f;
    const float y = 4 * x * (1 - std::abs(x));
    return y * (.775f + .225f * std::abs(y));
}

/// A falling saw tooth whose edge is rounded over two samples, which keeps it free of false tones.
float saw(uint32_t phase, uint32_t step) {
    const float p = float(phase) * 0x1p-32f, d = float(step) * 0x1p-32f;
    float edge = 0;
    if (p < d)
        edge = -(1 - p / d) * (1 - p / d);
    else if (p > 1 - d)
        edge = (1 - (1 - p) / d) * (1 - (1 - p) / d);
    return 1 - 2 * p + edge;
}

}  // namespace

void play(const Layer& l, Samples& out, int start, const Strike& strike, bool loop) {
    const int size = int(out.size()), blocks = size / block;
    const bool steady = loop && l.steady;
    const float hold = l.hold + strike.hold, fadeStart = l.attack + hold;
    const int from = steady ? -std::min(sampleRate / 4 / block, blocks) * block : 0;  // lets the filters settle
    const int to = steady ? size : toSamples(fadeStart + l.fade);

    const auto closed = [&](float perSecond) {  // the nearest number that fits a whole number of times into the loop
        return steady ? std::max(1.f, std::round(perSecond * size / sampleRate)) * sampleRate / size : perSecond;
    };
    const auto envelope = [&](float t) {
        if (steady) return 1.f;
        if (t < l.attack) return .5f - .5f * std::cos(std::numbers::pi_v<float> * t / l.attack);
        if (t < fadeStart) return 1.f;
        return std::max(0.f, (std::exp(-5.5f * (t - fadeStart) / l.fade) - .0041f) / .9959f);
    };

    constexpr int most = 8;
    const int voices = std::clamp(l.voices, 1, most);
    std::array<uint32_t, most> phase{}, bend{};
    std::array<float, most> ratio{};
    for (int v = 0; v < voices; ++v) {
        const float spread = voices > 1 ? l.detune * (float(v) / float(voices - 1) - .5f) : 0;
        ratio[v] = std::exp2(spread / 12);
        if (v) phase[v] = uint32_t(v) * 0x9E3779B9u;
    }
    Filter low, high, band;
    std::array<Filter, 3> mouth;
    const float vibratoRate = closed(l.vibratoRate), tremoloRate = closed(l.tremoloRate);
    const float loudness = l.gain * strike.gain / std::sqrt(float(voices));
    const auto turn = [](float t, float perSecond) { return sine(uint32_t(int64_t(double(t) * perSecond * 0x1p32))); };

    std::array<float, block> wave;
    int where = loop ? start % size : start;
    if (where >= size) return;
    float levelBefore = envelope(0);
    for (int i = from; i < to; i += block) {
        const float t = float(i) / sampleRate;
        float hz = l.pitch.at(steady ? 0 : t) * strike.pitch;
        const float grown = steady ? 1 : std::min(1.f, t * 4);  // singers and players begin straight
        const float swing = l.vibrato != 0 ? 1 + grown * l.vibrato * .0595f * turn(t, vibratoRate) : 1;

        if (l.wave == Wave::noise) {
            const int first = i < 0 ? i + size : i;  // before the start a loop hears its own end
            for (int n = 0; n < block; ++n) wave[n] = chance(uint32_t(first + n), strike.seed);
        } else {
            wave.fill(0);
            // A turn is 2^32; an eighth of the bend fits into a number however deep it is.
            const float depth = l.fmDepth * (l.fmFade > 0 ? std::exp(-5.5f * t / l.fmFade) : 1) * 0x1p29f / 6.2832f;
            for (int v = 0; v < voices; ++v) {
                const float exact = closed(hz * ratio[v]) * swing;
                const auto step = uint32_t(double(exact) / sampleRate * 0x1p32);
                const uint32_t begin = phase[v];
                const auto add = [&](auto shape) {
                    for (uint32_t n = 0; n < block; ++n) wave[n] += shape(begin + n * step, n);
                };
                if (l.wave == Wave::sine && l.fmDepth != 0) {
                    const auto bendStep =
                        uint32_t(double(closed(hz * ratio[v] * l.fmRatio) * swing) / sampleRate * 0x1p32);
                    const uint32_t bent = bend[v];
                    add([=](uint32_t p, uint32_t n) {
                        return sine(p + 8u * uint32_t(int32_t(depth * sine(bent + n * bendStep))));
                    });
                    bend[v] += block * bendStep;
                } else if (l.wave == Wave::sine) {
                    add([](uint32_t p, uint32_t) { return sine(p); });
                } else if (l.wave == Wave::triangle) {
                    add([](uint32_t p, uint32_t) { return 1 - std::abs(float(int32_t(p + 0x40000000u)) * 0x1p-30f); });
                } else if (l.wave == Wave::saw) {
                    add([=](uint32_t p, uint32_t) { return saw(p, step); });
                } else {
                    add([=](uint32_t p, uint32_t) { return .7f * (saw(p, step) - saw(p + 0x80000000u, step)); });
                }
                phase[v] += block * step;
            }
        }

        const float ft = steady ? 0 : t;
        if (l.vowel[0]) {
            for (int f = 0; f < 3; ++f) mouth[f].tune(l.vowel[f].at(ft), 5.f + 2.f * float(f));
            for (float& x : wave) x = 1.6f * mouth[0].band(x) + 1.1f * mouth[1].band(x) + .5f * mouth[2].band(x);
        }
        if (l.bandpass) {
            band.tune(l.bandpass.at(ft), l.q);
            for (float& x : wave) x = band.band(x);
        }
        if (l.lowpass) {
            low.tune(l.lowpass.at(ft), l.q);
            for (float& x : wave) x = low.low(x);
        }
        if (l.highpass) {
            high.tune(l.highpass.at(ft), .7f);
            for (float& x : wave) x = high.high(x);
        }
        if (l.drive > 0)
            for (float& x : wave) x = (1 + l.drive) * x / (1 + l.drive * std::abs(x));

        const float pulse = l.tremolo != 0 ? 1 - l.tremolo * (.5f + .5f * turn(t, tremoloRate)) : 1;
        const float level = envelope(float(i + block) / sampleRate) * pulse;
        if (i == from) levelBefore = envelope(t) * pulse;
        if (i >= 0) {
            const float slope = (level - levelBefore) / block;
            const int count = std::min(block, size - where);
            for (int n = 0; n < count; ++n) out[where + n] += wave[n] * loudness * (levelBefore + slope * float(n));
            where += count;
            if (where == size) {
                if (!loop) return;
                where = block - count;
                for (int n = count; n < block; ++n)
                    out[n - count] += wave[n] * loudness * (levelBefore + slope * float(n));
            }
        }
        levelBefore = level;
    }
}

/// Plays a layer as often as it says.
static void play(const Layer& l, Samples& out, uint32_t seed, bool loop) {
    std::vector<float> times = l.at;
    if (l.perSecond > 0) {
        const float from = l.at.front(), until = l.until > 0 ? l.until : float(out.size()) / sampleRate;
        times.clear();
        for (int i = 0; i < int((until - from) * l.perSecond); ++i)  // one in each slot, anywhere in it
            times.push_back(from + (float(i) + .5f + .5f * chance(i, seed + 77)) / l.perSecond);
    }
    for (uint32_t i = 0; i < times.size(); ++i)
        play(l, out, toSamples(times[i]),
             {.pitch = std::exp2(l.vary * chance(i, seed + 11) / 12),
              .gain = 1 - l.varyGain * (.5f + .5f * chance(i, seed + 23)),
              .seed = seed + i * 101},
             loop);
}

void cutTail(Samples& clip) {
    float peak = 0;
    for (float x : clip) peak = std::max(peak, std::abs(x));
    while (clip.size() > 1000 && std::abs(clip.back()) < .002f * peak) clip.pop_back();
}

Samples render(const Sound& s, uint32_t seed) {
    const bool loop = s.length > 0;
    float length = s.length;
    if (!loop) {
        for (const Layer& l : s.layers)
            length = std::max({length, l.until + l.attack + l.hold + l.fade,
                               *std::ranges::max_element(l.at) + l.attack + l.hold + l.fade});
        if (s.room.amount > 0) length += s.room.seconds * .8f;
        if (s.echo.amount > 0) length += s.echo.seconds * 4;
    }
    Samples clip(size_t(toSamples(length) / block) * block);
    for (const Layer& l : s.layers) play(l, clip, ++seed * 7919, loop);

    if (s.echo.amount > 0) {
        Delay delay(toSamples(s.echo.seconds));
        pass(clip, loop, 4 * s.echo.seconds, [&](float x) {
            const float y = delay.oldest() = x + s.echo.amount * delay.oldest();
            delay.next();
            return y;
        });
    }
    if (s.room.amount > 0) {
        Reverb reverb(s.room.seconds);
        pass(clip, loop, s.room.seconds, [&](float x) {
            const auto [left, right] = reverb.step(x);
            return x + s.room.amount * .5f * (left + right);
        });
    }
    if (!loop) cutTail(clip);
    return clip;
}

}  // namespace synth
