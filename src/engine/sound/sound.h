// Sounds. Clips are made from descriptions (assets/sounds/*.json) when the game starts. Music takes longer, and is made
// while the game runs.
#pragma once
#include <memory>

#include "engine/scene/component.h"

/// Plays one clip (loop, volume, pitch) and any number of one-shots on top, heard from where its object is.
class SoundSource final : public Component {
public:
    /// If this is another clip than before, the old one ends, and the new one waits for `play`. Loops fade into each
    /// other.
    void setClip(std::string_view clip);
    const std::string& clip() const { return clip_; }
    void play(float from = 0);  ///< from the beginning, or fading in `from` seconds into the clip
    void goOn();                ///< continues where the clip was when it ended last
    void stop();                ///< ends the one-shots, too
    void pause(bool on);
    /// True while the clip plays. This goes by frame time, so it is the same without a loudspeaker.
    bool playing() const;
    float position() const;  ///< seconds into the clip
    /// Plays a clip on top of everything else. 20 m or more from the camera it isn't even started, unless the clip
    /// carries farther. It is heard to its end, even if the source is destroyed.
    void playOnce(std::string_view clip, float volume = 1);
    void setLoop(bool on) { loop_ = on; }
    void setVolume(float volume) { volume_ = volume; }
    void setPitch(float pitch) { pitch_ = pitch; }
    bool loop() const { return loop_; }
    float volume() const { return volume_; }
    float pitch() const { return pitch_; }
    bool everywhere = false;  ///< music and the player's own clicks: the same loudness wherever one stands

    void onSwitched(bool runs) override;
    void onDestroy() override;

private:
    struct Lately {
        std::string kind;
        double until;
    };
    void begin(bool whereItWas, float from);
    bool isDue(std::string_view kind, float apart);

    std::string clip_;
    std::vector<Lately> lately_;  ///< kinds of clips that it doesn't play again yet
    float volume_ = 1, pitch_ = 1;
    bool loop_ = false;
    uint32_t voice_ = 0;
};

namespace sound {
void start();  ///< without a device, and headless, the game goes on silently
void step();   ///< once a frame; the listener is where the main camera is
void stop();
void rest(bool on);  ///< pauses all sounds, or lets them go on
/// 0..1, of all music and of everything else.
void setVolumes(float music, float others);
/// From now on only calm parts of a piece follow each other, after longer rests.
void setCalm(bool on);
bool known(std::string_view clip);
float length(std::string_view clip);

/// Call it instead of `start` to record. `record` then returns what would be heard, in steps of the game's own time.
void startRecording();
std::vector<float> record(float seconds);  ///< left and right in turn, 44,100 a second
}  // namespace sound
