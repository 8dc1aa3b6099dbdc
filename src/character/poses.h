// How a body is held for a while. The only place that knows which flags and movements belong together.
#pragma once
#include <cstdint>

class Character;

class Animator;

/// `bathe` is in the tub or a pool, `ground` in the sand or the grass, as one sits there: with stretched legs.
enum class Pose : uint8_t { stand, crouch, sit, type, kneel, lie, sleep, bathe, soak, pat, squat, ground };

/// Ends the pose before, whatever it was. Where somebody is stays as it is; see `sitDown`. Nobody sits, lies or bathes
/// with somebody in the arms: whoever is carried is let go there, before the carrier moves to its place.
void takePose(Character& who, Pose pose);
/// Nobody bathes, swims or sleeps with a bat or a doughnut in the hand or a satchel on the back, or lies below a tray.
/// It is there again as soon as the day's clothes are.
void layAside(const Character& who);
/// Sits, kneels or lies; whoever dances stands.
bool isOffFeet(const Character& who);
bool sitsOnGround(const Character& who);
/// Out of a chair or bench, in which it still stands.
bool getsUp(const Character& who);
/// In bed or on the floor, of its own will or not.
bool isAsleep(const Character& who);
bool dances(const Character& who);
/// Stands up and puts tools and instruments away, as far as the movements go; crouching is a way to walk.
void endMovements(Animator& anim);
