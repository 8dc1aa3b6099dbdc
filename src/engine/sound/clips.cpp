/*
 * Turns the descriptions of a book into OpenAL buffers on background threads. The threads share
 * out the short clips through the counter next_; the first one then serves the queue wanted_,
 * which want() fills with long clips until keepOnly() frees their buffers again. The atomic buffer
 * is the signal between the threads: 0 means that a clip can't be heard yet.
 */
#include "engine/sound/clips.h"

#include <AL/al.h>

namespace sound {

Clips::Clips(bool heard) : heard_(heard), clips_(book_.sounds.size()) {
    for (size_t i = 0; i < clips_.size(); i++) {
        const synth::Description& about = book_.sounds[i];
        clips_[i].about = &about;
        if (about.isMusic())
            clips_[i].length = synth::secondsOf(about.song);
        else if (about.isLoop())
            clips_[i].length = about.sound.length;
        Clip*& first = byName_[about.name];  // further takes share the name, and are found through the first one
        if (!first) first = &clips_[i];
        // With three takes, the list of the first one holds all three, itself included.
        if (about.takes > 1) first->takes.push_back(&clips_[i]);
    }
    if (!heard) return;
    // One core is left to the game, which loads at the same time.
    for (unsigned i = 1; i < std::clamp(std::thread::hardware_concurrency(), 2u, 9u); i++)
        threads_.emplace_back([this, i] {
            makeShort();
            // Long clips come after the shared counter has run out, and this one thread makes them
            // one at a time.
            if (i == 1) makeWanted();
        });
}

Clips::~Clips() {
    {
        // Set under the lock, so that makeWanted() can't miss the news between its test and its
        // sleep.
        std::lock_guard guard(lock_);
        quits_ = true;
    }
    news_.notify_all();
    for (std::thread& thread : threads_) thread.join();
    for (Clip& clip : clips_)
        if (uint32_t buffer = clip.buffer) alDeleteBuffers(1, &buffer);
}

Clip* Clips::find(std::string_view name) {
    auto found = byName_.find(name);
    return found == byName_.end() ? nullptr : found->second;
}

float Clips::length(Clip& clip) {
    if (!clip.about->isLoop()) finishOnce(clip);  // it ends when it has faded, so its length is known once it is made
    return clip.length;
}

void Clips::want(Clip& clip) {
    if (!heard_ || !clip.about->isLong() || clip.wanted) return;
    clip.wanted = true;
    {
        std::lock_guard guard(lock_);
        wanted_.push_back(&clip);
    }
    news_.notify_one();
}

void Clips::keepOnly(const std::function<bool(const Clip&)>& plays) {
    for (Clip& clip : clips_) {
        // A wanted clip that is still being made has buffer 0; it stays wanted, and a later call
        // can free it.
        uint32_t buffer = clip.wanted ? clip.buffer.load() : 0;
        if (!buffer || plays(clip)) continue;
        alDeleteBuffers(1, &buffer);
        clip.buffer = 0;
        clip.wanted = false;
    }
}

void Clips::makeShort() {
    for (size_t i; !quits_ && (i = next_++) < clips_.size();)
        if (!clips_[i].about->isLong()) finishOnce(clips_[i]);
}

void Clips::makeWanted() {
    std::unique_lock lock(lock_);
    while (true) {
        news_.wait(lock, [this] { return quits_ || !wanted_.empty(); });
        if (quits_) return;
        Clip& clip = *wanted_.back();  // the clip that was asked for last is needed first
        wanted_.pop_back();
        lock.unlock();
        // Not through finishOnce(): a clip that keepOnly() has freed must be made again, which its
        // once_flag would prevent.
        make(clip);
        lock.lock();
    }
}

void Clips::finishOnce(Clip& clip) {
    std::call_once(clip.once, [&] { make(clip); });
}

void Clips::make(Clip& clip) {
    const synth::Clip made = book_.make(*clip.about);
    const size_t size = made.left.size(), sides = made.right.empty() ? 1 : 2;
    if (!clip.about->isLoop()) clip.length = float(size) / synth::sampleRate;
    if (!heard_) return;
    std::vector<int16_t> samples(size * sides);
    for (size_t i = 0; i < size; i++) {
        samples[i * sides] = int16_t(std::lround(made.left[i] * 32767));
        if (sides == 2) samples[i * 2 + 1] = int16_t(std::lround(made.right[i] * 32767));
    }
    uint32_t buffer = 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, sides == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 int(samples.size() * sizeof(int16_t)), synth::sampleRate);
    // Stored last, because a value other than 0 tells other threads that the samples are in place.
    clip.buffer = buffer;
}

}  // namespace sound
