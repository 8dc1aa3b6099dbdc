// Ignores the second press of a double press: right after a press that did something, its button rests.
#pragma once
#include "engine/base/maths.h"

class Character;
class Object;

class DoublePress {
public:
    /// Called in each frame before anything is offered.
    void follow(const Character& player);
    /// True if this press belongs to the previous one. Pressing "Follow me" twice doesn't make the player crouch,
    /// either.
    bool isSecond(char letter, bool isHelp) const;
    bool hasJustPaid() const;
    void remember(char letter, bool isHelp);

private:
    /// The things that a press can change at once.
    struct Situation {
        vec3 place{0};
        bool aboard = false;  ///< in a vehicle, at the blackboard, or in the photo booth
        bool carries = false, sits = false, reads = false;
        const Object* inHand = nullptr;  ///< only used for comparing
        int money = 0;
        /// True if the player is somewhere else, so that nothing from before is in reach.
        bool isElsewhere(const Situation& before) const;
        /// True if the player has taken or bought something, sat down, or opened a window.
        bool hasTaken(const Situation& before) const;
    };
    static Situation situationOf(const Character& player);

    Situation before_;
    char button_ = 0;       ///< the last pressed button
    bool wasHelp_ = false;  ///< the press was for something in the help line
    double pressedAt_ = 0, paidAt_ = -100;
    float rests_ = 0;  ///< seconds for which the button does nothing
};
