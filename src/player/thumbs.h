// The thumbs of whoever plays, where that is a program: on a gamepad, on keys or on the screen.
#pragma once
#include <map>
#include <string>

#include "engine/base/maths.h"

class Thumbs {
public:
    /// "gamepad", "keys" or "finger"
    explicit Thumbs(std::string device) : device_(std::move(device)) {}
    /// Left stick: which way, as seen from the eye; right stick: how fast it turns.
    void push(vec2 walk, float turn);
    const std::string& device() const { return device_; }

private:
    void drag(int finger, vec2 share, vec2 how);

    std::string device_;
    std::map<std::string, bool> down_;  ///< keys and fingers
};
