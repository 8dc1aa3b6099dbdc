// A player without a plan: walks up to people and things, presses random buttons that the screen offers, and goes on.
#pragma once
#include <vector>

#include "character/character.h"

class Whims {
public:
    /// `sneaks`: sneaks up to people instead, as close as possible.
    explicit Whims(bool sneaks = false) : sneaks_(sneaks) {}
    /// Acts for one frame. Call it before the frame.
    void play();

private:
    void decide(Character& player);
    void choose(const Character& player);
    void sneak(Character& player);
    void walk(const Character& player);
    void press(const char* button);
    void rest(float time);

    const bool sneaks_;
    long until_ = 0;  ///< frame of the next whim
    long over_ = 0;   ///< frame in which the game was over; 0 while it goes on
    bool walks_ = false;
    vec3 to_{0};
    const char* held_ = nullptr;  ///< the pressed button
};
