// The crane game: a claw that is steered over a heap of toys.
#pragma once
#include "engine/scene/component.h"

class Animator;
class Body;
class Joint;

/// On the zone between the arms of the claw. The claw hangs in the machine: its local position tells how far it went.
class CrawTrigger final : public Component {
public:
    float crawState = 0;            ///< 0 idle, 1 to 9 the steps of a round
    ObjectRef craw;                 ///< the head of the claw
    ObjectRef RightCraw, LeftCraw;  ///< its arms, which turn about z
    ObjectRef catchToy;             ///< what it holds, or is about to close on
    Ref<Joint> joint;
    void onStart() override;
    void resetCraw();  ///< back over the chute, arms shut
};

/// A toy that can be won. Its tag is "Toy" until a claw has taken it.
class toy final : public Component {
public:
    Ref<Body> rb;
    Ref<Animator> anim;
    int pose = 0;
    bool flag = false;   ///< it is free, and has been set up for it
    bool flag2 = false;  ///< it walks about
    float timer = 0, speed = 0;
    void onStart() override;
};
