// The shopping cart.
#pragma once
#include "engine/scene/component.h"

class Character;

/// A shopping cart. Things that fall into its basket stay there, and so do dead people who are laid in. They ride along
/// until someone takes them out.
class Cart final : public Component {
public:
    void onTouch(const Touch& touch) override;
    void take(Object& load);  ///< `load` is a thing or a dead person
};

/// The cart in which this person lies, or null.
ObjectRef cartUnder(const Character& who);
/// The cart that stands in front of this person and that nobody pushes, or null.
Ref<Cart> cartBefore(const Character& who);
/// Can this thing be put into a cart?
bool fitsCart(const Object& thing);
