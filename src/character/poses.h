// How a body is held for a while. The only place that knows which flags and movements belong together.
#pragma once
#include <string_view>

#include "engine/scene/object.h"

class Character;

class Animator;

/// `bathe` is in the tub or a pool, `ground` in the sand or the grass, as one sits there: with stretched legs. `seiza`
/// is kneeling where others sit, in the tea room or as a guest at a low table. Who is under arrest bows.
enum class Pose { stand, crouch, sit, write, type, seiza, kneel, lie, sleep, bathe, soak, pat, squat, ground, bow };

/// Ends the pose before, whatever it was. Where somebody is stays as it is; see `sitDown`. Nobody sits, lies or bathes
/// with somebody in the arms: whoever is carried is let go there, before the carrier moves to its place.
void takePose(Character& who, Pose pose);
/// Any other one, or a dance, by the name of its movement; some dances carry the dancer along.
void takePose(Character& who, std::string_view movement, bool travels = false);
/// Crouching is a way to walk: whatever else the body does goes on. The undead crawl.
void crouch(Character& who, bool on = true);
/// Before a step: up from wherever it sits, lies or poses.
void riseToWalk(Character& who);

/// A pose for as long as this lives: `const Posing prays(who, "Pose7");` Whoever sits or lies stays there instead, and
/// whoever has taken another one meanwhile keeps that.
class Posing {
public:
    Posing(Character& who, std::string_view movement);
    Posing(const Posing&) = delete;
    Posing& operator=(const Posing&) = delete;
    ~Posing();

private:
    Ref<Character> who_;
};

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
