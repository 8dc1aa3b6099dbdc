// Balls that play by rules of their own, and what they are thrown at.
#pragma once
#include "engine/scene/component.h"

class Body;
class Character;
class Main;

/// A ball on the field: it bounces off the player's feet, and whoever else it reaches passes it on.
class ball final : public Component {
public:
    float timer = 0;  ///< seconds until it can be kicked again
    void onFrame() override;
    void onTouch(const Touch& touch) override;
};
/// Kicks a ball, however it came: with the speed of a pass it would lie still before the feet.
void kick(Object& ball, vec3 impulse);

/// The tennis court: its lines along x, those where one serves and answers along z, and its net between.
namespace court {
inline constexpr float sidelines[] = {-110.5f, -96.5f}, ends[] = {-51, -79}, net = -65;
}

/// A tennis ball is larger from afar, or nobody would see it fly.
void showFromAfar(Object& tennisBall);

/// What becomes of a pitch, as `Main::stateBaseBall` says.
namespace pitch {
enum : int { over, thrown, swungAt, inAir, foul, onGround };
}

/// The ball of the batting game. It flies by its own reckoning, not by the laws of physics.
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
    float aloft_ = 0;  ///< seconds since it was pitched, or hit
};

/// Where the feet belong so that the bat meets the ball: beside the plate, and a little to where a pitch comes.
vec3 battersPlace(const Character& batter);

/// The zone inside a basketball hoop.
class Goal final : public Component {
public:
    Ref<Main> main;
    void onStart() override;
    void onTouch(const Touch& touch) override;
};

/// Throws a ball out of the hand. For so many seconds whoever it reaches catches it, and it flies straight on, or else
/// in an arc.
void throwBall(const Character& thrower, const ObjectRef& thing, vec3 speed, float live, bool isStraight = true);
/// A point, a home run, a basket: the player jumps for joy.
void rejoice(Character& player);
