#include "world/rides/hum.h"

#include "character/unobserved.h"
#include "engine/files/data.h"
#include "engine/scene/rhythm.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"

namespace {
const ComponentType<Hum> type("Hum");
}

void Hum::read(const Data& data) {
    clip = data.text("clip", clip);
    pitch = data.number("pitch", pitch);
    volume = data.number("volume", volume);
    idle = data.number("idle", idle);
    fastest = data.number("fastest", fastest);
    edge = data.number("edge", edge);
}

void Hum::onStart() {
    sounds_ = object().getOrAdd<SoundSource>();
    sounds_->setLoop(true);
    before_ = object().toWorld({edge, 0, 0});
}

void Hum::onFrame() {
    constexpr float leap = 50, change = 3;
    stepAsSeen(object());
    const vec3 at = object().toWorld({edge, 0, 0});
    const float speed = glm::distance(at, std::exchange(before_, at)) / stepTime();
    if (speed < leap) pace_ = blend(pace_, std::min(speed / fastest, 1.f), change * stepTime());
    constexpr float inaudible = 0.01f;
    const float loud = volume * glm::mix(idle, 1.f, pace_);
    sounds_->setClip(clip);
    sounds_->setVolume(loud);
    sounds_->setPitch(pitch * (0.8f + 0.4f * pace_));
    if ((loud > inaudible) == sounds_->playing()) return;
    constexpr float apart = 1.7f;  // seconds by which engines differ, so that they don't run in step
    loud > inaudible ? sounds_->play(0.1f + std::fmod(std::abs(at.x + at.z), apart)) : sounds_->stop();
}

void Hum::onSwitched(bool runs) {
    if (!runs && sounds_) sounds_->stop();
}
