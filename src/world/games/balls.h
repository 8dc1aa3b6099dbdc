// Balls that play by rules of their own, and what they are thrown at.
#pragma once
#include "engine/scene/component.h"

class Body;
class Main;

/// A ball on the field: it is kicked by whoever it touches, and passed on.
class ball final : public Component {
public:
    Ref<Body> rb;
    float timer = 0;  ///< seconds until it can be kicked again
    int preNo = -1;   ///< slot of whoever kicked it last
    void onStart() override;
};

/// The ball of the batting game. It flies by its own reckoning, not by the laws of physics.
class baseBall final : public Component {
public:
    vec3 speed{0};
    Ref<Main> main;
    void onStart() override;
};

/// The zone inside a basketball hoop.
class Goal final : public Component {
public:
    Ref<Main> main;
    void onStart() override;
};
