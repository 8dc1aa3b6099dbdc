// A tray of the burger shop, or a plate of the buffet, and what lies on it.
#pragma once
#include <array>
#include <string>

#include "engine/scene/component.h"

class tray final : public Component {
public:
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

/// What is eaten next: the dish that was put on last, or the burger. None on an empty tray.
ObjectRef nextDish(tray& plate);

/// A piece of a burger that was just put on a tray: it drops the last few centimetres.
class fastFood final : public Component {
public:
    float height = -1;  ///< over the tray, where it comes to rest; below 0 it stays where it is
    void onFrame() override;

private:
    float speed = 0;
};

/// One more piece on top of the others; drinks and fries stand beside them.
void heap(tray& under, const ObjectRef& piece);
/// How many pieces of this name lie on a tray; without a name, how many at all.
int piecesOn(const tray& under, std::string_view name = "");
/// The pieces that lie on each other, as one thing that can be lifted.
ObjectRef burgerOn(tray& under);
/// What a thing is to a guest: not the tray but "cheese_burger", or "unknown" for what no menu has.
std::string dishIn(const ObjectRef& thing);
