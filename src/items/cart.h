// The shopping cart.
#pragma once
#include "engine/scene/component.h"

class Character;

/// Its basket keeps whatever falls in, and the dead who are laid there. Each rides along until it is taken out.
class Cart final : public Component {
public:
    void onTouch(const Touch& touch) override;
    void take(Object& load);  ///< a thing, or a body
};

/// The cart in which somebody lies; none for everybody else.
ObjectRef cartUnder(const Character& who);
/// The cart that stands before somebody, and that nobody pushes.
Ref<Cart> cartBefore(const Character& who);
/// Does it go into a cart?
bool fitsCart(const Object& thing);
