// Bombs and mines. Whoever lets go of one, gives it away or knocks it about arms it.
#pragma once
#include "engine/scene/component.h"

class Main;

/// Goes off six seconds after it was armed.
class TimeBomb final : public Component {
public:
    float timer = 6;
    bool trigger = false;  ///< armed
    void onFrame() override;
    void Explore();  ///< goes off, armed or not
};

/// Goes off under the next who steps on it, but for the player; not in its first two seconds.
class Mime final : public Component {
public:
    float safetyTimer = 2;
    bool trigger = false;
    void onFrame() override;
    void Explore();
};

/// Goes off when the player says so, wherever it is by then.
class Dynamite final : public Component {
public:
    bool trigger = false;  ///< the player has had it in the hand
};

/// Whatever it is: only bombs and mines take notice.
void arm(Object& thing);
/// Something struck it. False for what doesn't explode.
bool setOff(Object& thing);
/// The player has taken this: for dynamite there is a detonator.
void connect(Main& main, Object& thing);
bool isConnected(const Main& main);  ///< not any more when what was at the other end is sold or burnt
void detonate(Main& main);
