// A tray of the burger shop, or a plate of the buffet, and what lies on it.
#pragma once
#include <array>

#include "engine/scene/component.h"

class Body;

class tray final : public Component {
public:
    int steak = 0, chease = 0, fish = 0, bun = 0, bun2 = 0;  ///< pieces on a burger tray
    int step = 0;                                            ///< how many are stacked
    ObjectRef food;  ///< the first dish of a plate; on a tray what its pieces lie on
    ObjectRef preFood, preFood2, preFood3, preFood4, preFood5, preFood6;  ///< the next ones; the last is eaten first
    std::array<ObjectRef*, 7> dishes() {
        return {&food, &preFood, &preFood2, &preFood3, &preFood4, &preFood5, &preFood6};
    }
    void onStart() override;
};

/// Lets a dish down onto a free place of a plate, where it stays however the plate is carried. False when all are
/// taken.
bool serve(tray& plate, const ObjectRef& dish);

/// A dish that can stand on a plate ("tray2"): put there, or fallen onto it.
class food4 final : public Component {
public:
    vec3 place{0};  ///< on the plate
    void onFrame() override;
    void onTouch(const Touch& touch) override;

private:
    float speed = 0;  ///< with which it comes down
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
