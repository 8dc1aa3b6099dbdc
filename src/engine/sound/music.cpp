/*
 * Turns a song written as text into samples. Chord names set the length, one bar each, and the
 * words of a part are read against those chords into notes. Each part is then played alone into a
 * buffer as long as the song, because its loudness has to be measured before it can be weighted in
 * the mix. The weighted sum also feeds one reverb that all parts share. Words that can't be read
 * throw, and nothing here catches that.
 */
#include "engine/sound/music.h"

#include <sstream>
#include <stdexcept>

namespace synth {

// Gives semitones above c and leaves `at` behind the last sign, where the caller reads on. Only
// the first letter is a note, so "bb" is b lowered once: 11 - 1 = 10. The result isn't wrapped:
// "cb" gives -1.
static int keyOf(const std::string& name, size_t& at) {  // c d e f g a b, then # or b
    constexpr std::array steps{9, 11, 0, 2, 4, 5, 7};
    const int letter = std::tolower(name.at(at++)) - 'a';
    if (letter < 0 || letter > 6) throw std::runtime_error("no note: " + name);
    int key = steps[letter];
    for (; at < name.size() && (name[at] == '#' || name[at] == 'b'); ++at) key += name[at] == '#' ? 1 : -1;
    return key;
}

// Splits a name into root, kind and an optional bass after the slash: "Am7/g" has root 9, the
// tones of "m7" and bass 7. Without a slash the bass is the root.
Chord::Chord(const std::string& name) {
    static const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7}},         {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}},    {"M7", {0, 4, 7, 11}},
        {"m7", {0, 3, 7, 10}},   {"sus4", {0, 5, 7}}, {"sus2", {0, 2, 7}},     {"6", {0, 4, 7, 9}},
        {"m6", {0, 3, 7, 9}},    {"dim", {0, 3, 6}},  {"add9", {0, 4, 7, 14}}, {"m7b5", {0, 3, 6, 10}},
        {"7sus4", {0, 5, 7, 10}}};
    size_t at = 0;
    root = bass = keyOf(name, at);
    const size_t slash = name.find('/');
    const auto kind = kinds.find(name.substr(at, slash == std::string::npos ? slash : slash - at));
    if (kind == kinds.end()) throw std::runtime_error("no chord: " + name);
    tones = kind->second;
    if (slash != std::string::npos) bass = keyOf(name, at = slash + 1);
}

// The octave of `key` that lies in `around` - 6 .. `around` + 5: g (7) near 60 is 55. The second
// modulo is needed because % keeps the sign of a negative difference.
static int nearest(int key, int around) { return around - 6 + ((key - around + 6) % 12 + 12) % 12; }

static std::vector<std::string> split(const std::string& text, char by) {
    std::vector<std::string> words;
    std::istringstream in(text);
    // Between words any run of white space counts as one gap, while an empty bar between two "|"
    // is kept as an empty text.
    for (std::string word; by == ' ' ? bool(in >> word) : bool(std::getline(in, word, by));) words.push_back(word);
    return words;
}

std::vector<Chord> readChords(const Song& song) {
    std::vector<Chord> chords;
    for (const std::string& name : split(song.chords, ' ')) chords.emplace_back(name);
    return chords;
}

/// The keys that one word of a part stands for.
static std::vector<int> keysOf(const std::string& word, const Part& part, const Chord& chord) {
    if (!part.notes.empty()) {
        size_t at = 0;
        const int key = keyOf(word, at);
        // "c4" gives 0 + 12 * (4 + 1) = 60. A name without a number makes `stoi` throw.
        return {key + 12 * (std::stoi(word.substr(at)) + 1)};
    }
    // Only the root is moved near `around`; steps 3, 5, 7, 8 and 0 are stacked on it, so they keep
    // their order upwards.
    const int root = nearest(chord.root, part.around);
    const auto& tones = chord.tones;
    switch (word[0]) {
        case 'x':
        case 'o':
            return {60};
        case '1':
            return {nearest(chord.bass, part.around)};
        case '3':
            return {root + tones[1]};
        case '5':
            return {root + tones[2]};
        case '7':
            // A chord of three tones has no seventh, so the octave stands in.
            return {root + (tones.size() > 3 ? tones[3] : 12)};
        case '8':
            return {root + 12};
        case '0':
            return {root + 12 + tones[1]};
        case 'c': {
            // Chords of four tones leave the root to the bass: that sounds open and keeps half tones apart.
            std::vector<int> keys;
            // Each tone is moved near `around` by itself, which may turn the chord over: Am7 near
            // 60 becomes 55, 60, 64. Sorting matters because the strumming follows this order.
            for (size_t n = tones.size() > 3; n < tones.size(); ++n)
                keys.push_back(nearest(chord.root + tones[n], part.around));
            std::ranges::sort(keys);
            return keys;
        }
        default:
            throw std::runtime_error("no step of a pattern: " + word);
    }
}

/// Reads a part into notes.
std::vector<Note> read(const Part& part, const std::vector<Chord>& chords) {
    std::vector<Note> notes;
    const auto bars = split(part.notes.empty() ? part.pattern : part.notes, '|');
    const auto plays = [&](int bar) {
        return part.bars.empty() || std::ranges::any_of(part.bars, [&](auto b) { return bar >= b[0] && bar <= b[1]; });
    };
    size_t struck = 0;  // the first of the notes that began last
    for (int bar = 0, played = 0; bar < int(chords.size()); ++bar) {
        if (!plays(bar + 1)) continue;
        // `played` counts only the bars in which the part plays, so a pattern waits during its
        // pauses and starts with its first bar whenever the part first enters.
        const auto steps = split(bars[played++ % bars.size()], ' ');
        const float step = 1.f / float(steps.size());
        for (size_t i = 0; i < steps.size(); ++i) {
            const std::string& word = steps[i];
            if (word == ".") continue;
            if (word == "-") {
                // Lengthens all keys of the last chord together. `struck` outlives the bar, so a
                // "-" at the start of a bar ties over from the one before.
                for (size_t n = struck; n < notes.size(); ++n) notes[n].length += step;
                continue;
            }
            struck = notes.size();
            // Eight steps get 1, .8, .88, .8, .94, .8, .88, .8: strongest on the first, next in
            // the middle, weakest between.
            const float accent = i == 0 ? 1.f : i * 2 == steps.size() ? .94f : i % 2 ? .8f : .88f;
            float late = 0;
            for (int key : keysOf(word, part, chords[bar])) {
                notes.push_back({bar, float(i) * step, step, key, word == "o" ? accent / 2 : accent, late});
                late += .011f;
            }
        }
    }
    return notes;
}

/// One tone of an instrument; `held` is how long it is held down, in seconds.
static Samples tone(const Instrument& instrument, int key, float held) {
    // Key 60 gives about 261.6 Hz. Holding only .9 of the written length leaves a small gap before
    // the next note.
    const Strike strike{.pitch = 440 * std::exp2(float(key - 69) / 12), .hold = instrument.held ? .9f * held : 0};
    float longest = 0;
    for (const Layer& l : instrument.layers)
        longest = std::max(longest, l.at[0] + l.attack + l.hold + strike.hold + l.fade);
    Samples samples(toSamples(longest) + block);
    for (const Layer& l : instrument.layers) play(l, samples, toSamples(l.at[0]), strike, false);
    return samples;
}

/// One part alone, `size` samples long. What rings on past the end continues at the start.
static Samples play(const Part& part, const Instrument& instrument, const std::vector<Note>& notes, const Song& song,
                    size_t size) {
    const float barSeconds = 60 / song.tempo * float(song.beats);
    std::map<std::array<int, 2>, Samples> made;  // each tone of each length is made once
    Samples out(size);
    for (size_t i = 0; i < notes.size(); ++i) {
        const Note& note = notes[i];
        // Lengths are sums of float steps, so they are rounded to 1/960 of a bar to let equal
        // notes share a tone.
        Samples& sample = made[{note.key, int(std::lround(note.length * 960))}];
        if (sample.empty()) sample = tone(instrument, note.key, note.length * barSeconds);

        // Nobody plays like a clock: each note is a little off in time and force.
        const uint32_t seed = uint32_t(i) * 31 + uint32_t(part.around);
        // Counts in eighths from the start of the bar: with 4 beats, .125 is eighth 1 and swings,
        // .25 is eighth 2 and doesn't.
        const bool offBeat = std::abs(std::fmod(note.at * float(song.beats) * 2, 2.f) - 1) < .1f;
        const float swing = offBeat ? song.swing * 30 / song.tempo : 0;
        const float start = (float(note.bar) + note.at) * barSeconds + swing + note.late + .004f * chance(seed, 5);
        float gain = note.force * (1 + .08f * chance(seed, 9));

        // The same string struck again ends its old tone.
        const auto again =
            std::find_if(notes.begin() + i + 1, notes.end(), [&](const Note& n) { return n.key == note.key; });
        // In bars; 99 stands for a key that isn't struck again.
        const float free = again == notes.end() ? 99 : float(again->bar - note.bar) + again->at - note.at;
        const size_t ends = toSamples(free * barSeconds);

        // Adding `size` first keeps the index valid if a note at the very start begins slightly
        // before 0.
        size_t at = (size + toSamples(start)) % size;
        for (size_t n = 0; n < sample.size() && gain > .001f; ++n) {
            // Fades instead of cutting, which would click. From a gain of 1 it takes about 2300
            // samples to reach .001, where the loop ends.
            if (n > ends) gain *= .997f;
            out[at] += sample[n] * gain;
            if (++at == size) at = 0;
        }
    }
    return out;
}

float secondsOf(const Song& song) {
    // Eight chords of 4 beats at tempo 90 last 21.3 s, or 24.3 s if the song rings out, with room
    // for the last tones.
    return 60 / song.tempo * float(song.beats) * float(readChords(song).size()) + (song.ringsOut() ? 3 : 0);
}

Clip render(const Song& song, const std::map<std::string, Instrument>& instruments) {
    const auto chords = readChords(song);
    const size_t size = size_t(toSamples(secondsOf(song)) / block) * block;
    Clip clip{Samples(size), Samples(size), !song.ringsOut()};
    Samples far(size);  // all parts together, for the reverb

    for (const Part& part : song.parts) {
        const Samples alone = play(part, instruments.at(part.instrument), read(part, chords), song, size);
        // Measured, then moved to `loud` - 20 dB: a part with `loud` -6 ends at -26, however loud
        // its instrument is by nature.
        const float gain = std::pow(10.f, (part.loud - 20 - loudness(alone, 1, 120)) / 20);
        // The squares of both sides add up to that of `gain`, so panning keeps the power: the
        // middle gets .71 each. `pan` must stay within -1..1, or one root is of a negative number.
        const float left = gain * std::sqrt(.5f - .5f * part.pan), right = gain * std::sqrt(.5f + .5f * part.pan);
        for (size_t i = 0; i < size; ++i) {
            clip.left[i] += left * alone[i];
            clip.right[i] += right * alone[i];
            far[i] += gain * alone[i];
        }
    }

    Reverb reverb(song.room.seconds);
    const size_t before = song.ringsOut() ? 0 : std::min(size, size_t(toSamples(song.room.seconds)));
    // Runs the end of a loop through the reverb and drops the result, so that the first sample
    // already carries the echo of the last bars. This must use the same `reverb` as the mix below.
    // A song that rings out starts dry.
    for (size_t i = size - before; i < size; ++i) reverb.step(far[i]);
    for (size_t i = 0; i < size; ++i) {
        const auto [left, right] = reverb.step(far[i]);
        clip.left[i] += song.room.amount * left;
        clip.right[i] += song.room.amount * right;
    }
    // Only a jingle becomes mono. A piece with `then` rings out as well, but keeps both sides.
    if (song.once) {
        for (size_t i = 0; i < size; ++i) clip.left[i] += clip.right[i];
        clip.right.clear();
        cutTail(clip.left);
    }
    return clip;
}

}  // namespace synth
