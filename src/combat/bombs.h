// Bombs and mines. They are armed when they are put down, given away or hit.
#pragma once
#include "engine/scene/component.h"

class Main;

/// Explodes six seconds after it was armed.
class TimeBomb final : public Component {
public:
    float timer = 6;
    bool trigger = false;  ///< armed
    void onFrame() override;
    void Explore();  ///< explodes, armed or not
};

/// Explodes under the next person who steps on it, except for the player, and not in its first two seconds.
class Mime final : public Component {
public:
    float safetyTimer = 2;
    bool trigger = false;
    void onFrame() override;
    void Explore();
};

/// Explodes when the player presses the detonator, wherever it is.
class Dynamite final : public Component {
public:
    bool trigger = false;  ///< the player has held it
};

/// Arms a bomb or mine. Does nothing to other things.
void arm(Object& thing);
/// Called when something hits the thing. False if it doesn't explode.
bool setOff(Object& thing);
/// Connects dynamite that the player has taken to the detonator.
void connect(Main& main, Object& thing);
bool isConnected(const Main& main);  ///< false once all connected dynamite is sold or burnt
void detonate(Main& main);
