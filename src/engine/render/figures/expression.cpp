#include "engine/render/figures/expression.h"

#include "engine/scene/scene.h"

Face livelyFace(const Figure& figure, int person) {
    Face face = figure.face;
    // People blink every few seconds, each in their own time, now and then twice.
    auto time = float(timeNow()) + float(person) * 1.37f;
    float every = 3.1f + float(person % 7) * 0.37f, since = std::fmod(time, every);
    if (person % 3 == 0 && since > 0.26f && since < 0.52f) since -= 0.26f;
    if (since < 0.16f && face.open > 0.3f) face.open *= std::abs(since / 0.08f - 1);
    if (face.talking > 0) {  // lips move in syllables
        float syllable = std::abs(std::sin(time * 13)) * (0.55f + 0.45f * std::sin(time * 4.3f));
        face.mouthOpen = std::max(face.mouthOpen, 0.006f + 0.050f * face.talking * syllable);
        face.mouthWidth *= 1 - 0.25f * face.talking * std::abs(std::sin(time * 7));
    }
    return face;
}
