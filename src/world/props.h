// Small things that stand about and answer to whoever comes near.
#pragma once
#include "engine/scene/component.h"

class Body;
class Character;

/// A barrel, a box: a vehicle that the player drives flings it away.
class getAttacked final : public Component {
public:
    Ref<Body> rb;
    void onStart() override;
    void onTouch(const Touch& touch) override;
};

/// A stand for goods that turns for ever.
class rotate final : public Component {
public:
    float angle = 0;  ///< degrees
    void onPhysicsStep() override;
};

/// Something in the way: whoever bumps into it complains, stops, and looks for a way round it.
class Obstacle final : public Component {
public:
    void onTouch(const Touch& touch) override;

private:
    double closedUntil_ = 0;
};

/// The same without a word, and the way stays open.
class Obstacle1 final : public Component {
public:
    void onTouch(const Touch& touch) override;
};
