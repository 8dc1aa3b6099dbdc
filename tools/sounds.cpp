// Creates the clips described in assets/sounds, writes them as WAV files, and prints a table that compares them. Clips
// out of bounds are marked in capitals, and the exit code is then 1. See tools/sounds.

#include <atomic>
#include <chrono>
#include <complex>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/base/log.h"
#include "engine/sound/descriptions.h"
#include "engine/sound/wav.h"

using namespace synth;

/// Power by frequency, averaged over the clip.
static std::vector<double> spectrum(const Samples& clip) {
    // Adds up the FFT powers of stretches of 2,048 samples without dividing by their number, so a
    // bin means something only in relation to the others. main uses it for shares and for the
    // centre.
    constexpr int size = 2048;
    using Complex = std::complex<float>;
    std::vector<double> power(size / 2);
    std::vector<Complex> x(size);
    // Stretches overlap by half up to 204,800 samples. Beyond that the hop grows with the clip,
    // which keeps the work at about 200 stretches, with gaps between them once the hop exceeds
    // 2,048.
    const size_t hop = std::max<size_t>(size / 2, clip.size() / 200);
    for (size_t start = 0; start < clip.size(); start += hop) {
        for (int i = 0, j = 0; i < size; ++i) {
            // Fades both ends of the stretch to nothing, as a hard cut would smear power across
            // the spectrum.
            const float window = .5f - .5f * std::cos(6.2832f * float(i) / size);
            x[j] = start + i < clip.size() ? clip[start + i] * window : 0;
            // Counts j up with its bits reversed, the carry running from the highest bit down:
            // samples 0, 1, 2, 3 go to 0, 1024, 512, 1536. The passes below work in place and need
            // this order.
            for (int bit = size / 2; (j ^= bit) < bit && bit > 1; bit /= 2) {}
        }
        // Each pass joins pairs of transforms of length `half` into one of twice that length,
        // until a single one spans the stretch.
        for (int half = 1; half < size; half *= 2)
            for (int k = 0; k < half; ++k) {
                const Complex turn = std::polar(1.f, -3.14159265f * float(k) / float(half));
                for (int i = k; i < size; i += 2 * half) {
                    const Complex a = x[i], b = x[i + half] * turn;
                    x[i] = a + b, x[i + half] = a - b;
                }
            }
        // The input is real, so the upper half would only mirror the lower.
        for (int i = 0; i < size / 2; ++i) power[i] += std::norm(x[i]);
    }
    return power;
}

/// Sharpness of the bend where a loop's end meets its start, relative to the sharpest bends elsewhere. Below 1 it can't
/// be heard.
static float seam(const Samples& s) {
    const size_t n = s.size();
    // The second difference of three neighbours. Indexes wrap, so bends n - 2 and n - 1 are the
    // ones that reach across the joint.
    const auto bend = [&](size_t i) { return std::abs(s[i % n] - 2 * s[(i + 1) % n] + s[(i + 2) % n]); };
    std::vector<float> all;
    for (size_t i = 0; i + 2 < n; ++i) all.push_back(bend(i));
    // The limit is the edge of the sharpest 0.2%: with 50,000 samples, the 100th sharpest bend. A
    // few clicks inside the clip therefore can't raise it.
    auto sharp = all.end() - std::max<long>(1, long(n / 500));
    std::ranges::nth_element(all, sharp);
    return std::max(bend(n - 2), bend(n - 1)) / (*sharp + 1e-9f);
}

/// Long notes of the melody that are a semitone from a note of their chord.
static std::string clashes(const Song& song) {
    std::string found;
    const auto chords = readChords(song);
    for (const Part& part : song.parts) {
        if (part.notes.empty()) continue;
        for (const Note& note : read(part, chords)) {
            // A length of .25 in a song of 4 beats gives 1 and is kept; .125 gives .5 and is
            // skipped. The limit is just below 1 to allow for rounding.
            if (note.length * float(song.beats) < .99f) continue;
            const Chord& chord = chords[note.bar];
            bool inside = false, beside = false;
            for (int tone : chord.tones) {
                // The second modulo brings negative remainders into 0 to 11. Key 59 over root 60
                // and tone 0 gives -1, thus 11: a semitone below.
                const int apart = ((note.key - chord.root - tone) % 12 + 12) % 12;
                inside |= apart == 0;
                beside |= apart == 1 || apart == 11;
            }
            // A note that belongs to the chord may rub against another of its tones, as a major
            // seventh does against the root.
            if (beside && !inside)
                found += " bar " + std::to_string(note.bar + 1) + " key " + std::to_string(note.key) + ";";
        }
    }
    return found;
}

// The first argument is the folder for the WAV files, and further ones name the clips to keep.
// Without arguments, all clips are made and judged, but none is written.
int main(int count, char** words) {
    using Clock = std::chrono::steady_clock;
    const auto milliseconds = [](auto since) {
        return std::chrono::duration<double, std::milli>(Clock::now() - since).count();
    };

    Book book;
    if (count > 2)
        std::erase_if(book.sounds, [&](const Description& d) {
            return std::find(words + 2, words + count, d.name) == words + count;
        });
    const size_t size = book.sounds.size();
    std::vector<Clip> clips(size);
    std::vector<double> took(size);
    const auto makeAll = [&](bool longOnes, int threads) {
        const auto start = Clock::now();
        std::atomic<size_t> next = 0;
        std::vector<std::jthread> workers;
        for (int t = 0; t < threads; ++t)
            workers.emplace_back([&] {
                // The counter hands each index to one worker, so `clips` and `took` need no lock.
                for (size_t i; (i = next++) < size;) {
                    if (book.sounds[i].isLong() != longOnes) continue;
                    const auto begin = Clock::now();
                    clips[i] = book.make(book.sounds[i]);
                    took[i] = milliseconds(begin);
                }
            });
        // Destroying the threads joins them, so all clips are complete before the time is taken.
        workers.clear();
        return milliseconds(start);
    };
    const int cores = int(std::thread::hardware_concurrency());
    // Short clips are made twice to compare the times. The second run overwrites `took`, so the
    // table shows their time on one thread, but that of long clips while others are being made.
    const double many = makeAll(false, cores), one = makeAll(false, 1), rest = makeAll(true, cores);

    bool good = true;
    std::puts("clip        level seconds  peak  loud  ends  seam centre <300 >5k    ms  for");
    std::puts("                            dB    dB    dB          Hz    %   %");
    for (size_t i = 0; i < size; ++i) {
        const Description& d = book.sounds[i];
        const Clip& clip = clips[i];
        const Samples& s = clip.left;
        float peak = 0;
        for (float x : s) peak = std::max(peak, std::abs(x));
        const auto power = spectrum(s);
        double all = 0, low = 0, high = 0, centre = 0;
        // Starts at 1 to leave out the constant offset, which has no pitch.
        for (size_t k = 1; k < power.size(); ++k) {
            const double hz = double(k) * sampleRate / 2 / double(power.size());
            all += power[k], centre += power[k] * hz;
            if (hz < 300) low += power[k];
            if (hz > 5000) high += power[k];
        }
        // The addend puts silence at -100 dB instead of minus infinity.
        const auto decibel = [](float x) { return 20 * std::log10(x + 1e-5f); };
        char ends[8] = "", joint[8] = "";
        if (clip.loop)
            std::snprintf(joint, 8, "%.2f", seam(s));
        else
            std::snprintf(ends, 8, "%.0f", decibel(std::max(std::abs(s.front()), std::abs(s.back()))));
        const float loud = loudness(s, d.listen());
        // A peak of .9 is about -0.9 dB and is marked; loudness may miss its level by half a
        // decibel either way.
        const std::string faults = std::string(decibel(peak) > -1 ? " PEAK" : "") +
                                   (std::abs(loud - book.levels.at(d.level)) > .5f ? " LOUDNESS" : "") +
                                   (clip.loop && seam(s) > 1 ? " SEAM" : "") + (high > .12 * all ? " HARSH" : "") +
                                   (low > .5 * all ? " DULL" : "");
        good &= faults.empty();
        std::printf("%-11s %-6s %6.2f %5.1f %5.1f %5s %5s %6.0f %4.0f %3.0f %5.0f  %s%s\n", d.name.c_str(),
                    d.level.c_str(), double(s.size()) / sampleRate, decibel(peak), loud, ends, joint, centre / all,
                    100 * low / all, 100 * high / all, took[i], d.purpose.c_str(), faults.c_str());
        // Clashes are only printed: they don't count as faults and leave the exit code alone.
        if (d.isSong())
            if (const std::string rub = clashes(d.song); !rub.empty())
                std::printf("            rubs against its chord:%s\n", rub.c_str());
        if (count > 1) {
            std::filesystem::create_directories(words[1]);
            const std::string take = d.take ? ", take " + std::to_string(d.take + 1) : "";
            writeWav(std::string(words[1]) + "/" + d.name + take + ".wav", clip);
        }
    }
    std::printf("made at start: %.0f ms on one core, %.0f ms on %d; in the background (music, long loops): %.0f ms\n",
                one, many, cores, rest);
    return good && faultCount() == 0 ? 0 : 1;
}
