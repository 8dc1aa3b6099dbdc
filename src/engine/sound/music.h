// Songs: chords, and parts that play notes or patterns over them. An instrument is made of the same layers as a sound.
#pragma once
#include <map>

#include "engine/sound/level.h"

namespace synth {

/// `held` instruments sound as long as the note is written, the others ring as they like.
struct Instrument {
    std::vector<Layer> layers;
    bool held = false;
};

/// One player. `notes` are names ("c5 - e5 .": "-" goes on, "." is silent), a bar at a time between "|".
/// `pattern` follows the chords: 1 3 5 7 8 0 are its tones upwards (0: the third above 8), c the whole chord, x a
/// stroke.
struct Part {
    std::string instrument, notes, pattern;
    std::vector<std::array<int, 2>> bars;  ///< ranges of bars in which it plays; empty: all bars
    int around = 60;                       ///< the key near which chord tones are taken
    float loud = 0;  ///< dB beside a tune in the foreground; measured, so it holds for all instruments
    float pan = 0;   ///< -1 left .. 1 right
};

struct Song {
    float tempo = 90;    ///< beats a minute
    int beats = 4;       ///< beats in a bar
    float swing = 0;     ///< how late every second eighth comes, in eighths
    std::string chords;  ///< one chord for each bar
    std::vector<Part> parts;
    Room room{.25f, 1.6f};
    bool once = false;              ///< a jingle: in mono, rings out, and is no loop
    std::vector<std::string> then;  ///< any of these parts of the piece comes next; without one it starts over
    float rest = 5;                 ///< seconds of silence before that, more or less
    bool calm = false;              ///< calm enough for the evening
    bool ringsOut() const { return once || !then.empty(); }
};

struct Chord {
    int root = 0, bass = 0;
    std::vector<int> tones;  ///< in semitones above the root

    /// Throws for a name that is no chord.
    explicit Chord(const std::string& name);
};

/// A written note. Times are in bars.
struct Note {
    int bar;
    float at, length;
    int key;  ///< 60 is c4
    float force;
    float late;  ///< seconds: a chord is strummed, string by string
};

std::vector<Chord> readChords(const Song& song);
/// Reads a part into notes. Throws for a word that is no note and no step of a pattern.
std::vector<Note> read(const Part& part, const std::vector<Chord>& chords);

float secondsOf(const Song& song);
/// Plays the song once round: a loop in stereo, or a jingle.
Clip render(const Song& song, const std::map<std::string, Instrument>& instruments);

}  // namespace synth
