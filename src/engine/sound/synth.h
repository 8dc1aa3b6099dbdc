// A small synthesiser. A sound is a few layers; a layer is a wave or noise with a pitch, an envelope and filters.
// The same description always gives the same samples.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <string>
#include <vector>

namespace synth {

constexpr int sampleRate = 44100;
constexpr int block = 32;  ///< pitch, envelope and filters change only once in so many samples
using Samples = std::vector<float>;

inline int toSamples(float seconds) { return int(std::lround(seconds * sampleRate)); }

/// A value that moves through points of (seconds, value) in equal ratios, as pitches do. One point stands still,
/// two are a straight slide, more are rounded like the melody of a voice.
struct Curve {
    std::vector<std::array<float, 2>> points;

    explicit operator bool() const { return !points.empty(); }
    float at(float t) const {
        if (t <= points.front()[0] || points.size() == 1) return points.front()[1];
        for (size_t i = 1; i < points.size(); ++i) {
            const auto [t0, a] = points[i - 1];
            const auto [t1, b] = points[i];
            if (t >= t1) continue;
            const float way = (t - t0) / (t1 - t0);
            return a * std::exp2(std::log2(b / a) * (points.size() > 2 ? way * way * (3 - 2 * way) : way));
        }
        return points.back()[1];
    }
};

enum class Wave { sine, triangle, saw, square, noise };

/// One source of sound. Every field can be set in assets/sounds under the same name.
struct Layer {
    Wave wave = Wave::sine;
    Curve pitch{{{0, 440}}};  ///< Hz; in an instrument: times the pitch of the note
    float gain = 1;
    float attack = .002f, hold = 0, fade = .2f;  ///< seconds to full level, at full level, down to silence
    bool steady = false;                         ///< in a loop: sounds all the time, without envelope

    float fmRatio = 1, fmDepth = 0, fmFade = 0;  ///< a second sine bends the first: metal, bells, electric piano
    float vibrato = 0, vibratoRate = 5;          ///< semitones, per second
    float tremolo = 0, tremoloRate = 5;          ///< 0..1, per second
    int voices = 1;                              ///< copies, spread over ...
    float detune = .15f;                         ///< ... so many semitones
    float drive = 0;                             ///< distortion: rounds off the wave and thickens the sound

    Curve lowpass, highpass, bandpass;  ///< Hz
    float q = .7f;                      ///< how narrow lowpass and bandpass ring
    std::array<Curve, 3> vowel;         ///< resonances of a mouth, Hz

    std::vector<float> at{0};        ///< seconds at which it sounds
    float perSecond = 0, until = 0;  ///< or at random, so many times a second, from at[0] to `until`
    float vary = 0, varyGain = 0;    ///< each time another pitch (semitones) and level (0..1)
};

struct Room {
    float amount = 0, seconds = 1;
};
struct Echo {
    float amount = 0, seconds = .25f;
};

/// A clip as described. Only a loop has a given length; others end when they have faded.
struct Sound {
    std::vector<Layer> layers;
    float length = 0;
    Room room;
    Echo echo;
};

/// Noise and chance come from a number, not from a hidden state: so loops can repeat them exactly.
inline float chance(uint32_t index, uint32_t seed) {  // -1..1
    uint32_t x = index * 0x9E3779B1u + seed * 0x85EBCA77u;
    x = (x ^ (x >> 15)) * 0x2C1B3C6Du;
    x = (x ^ (x >> 12)) * 0x297A2D39u;
    return float(int32_t(x ^ (x >> 15))) * 0x1p-31f;
}

/// A filter that stays calm while its frequency moves; gives low, band and high at once.
class Filter {
public:
    void tune(float hz, float q) {
        const float g = std::tan(std::numbers::pi_v<float> * std::min(hz, .45f * sampleRate) / sampleRate);
        k_ = 1 / q;
        a1_ = 1 / (1 + g * (g + k_));
        a2_ = g * a1_;
        a3_ = g * a2_;
    }
    float low(float x) { return step(x), low_; }
    float band(float x) { return step(x), k_ * band_; }
    float high(float x) { return step(x), x - k_ * band_ - low_; }

private:
    void step(float x) {
        band_ = a1_ * s1_ + a2_ * (x - s2_);
        low_ = s2_ + a2_ * s1_ + a3_ * (x - s2_);
        // The same as 2 * band - s1 and 2 * low - s2, in an order that lets the processor begin the next sample
        // earlier.
        const float s1 = 2 * a2_ * (x - s2_) + (2 * a1_ - 1) * s1_;
        s2_ = (2 * a3_ * x + (1 - 2 * a3_) * s2_) + 2 * a2_ * s1_;
        s1_ = s1;
    }
    float k_ = 1, a1_ = 0, a2_ = 0, a3_ = 0, s1_ = 0, s2_ = 0, band_ = 0, low_ = 0;
};

/// How one sounding of a layer differs from the next.
struct Strike {
    float pitch = 1, gain = 1, hold = 0;
    uint32_t seed = 1;
};

/// Holds old samples for a while.
class Delay {
public:
    explicit Delay(int length) : samples_(length) {}
    float& oldest() { return samples_[at_]; }
    void next() { at_ = at_ + 1 == samples_.size() ? 0 : at_ + 1; }

private:
    Samples samples_;
    size_t at_ = 0;
};

/// Eight delays that feed each other and lose their highs: a soft room. Gives a left and a right side.
class Reverb {
public:
    explicit Reverb(float seconds) {
        deep_.tune(250, .7f);
        for (int i = 0; i < 8; ++i) keep_[i] = .3536f * std::pow(10.f, -3.f * float(lengths[i]) / sampleRate / seconds);
    }
    std::array<float, 2> step(float x) {
        x = deep_.high(x);             // low tones would only boom
        for (Delay& delay : smear_) {  // spreads each stroke before it enters
            const float old = delay.oldest(), y = old - .6f * x;
            delay.oldest() = x + .6f * y;
            delay.next();
            x = y;
        }
        std::array<float, 8> y;
        for (int i = 0; i < 8; ++i) y[i] = soft_[i] += .45f * (lines_[i].oldest() - soft_[i]);
        const std::array sides{.7f * (y[0] - y[2] + y[4] - y[6]), .7f * (y[1] - y[3] + y[5] - y[7])};
        for (int half = 1; half < 8; half *= 2)  // each line gets a share of every other
            for (int i = 0; i < 8; ++i)
                if (!(i & half)) {
                    const float a = y[i], b = y[i + half];
                    y[i] = a + b;
                    y[i + half] = a - b;
                }
        for (int i = 0; i < 8; ++i) {
            lines_[i].oldest() = x + keep_[i] * y[i];
            lines_[i].next();
        }
        return sides;
    }

private:
    static constexpr std::array lengths{1174, 1606, 1981, 2087,
                                        2325, 2525, 2757, 3110};  // found by a search, so that no tone stands out
    std::array<Delay, 8> lines_{Delay(lengths[0]), Delay(lengths[1]), Delay(lengths[2]), Delay(lengths[3]),
                                Delay(lengths[4]), Delay(lengths[5]), Delay(lengths[6]), Delay(lengths[7])};
    std::array<Delay, 3> smear_{Delay(149), Delay(337), Delay(571)};
    std::array<float, 8> keep_{}, soft_{};
    Filter deep_;
};

/// Runs `change(sample)` over a clip. In a loop it first runs over the end, so that the end's echoes lie under the
/// start.
template <class Change>
void pass(Samples& clip, bool loop, float memory, Change change) {
    const size_t size = clip.size();
    if (loop)
        for (size_t i = size - std::min(size, size_t(toSamples(memory))); i < size; ++i) change(clip[i]);
    for (float& x : clip) x = change(x);
}

/// Adds one sounding of a layer to `out` from sample `start` on. In a loop, what passes the end goes on at its start,
/// and a steady layer is tuned so that it closes in itself: that is why loops have no seam.
void play(const Layer& layer, Samples& out, int start, const Strike& strike, bool loop);

/// Cuts off what can't be heard any more.
void cutTail(Samples& clip);

/// Makes a sound, whose loudness isn't set yet.
Samples render(const Sound& sound, uint32_t seed);

}  // namespace synth
