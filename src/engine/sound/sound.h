// Clips are made from descriptions (assets/sounds/*.json) when the game starts; music in the background.
#pragma once
#include <memory>

#include "engine/scene/component.h"

/// Plays one clip (loop, volume, pitch) and any number of one-shots on top, heard from where its object is.
class SoundSource final : public Component {
public:
    void setClip(std::string_view clip);
    const std::string& clip() const { return clip_; }
    void play();
    void stop();
    void pause(bool on);
    bool playing() const;
    /// Plays on top of everything else. 20 m or more from the camera it isn't even started.
    void playOnce(std::string_view clip, float volume = 1);
    void setLoop(bool on);
    void setVolume(float volume);
    void setPitch(float pitch);
    float volume() const { return volume_; }
    float pitch() const { return pitch_; }
    bool everywhere = false;  ///< music and the player's own clicks: the same loudness wherever one stands

    void onSwitched(bool runs) override;
    void onDestroy() override;
    void read(const Data& data) override;

private:
    std::string clip_;
    float volume_ = 1, pitch_ = 1;
    bool loop_ = false;
    uint32_t voice_ = 0;
};

namespace sound {
void start();  ///< without a device, and headless, the game goes on silently
void step(vec3 listener, const quat& turn);
void stop();
void setVolume(float volume);
bool known(std::string_view clip);
float length(std::string_view clip);
}  // namespace sound
