// Lasting poses. Only this file knows which flags and movements belong together.
#pragma once
#include <string_view>

#include "engine/scene/object.h"

class Character;

class Animator;

/// `bathe` is for a tub or a pool. `ground` is sitting in sand or grass with stretched legs. `seiza` is kneeling where
/// others sit: in the tea room, or as a guest at a low table. `bow` is for people under arrest.
enum class Pose { stand, crouch, sit, write, type, seiza, kneel, lie, sleep, bathe, soak, squat, ground, bow };

/// Ends the current pose and takes another one, without moving the person; for that see `sitDown`. Before sitting,
/// lying or bathing the person lets go of anybody in their arms.
void takePose(Character& who, Pose pose);
/// Takes a pose or dance by the name of its movement. With `travels`, the dance moves the person along.
void takePose(Character& who, std::string_view movement, bool travels = false);
/// Starts or ends crouching, which is a way to walk: other movements go on. Zombies crawl.
void crouch(Character& who, bool on = true);
/// Ends sitting, lying or posing before the first step.
void riseToWalk(Character& who);

/// A pose that lasts as long as this guard: `const Posing prays(who, "Pose7");` People who sit or lie keep their pose,
/// and a pose that was taken later stays.
class Posing {
public:
    Posing(Character& who, std::string_view movement);
    Posing(const Posing&) = delete;
    Posing& operator=(const Posing&) = delete;
    ~Posing();

private:
    Ref<Character> who_;
};

/// Hides things that don't fit the pose: nobody bathes, swims or sleeps with a bat, a doughnut or a school bag, or lies
/// below a tray. They return together with the day's clothes.
void layAside(const Character& who);
/// The pose in which the person sits, kneels, lies or bathes; `stand` for everybody else.
Pose restOf(const Character& who);
/// Sits, kneels, lies or bathes, whatever the hands do, so that the person can't be turned. Dancers stand.
bool isOffFeet(const Character& who);
/// Plays a gesture of the whole body. People who are off their feet keep their pose.
void showGesture(Character& who, const char* movement);
/// True while the person is getting up from a chair or bench.
bool getsUp(const Character& who);
/// In bed or on the floor, by choice or not.
bool isAsleep(const Character& who);
bool dances(const Character& who);
/// Ends all lasting movements: stands up, and puts away tools and instruments. Crouching goes on, since it is a way to
/// walk.
void endMovements(Animator& anim);
