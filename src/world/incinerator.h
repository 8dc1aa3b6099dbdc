// The incinerator on the school farm. It burns everything in it, people and bodies included.
#pragma once
#include <string>

#include "engine/scene/component.h"

class Character;
class Main;
class Particles;

class incinerator final : public Component {
public:
    ObjectRef doorL, doorR;                       ///< slide apart along local z
    vec3 StartL{0}, StartR{0}, EndL{0}, EndR{0};  ///< positions when shut and when open
    int sw = 0;                                   ///< command: 0 none, 1 close, 2 open, 3 burn
    int state = 0;                                ///< 0 shut, 1 open, 2 burning
    Ref<Particles> p1, p2;                        ///< the fire
    float burnTimer = 0, timer = 0;
    ObjectRef central;  ///< the middle of the fire
    Ref<Main> main;
    void onStart() override;
    void onFrame() override;

private:
    void slide(const vec3& toL, const vec3& toR, int then);
    void pushIn() const;
    void burn();
    void consume();
    void tell(const std::string& text);
    std::string told_;
};

/// Moves a person who is revived inside the fire to the front of its doors.
void keepOutOfFire(Character& who);
