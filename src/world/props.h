// Small things that stand or lie about, and what each of them does by itself.
#pragma once
#include "engine/scene/component.h"

class Body;
class Main;
class Renderer;

/// A barrel, a box: a vehicle that the player drives flings it away.
class getAttacked final : public Component {
public:
    Ref<Body> rb;
    void onStart() override;
    void onTouch(const Touch& touch) override;
};

/// On a bicycle: its wheels and pedals turn as far as it goes.
class bikeTear final : public Component {
public:
    ObjectRef zenrin, kourin, pedal;
    float angle = 0;  ///< of the wheels, in degrees
    void onStart() override;
    void onFrame() override;

private:
    vec3 was_{0};
};

/// A stand for goods, or a carousel, that turns for ever.
class rotate final : public Component {
public:
    float angle = 0, speed = 70;  ///< degrees, and how many of them a second
    void onPhysicsStep() override;
    void read(const Data& data) override;
};

/// Something in the way: whoever bumps into it complains, stops, and looks for a way round it.
class Obstacle final : public Component {
public:
    void onTouch(const Touch& touch) override;

private:
    double closedUntil_ = 0;
};

/// Something in the way that people go round without a word; the way stays open.
class Obstacle1 final : public Component {
public:
    void onTouch(const Touch& touch) override;
};

/// Small things that aren't worth drawing from far away or from another floor: hidden until somebody looks from near.
/// On an object with a mesh of its own, or with a child named "mesh".
class LODdynamic final : public Component {
public:
    float dist = 0;   ///< to the camera when last measured; 60 for what stands well above it
    float timer = 3;  ///< until it is measured again

    void onStart() override;
    void onFrame() override;

private:
    void show(bool on);
    Ref<Main> main_;
    ObjectRef camera_, mesh_;
    Ref<Renderer> render_;
};

/// A rocket. Whoever drops it lights the fuse.
class FireWorks final : public Component {
public:
    float timer = 0;  ///< what is left of the fuse; 0 unlit
    int type = 1;     ///< 1 to 4: the show has twice as many bursts
    void onFrame() override;
    void read(const Data& data) override;
};

/// A bunch of flowers. It stands up again wherever it is put down.
class flowers final : public Component {
public:
    int unit = 1;  ///< how many; a single one taken from it has 1
    void onFrame() override;
    void read(const Data& data) override;
};

/// A rope that flies on until it catches something, and then pulls along whoever holds it.
class himo final : public Component {
public:
    vec3 fw{0};                       ///< metres a second
    bool flag = true, flag2 = false;  ///< it acts; it has caught something
    void onFrame() override;
    void onTouch(const Touch& touch) override;
};
