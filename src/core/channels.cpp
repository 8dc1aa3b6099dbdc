// Two sound sources that are heard everywhere.
#include "core/main_manager.h"
#include "engine/sound/sound.h"

namespace {
// Shared by both sources. Loop flag and clip are set before the sound starts. With goesOn, goOn is
// called instead of play; playSoundLoop2 leaves it false, so each call plays the clip anew.
void loop(Ref<SoundSource> source, std::string_view clip, bool goesOn = false) {
    if (!source) return;
    source->setLoop(true);
    source->setClip(clip);
    goesOn ? source->goOn() : source->play();
}
}  // namespace

void Main::playBGM(std::string_view au, bool goesOn) { loop(audioSource, au, goesOn); }

void Main::playSound(std::string_view au) {
    if (audioSource) audioSource->playOnce(au);
}

void Main::stopSound() {
    if (audioSource) audioSource->stop();
}

void Main::playSoundLoop2(std::string_view au) { loop(audioSource2, au); }

void Main::stopSound2() {
    if (audioSource2) audioSource2->stop();
}
