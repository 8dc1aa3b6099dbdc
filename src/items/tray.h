// A tray of the burger shop, or a plate of the buffet, and what lies on it.
#pragma once
#include <array>

#include "engine/scene/component.h"

class Body;

class tray final : public Component {
public:
    int steak = 0, chease = 0, fish = 0, bun = 0, bun2 = 0;  ///< pieces on a burger tray
    int step = 0;                                            ///< how many are stacked
    ObjectRef food;  ///< the newest dish of a plate; on a tray what its pieces lie on
    ObjectRef preFood, preFood2, preFood3, preFood4, preFood5, preFood6;  ///< older ones, newest first
    void onStart() override;
};

/// A piece of a burger: once it lies still on the player's tray, it stays there.
class fastFood final : public Component {
public:
    void onStart() override;
    void onFrame() override;

private:
    Ref<Body> rb;
    Ref<tray> myTray;
    int count = 0;
};
