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

using Block = std::array<float, block>;

/// How loud a layer is in the course of one sounding: it swells, lasts and fades. A steady layer of a loop only lasts.
struct Course {
    const Layer& l;
    bool steady;
    float fadeStart;
    float level(float t) const {
        if (steady) return 1.f;
        if (t < l.attack) return .5f - .5f * std::cos(std::numbers::pi_v<float> * t / l.attack);
        if (t < fadeStart) return 1.f;
        return std::max(0.f, (std::exp(-5.5f * (t - fadeStart) / l.fade) - .0041f) / .9959f);
    }
};

/// How many times a second something swings. In a steady layer this is adjusted, so that it fits a whole number of
/// times into the loop.
struct Pace {
    bool steady;
    int size;
    float operator()(float perSecond) const {
        return steady ? std::max(1.f, std::round(perSecond * size / sampleRate)) * sampleRate / size : perSecond;
    }
};

float turn(float t, float perSecond) { return sine(uint32_t(int64_t(double(t) * perSecond * 0x1p32))); }

/// The copies of a layer that sound together, each a little out of tune.
struct Voices {
    static constexpr int most = 8;
    int count;
    std::array<uint32_t, most> phase{}, bend{};
    std::array<float, most> ratio{};

    explicit Voices(const Layer& l) : count(std::clamp(l.voices, 1, most)) {
        for (int v = 0; v < count; ++v) {
            const float spread = count > 1 ? l.detune * (float(v) / float(count - 1) - .5f) : 0;
            ratio[v] = std::exp2(spread / 12);
            if (v) phase[v] = uint32_t(v) * 0x9E3779B9u;
        }
    }
};

/// Adds the next piece of every voice's wave.
void sing(Block& wave, Voices& voices, const Layer& l, float hz, float swing, float t, const Pace& pace) {
    // A turn is 2^32; an eighth of the bend fits into a number however deep it is.
    const float depth = l.fmDepth * (l.fmFade > 0 ? std::exp(-5.5f * t / l.fmFade) : 1) * 0x1p29f / 6.2832f;
    for (int v = 0; v < voices.count; ++v) {
        const float exact = pace(hz * voices.ratio[v]) * swing;
        const auto step = uint32_t(double(exact) / sampleRate * 0x1p32);
        const uint32_t begin = voices.phase[v];
        const auto add = [&](auto shape) {
            for (uint32_t n = 0; n < block; ++n) wave[n] += shape(begin + n * step, n);
        };
        if (l.wave == Wave::sine && l.fmDepth != 0) {
            const auto bendStep =
                uint32_t(double(pace(hz * voices.ratio[v] * l.fmRatio) * swing) / sampleRate * 0x1p32);
            const uint32_t bent = voices.bend[v];
            add([=](uint32_t p, uint32_t n) {
                return sine(p + 8u * uint32_t(int32_t(depth * sine(bent + n * bendStep))));
            });
            voices.bend[v] += block * bendStep;
        } else if (l.wave == Wave::sine) {
            add([](uint32_t p, uint32_t) { return sine(p); });
        } else if (l.wave == Wave::triangle) {
            add([](uint32_t p, uint32_t) { return 1 - std::abs(float(int32_t(p + 0x40000000u)) * 0x1p-30f); });
        } else if (l.wave == Wave::saw) {
            add([=](uint32_t p, uint32_t) { return saw(p, step); });
        } else {
            add([=](uint32_t p, uint32_t) { return .7f * (saw(p, step) - saw(p + 0x80000000u, step)); });
        }
        voices.phase[v] += block * step;
    }
}

struct Filters {
    Filter low, high, band;
    std::array<Filter, 3> mouth;
};

/// Sends a wave through the mouth and the filters that a layer names, in this order.
void colour(Block& wave, Filters& filters, const Layer& l, float t) {
    if (l.vowel[0]) {
        auto& mouth = filters.mouth;
        for (int f = 0; f < 3; ++f) mouth[f].tune(l.vowel[f].at(t), 5.f + 2.f * float(f));
        for (float& x : wave) x = 1.6f * mouth[0].band(x) + 1.1f * mouth[1].band(x) + .5f * mouth[2].band(x);
    }
    if (l.bandpass) {
        filters.band.tune(l.bandpass.at(t), l.q);
        for (float& x : wave) x = filters.band.band(x);
    }
    if (l.lowpass) {
        filters.low.tune(l.lowpass.at(t), l.q);
        for (float& x : wave) x = filters.low.low(x);
    }
    if (l.highpass) {
        filters.high.tune(l.highpass.at(t), .7f);
        for (float& x : wave) x = filters.high.high(x);
    }
    if (l.drive > 0)
        for (float& x : wave) x = (1 + l.drive) * x / (1 + l.drive * std::abs(x));
}

/// Adds a piece to a clip at `where`, from one loudness to another; in a loop the rest goes to its start. False when
/// the clip is full.
bool mix(const Block& wave, Samples& out, int& where, float loudness, float from, float to, bool loop) {
    const int size = int(out.size()), count = std::min(block, size - where);
    const float slope = (to - from) / block;
    for (int n = 0; n < count; ++n) out[where + n] += wave[n] * loudness * (from + slope * float(n));
    where += count;
    if (where < size) return true;
    if (!loop) return false;
    where = block - count;
    for (int n = count; n < block; ++n) out[n - count] += wave[n] * loudness * (from + slope * float(n));
    return true;
}
}  // namespace

void play(const Layer& l, Samples& out, int start, const Strike& strike, bool loop) {
    const int size = int(out.size()), blocks = size / block;
    const bool steady = loop && l.steady;
    const float hold = l.hold + strike.hold;
    const Course course{l, steady, l.attack + hold};
    const Pace pace{steady, size};
    const int from = steady ? -std::min(sampleRate / 4 / block, blocks) * block : 0;  // lets the filters settle
    const int to = steady ? size : toSamples(course.fadeStart + l.fade);
    const float vibratoRate = pace(l.vibratoRate), tremoloRate = pace(l.tremoloRate);

    Voices voices(l);
    Filters filters;
    Block wave;
    const float loudness = l.gain * strike.gain / std::sqrt(float(voices.count));
    int where = loop ? start % size : start;
    if (where >= size) return;
    float levelBefore = course.level(0);
    for (int i = from; i < to; i += block) {
        const float t = float(i) / sampleRate, changing = steady ? 0 : t;
        if (l.wave == Wave::noise) {
            const int first = i < 0 ? i + size : i;  // before the start a loop hears its own end
            for (int n = 0; n < block; ++n) wave[n] = chance(uint32_t(first + n), strike.seed);
        } else {
            const float grown = steady ? 1 : std::min(1.f, t * 4);  // singers and players begin straight
            const float swing = l.vibrato != 0 ? 1 + grown * l.vibrato * .0595f * turn(t, vibratoRate) : 1;
            wave.fill(0);
            sing(wave, voices, l, l.pitch.at(changing) * strike.pitch, swing, t, pace);
        }
        colour(wave, filters, l, changing);

        const float pulse = l.tremolo != 0 ? 1 - l.tremolo * (.5f + .5f * turn(t, tremoloRate)) : 1;
        const float level = course.level(float(i + block) / sampleRate) * pulse;
        if (i == from) levelBefore = course.level(t) * pulse;
        if (i >= 0 && !mix(wave, out, where, loudness, levelBefore, level, loop)) return;
        levelBefore = level;
    }
}

/// Plays a layer as often as it says.
static void play(const Layer& l, Samples& out, uint32_t seed, bool loop) {
    std::vector<float> times = l.at;
    if (l.perSecond > 0) {
        const float from = l.at.front(), until = l.until > 0 ? l.until : float(out.size()) / sampleRate;
        times.clear();
        for (int i = 0; i < int((until - from) * l.perSecond); ++i)  // one in each part of the time, at a random moment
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
