// Somebody who plays without a plan: walks up to people and things, presses what the screen names, and goes on.
#pragma once
#include <vector>

#include "character/character.h"

class Whims {
public:
    /// Or somebody who sneaks up to all who stand there, as near as it gets.
    explicit Whims(bool sneaks = false) : sneaks_(sneaks) {}
    /// Once a frame, before it.
    void play();

private:
    void decide(Character& player);
    void choose(const Character& player);
    void sneak(Character& player);
    void walk(const Character& player);
    void press(const char* button);
    void rest(float time);

    const bool sneaks_;
    long until_ = 0;  ///< frame in which the next whim comes
    long over_ = 0;   ///< ... in which the game was over
    bool walks_ = false;
    vec3 to_{0};
    const char* held_ = nullptr;  ///< a button
};
