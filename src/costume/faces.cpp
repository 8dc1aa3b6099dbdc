// Facial expressions: smiles and frowns that come and go, closed eyes and moving lips.
#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "character/privacy.h"
#include "character/unobserved.h"
#include "costume/moods.h"
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/render/effects.h"

namespace {
enum Expression { smile = 1, angry = 2, sad = 3, lightSmile = 4 };

void request(Character& who, int expression) {
    if (who.sakuraSmile) return;  // the present expression ends first
    who.sakuraSmile = expression;
    who.blendTimer = 0;
}

/// How strong an expression is, from 0 to 1. It fades in within a quarter of a second, and fades out as fast.
float strength(int timer) {
    if (timer < 1000) return std::min(float(timer) / 100, 1.f);
    return std::max(float(1094 - timer) / 100, 0.f);
}

Face moodOf(int expression) {
    switch (expression) {
        case angry:
            return faceFor(Mood::angry);
        case sad:
            return faceFor(Mood::sad);
        case lightSmile:
            return blend(Face{}, faceFor(Mood::happy), 0.5f);
        default:
            return faceFor(Mood::happy);
    }
}
}  // namespace

void Character::smileSakura() { request(*this, randomInt(0, 9999) <= 4000 ? smile : lightSmile); }
void Character::angrySakura() { request(*this, angry); }
void Character::sadSakura() { request(*this, sad); }

void Character::NormalFace() { emotionFace = 0; }
void Character::AngryFace() { emotionFace = 1; }
void Character::ScaredFace() { emotionFace = 2; }
void Character::DeadFace() { emotionFace = 3; }

void Character::onLateFrame() {
    if (!sakuraSmile && anim && !anim->posed) return;  // the body isn't being animated, so nobody sees the face
    constexpr long often = 3;                          // a calm face is updated only once in so many frames
    if (!sakuraSmile && calmFace && !takesTurn(*this, often)) return;
    const bool liesAwake = isPlayer(*this) && isSeenToBed(*this);  // until the guests are out of the room
    bool asleep = isDead || (isAsleep(*this) && !liesAwake);
    bool speaks = Fukidasi && Fukidasi->isOn() && ballonTalkTimer > (isPlayer(*this) ? 8 : 40) - 2.5f;
    if (!sakuraSmile && !asleep && !speaks && calmFace) return;
    Ref<Figure> figure = modelObject ? modelObject->get<Figure>() : nullptr;
    if (!figure) return;
    vec2 gaze = figure->face.gaze;
    if (asleep) {  // the expression goes on when the person wakes up
        figure->face = faceFor(Mood::asleep);
    } else if (sakuraSmile) {
        figure->face = blend(Face{}, moodOf(sakuraSmile), strength(blendTimer));
        blendTimer += 6;
        if (blendTimer >= 1100) sakuraSmile = 0;
    } else {
        figure->face = {};
    }
    figure->face.talking = speaks ? 1 : 0;
    figure->face.gaze = gaze;
    calmFace = !sakuraSmile && !asleep && !speaks;
}
