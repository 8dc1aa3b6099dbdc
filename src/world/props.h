// Small things that stand or lie about, and their behaviour.
#pragma once
#include "engine/scene/component.h"

class Body;
class Main;
class Renderer;

/// A barrel or box that vehicles driven by the player knock away.
class getAttacked final : public Component {
public:
    Ref<Body> rb;
    void onStart() override;
    void onTouch(const Touch& touch) override;
};

/// Turns the wheels and pedals of a bicycle by the distance it moves.
class bikeTear final : public Component {
public:
    ObjectRef zenrin, kourin, pedal;
    float angle = 0;  ///< angle of the wheels, in degrees
    void onStart() override;
    void onFrame() override;

private:
    vec3 was_{0};
};

/// Turns for ever, such as a carousel or a stand with goods.
class rotate final : public Component {
public:
    float angle = 0, speed = 70;  ///< angle in degrees, speed in degrees per second
    void onPhysicsStep() override;
    void read(const Data& data) override;
};

/// A thing in the way. People who bump into it complain, stop, and look for another path.
class Obstacle final : public Component {
public:
    void onTouch(const Touch& touch) override;

private:
    double closedUntil_ = 0;
};

/// A thing in the way that people avoid without a word. Paths don't avoid it.
class Obstacle1 final : public Component {
public:
    void onTouch(const Touch& touch) override;
};

/// Hides small things that are far away or on another floor. Works on an object with a mesh, or with a child named
/// "mesh".
class LODdynamic final : public Component {
public:
    float dist = 0;   ///< last measured distance to the camera; 60 for things well above it
    float timer = 3;  ///< seconds until the next measurement

    void onStart() override;
    void onFrame() override;

private:
    void show(bool on);
    Ref<Main> main_;
    ObjectRef camera_, mesh_;
    Ref<Renderer> render_;
};

/// A firework rocket. Dropping it lights the fuse.
class FireWorks final : public Component {
public:
    float timer = 0;  ///< seconds left of the fuse; 0 unlit
    int type = 1;     ///< 1 to 4; the firework bursts twice as many times
    void onFrame() override;
    void read(const Data& data) override;
};

/// A bunch of flowers. It stands upright wherever it is put down.
class flowers final : public Component {
public:
    int unit = 1;  ///< number of flowers
    void onFrame() override;
    void read(const Data& data) override;
};

/// A rope that flies until it catches something, then pulls its holder along.
class himo final : public Component {
public:
    vec3 fw{0};                       ///< velocity in metres per second
    bool flag = true, flag2 = false;  ///< flag: the rope is active; flag2: it has caught something
    void onFrame() override;
    void onTouch(const Touch& touch) override;
};
