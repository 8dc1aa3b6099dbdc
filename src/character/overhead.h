// What floats over a head: name, balloon, marks.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Label;
class Particles;
class Sprite;

struct Overhead {
    ObjectRef Baloon;          ///< The head-top holder "characterUI" of balloon, marks and label
    Ref<Label> fukidasi;       ///< Text of the speech balloon
    ObjectRef Fukidasi;        ///< Balloon object "Fukidasi", off without a text
    ObjectRef SmileTransform;  ///< Smile mark "SmileImage"
    Ref<Sprite> SmileImage;
    ObjectRef NamidaTransform;  ///< Tears mark "NamidaImage"
    Ref<Sprite> NamidaImage;
    ObjectRef WarnTransform;  ///< Warning mark "WarnImage"
    Ref<Sprite> WarnImage;
    Ref<Label> StatusText;  ///< Floating name label
    Ref<Particles> heart;   ///< Heart particles "HeartParticle" shown over a character in love (see isHeartMoving)
    /// The heart particles heart are playing: the refresh tick starts them while the character's best rating given
    /// (LoveMax) is 100 or more
    bool isHeartMoving = false;
    float ballonTalkTimer = 0;  ///< Life of the speech balloon text
    /// Gap between floating texts over the character: a new one is shown only at or below 0 and sets 0.2 s
    float pointTimer = 0;
    std::string preTalkText;  ///< The model binding writes it into the balloon text (so the balloon starts empty)
};
