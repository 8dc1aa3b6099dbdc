// What floats over a person's head: name, balloon, marks.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Label;
class Particles;
class Sprite;

struct Overhead {
    ObjectRef Baloon;                                          ///< contains all of these, and turns to the camera
    Ref<Label> StatusText;                                     ///< the name
    ObjectRef Fukidasi;                                        ///< the balloon
    Ref<Label> fukidasi;                                       ///< what the balloon says
    float ballonTalkTimer = 0;                                 ///< seconds until the balloon disappears
    std::string preTalkText;                                   ///< the text with which the balloon starts; never set
    Ref<Sprite> SmileImage, NamidaImage, WarnImage;            ///< a smile, tears, a warning
    ObjectRef SmileTransform, NamidaTransform, WarnTransform;  ///< their parent objects
    Ref<Particles> heart;                                      ///< over a person in love
    bool isHeartMoving = false;
};
