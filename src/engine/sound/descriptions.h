// The clips as assets/sounds describes them.
#pragma once
#include "engine/sound/music.h"

class Data;

namespace synth {

/// One clip: a sound of layers or a song.
struct Description {
    std::string name, purpose, level;
    bool varies = false;  ///< played each time at a slightly different pitch
    int takes = 1;  ///< how many similar clips have this name; one of them is played each time, now louder, now softer
    int take = 0;   ///< which of the takes this is
    float carries = 1;   ///< factor by which it is heard farther than others
    std::string kind;    ///< a source plays only one clip of a kind ...
    float apart = .08f;  ///< ... within so many seconds
    Sound sound;
    Song song;
    bool isSong() const { return !song.parts.empty(); }
    bool isMusic() const { return isSong() && !song.once; }
    bool isLoop() const { return isMusic() || sound.length > 0; }
    /// Takes a while to make, so another thread makes it while the game runs.
    bool isLong() const { return isMusic() || sound.length > 5; }
    float listen() const { return isMusic() ? 20 : .2f; }  ///< seconds over which its loudness is measured
};

class Book {
public:
    /// Reads all files of assets/sounds. What is wrong is reported, and the clip is left out.
    Book();
    std::vector<Description> sounds;
    std::map<std::string, float> levels;  ///< loudness in dB for each `level` of a description

    /// Makes one clip, ready to play. May run on several threads at once.
    Clip make(const Description& description) const;

private:
    bool good(const Description& description, const Data& data) const;
    float lowest_ = 90, highest_ = 9000;
    std::map<std::string, Instrument> instruments_;
};

}  // namespace synth
