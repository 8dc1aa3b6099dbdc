// Balls with rules of their own, and their targets.
#pragma once
#include "engine/scene/component.h"

class Body;
class Character;
class Main;

/// The ball on a sports field. It bounces off the player's feet; other people pass it on.
class ball final : public Component {
public:
    float timer = 0;  ///< seconds until it can be kicked again
    void onFrame() override;
    void onTouch(const Touch& touch) override;
};
/// Kicks a ball. Its speed before doesn't count, or a caught pass would stop in front of the feet.
void kick(Object& ball, vec3 impulse);

/// Lines of the tennis court: sidelines by x, the ends where players stand by z, and the net by z.
namespace court {
inline constexpr float sidelines[] = {-110.5f, -96.5f}, ends[] = {-51, -79}, net = -65;
}

/// Scales a tennis ball with its distance from the camera, so that it stays visible.
void showFromAfar(Object& tennisBall);

/// States of a pitch, kept in `Main::stateBaseBall`.
namespace pitch {
enum : int { over, thrown, swungAt, inAir, foul, onGround };
}

/// The ball of the batting game. It moves by its own rules, not by the physics engine.
class baseBall final : public Component {
public:
    vec3 speed{0};
    Ref<Main> main;
    void onStart() override;
    void onFrame() override;
    void onTouch(const Touch& touch) override;
    void onTouchStay(const Touch& touch) override;

private:
    void meetBat(const Object& bat);
    void callStrike();
    void callBall();
    void callFoul();
    void callHomeRun();
    void call(const std::string& text);
    float aloft_ = 0;  ///< seconds since it was pitched or hit
};

/// Where the player has to stand so that the bat can meet the ball: beside the plate, a little towards the pitch.
vec3 battersPlace(const Character& batter);

/// The zone inside a basketball hoop. It notices a ball that falls through.
class Goal final : public Component {
public:
    Ref<Main> main;
    void onStart() override;
    void onTouch(const Touch& touch) override;
};

/// Throws a ball. For `live` seconds anybody it reaches catches it. It flies straight on, or in an arc.
void throwBall(const Character& thrower, const ObjectRef& thing, vec3 speed, float live, bool isStraight = true);
/// Makes the player jump for joy after a point, a home run or a basket.
void rejoice(Character& player);
