// The thumbs of a player that is a program: on a gamepad, keys or a touch screen.
#pragma once
#include <map>
#include <string>

#include "engine/base/maths.h"

class Thumbs {
public:
    /// "gamepad", "keys" or "finger"
    explicit Thumbs(std::string device) : device_(std::move(device)) {}
    /// Left stick: the direction, as seen by the camera. Right stick: the turning speed.
    void push(vec2 walk, float turn);
    const std::string& device() const { return device_; }

private:
    void drag(int finger, vec2 share, vec2 how);

    std::string device_;
    std::map<std::string, bool> down_;  ///< pressed keys and fingers
};
