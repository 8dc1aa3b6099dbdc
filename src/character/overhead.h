// What floats over a head: name, balloon, marks.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Label;
class Particles;
class Sprite;

struct Overhead {
    ObjectRef Baloon;                                          ///< holds all of it, and turns to the camera
    Ref<Label> StatusText;                                     ///< the name
    ObjectRef Fukidasi;                                        ///< the balloon
    Ref<Label> fukidasi;                                       ///< what the balloon says
    float ballonTalkTimer = 0;                                 ///< seconds for which the balloon stays
    std::string preTalkText;                                   ///< what the balloon says at first
    Ref<Sprite> SmileImage, NamidaImage, WarnImage;            ///< a smile, tears, a warning
    ObjectRef SmileTransform, NamidaTransform, WarnTransform;  ///< where these hang
    Ref<Particles> heart;                                      ///< over whoever is in love
    bool isHeartMoving = false;
};
