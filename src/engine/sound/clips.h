// The clips, ready to be played. Short ones are made by several threads while the game loads; a song takes a while and
// much memory, so it is made in the background when it is wanted, and only the one that plays is kept.
#pragma once
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/sound/descriptions.h"

namespace sound {

struct Clip {
    const synth::Description* about = nullptr;
    std::vector<Clip*> takes;          ///< this clip and others that sound alike; empty if it is the only one
    std::atomic<uint32_t> buffer = 0;  ///< of the sound library; 0 until the clip can be heard
    std::once_flag once;
    float length = 0;
    bool wanted = false;
    struct {
        Clip* part = nullptr;
        float position = 0;
    } left;  ///< where a loop was when it ended last
};

class Clips {
public:
    /// If `heard` is false, clips are only made when somebody asks for their length.
    explicit Clips(bool heard);
    ~Clips();

    /// Null for an unknown name.
    Clip* find(std::string_view name);
    /// Seconds at the usual pitch.
    float length(Clip& clip);
    /// Has a long clip made; its buffer is there some frames later.
    void want(Clip& clip);
    /// Frees the long clips for which `plays` returns false.
    void keepOnly(const std::function<bool(const Clip&)>& plays);

private:
    void makeShort();
    void makeWanted();
    void make(Clip& clip);
    void finishOnce(Clip& clip);

    const bool heard_;
    const synth::Book book_;
    std::vector<Clip> clips_;
    std::unordered_map<std::string_view, Clip*> byName_;
    std::atomic<size_t> next_ = 0;
    std::atomic<bool> quits_ = false;
    std::mutex lock_;
    std::condition_variable news_;
    std::vector<Clip*> wanted_;
    std::vector<std::thread> threads_;
};

}  // namespace sound
