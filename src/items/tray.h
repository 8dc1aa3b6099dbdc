// A tray of the burger shop, or a plate of the buffet, and what lies on it.
#pragma once
#include <array>
#include <string>

#include "engine/scene/component.h"

class tray final : public Component {
public:
    ObjectRef food;  ///< on a plate the first dish, on a tray the object that its pieces lie on
    /// The other dishes; the last one is eaten first.
    ObjectRef preFood, preFood2, preFood3, preFood4, preFood5, preFood6;
    std::array<ObjectRef*, 7> dishes() {
        return {&food, &preFood, &preFood2, &preFood3, &preFood4, &preFood5, &preFood6};
    }
    void onStart() override;
};

/// Lowers a dish onto a free place of a plate. It keeps that place however the plate is carried. False when all places
/// are taken.
bool serve(tray& plate, const ObjectRef& dish);

/// A dish that can stand on a plate ("tray2"). It's put there, or it falls onto the plate.
class food4 final : public Component {
public:
    vec3 place{0};  ///< where it stands on the plate
    void onFrame() override;
    void onTouch(const Touch& touch) override;

private:
    float speed = 0;  ///< falling speed in m/s
};

/// What is eaten next: the dish that was put on the plate last, or the burger on a tray. Null when there's nothing.
ObjectRef nextDish(tray& plate);

/// A piece of a burger that was just put on a tray. It falls the last few centimetres.
class fastFood final : public Component {
public:
    float height = -1;  ///< the height above the tray at which it stops; below 0 it doesn't fall
    void onFrame() override;

private:
    float speed = 0;
};

/// Puts one more piece on top of the others. Drinks and fries stand beside the pile.
void heap(tray& under, const ObjectRef& piece);
/// How many pieces of this name lie on a tray; without a name, how many at all.
int piecesOn(const tray& under, std::string_view name = "");
/// Joins the pieces that lie on each other into one object that can be lifted.
ObjectRef burgerOn(tray& under);
/// What a guest would call this thing. For a tray it's the burger on it, such as "cheese_burger", or "unknown" if no
/// menu has it.
std::string dishIn(const ObjectRef& thing);
