// Whoever presses twice means the same thing twice: right after a press that did something, its button rests.
#pragma once
#include "engine/base/maths.h"

class Character;
class Object;

class DoublePress {
public:
    /// In each frame, before anything is offered.
    void follow(const Character& player);
    /// Nor does anybody crouch who says "Follow me" twice.
    bool isSecond(char letter, bool isHelp) const;
    bool hasJustPaid() const;
    void remember(char letter, bool isHelp);

private:
    /// What a press may change at once: where the player is, and what it has.
    struct Situation {
        vec3 place{0};
        bool aboard = false;  ///< of a vehicle, at the blackboard, in the photo booth
        bool carries = false, sits = false, reads = false;
        const Object* inHand = nullptr;  ///< only to be compared
        int money = 0;
        /// Everything that stood there before is out of reach.
        bool isElsewhere(const Situation& before) const;
        /// Took something, bought something, sat down, opened a window.
        bool hasTaken(const Situation& before) const;
    };
    static Situation situationOf(const Character& player);

    Situation before_;
    char button_ = 0;       ///< the last one
    bool wasHelp_ = false;  ///< it was about the player alone
    double pressedAt_ = 0, paidAt_ = -100;
    float rests_ = 0;  ///< seconds for which it does nothing
};
