/*
 * Loads things and dead people into a cart by making them its children. A touch goes through
 * onTouch, which tells people from things, to take, which picks a random offset, and on to keep,
 * which attaches the load. The cart has no list of its load: the parent alone tells what lies in
 * it.
 */
#include "items/cart.h"

#include "character/character.h"
#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/ragdoll.h"
#include "items/holding.h"
#include "items/kinds.h"

namespace {
ComponentType<Cart> type("Cart");

vec3 within(vec3 low, vec3 high) {
    return {randomFloat(low.x, high.x), randomFloat(low.y, high.y), randomFloat(low.z, high.z)};
}

void keep(Object& cart, Object& load, vec3 aside) {
    // A ragdoll has a body for each limb, and physics would go on moving any that isn't kinematic.
    for (const Ref<Body>& body : load.getAllBelow<Body>()) body->setKinematic(true);
    if (Ref<Collider> shape = load.get<Collider>()) shape->setTrigger(true);
    const ObjectRef middle = cart.childNamed("center");
    load.setParent(cart);
    load.setLocalPosition((middle ? middle->localPosition() : vec3(0)) + aside);
}

/// Is this person dead, and on the ground? Someone who dies beside the cart has to fall first, so this holds only 1 s
/// after the fall.
bool isLying(const Character& body) {
    const Ref<Ragdoll> limbs = body.isDead && body.modelObject ? body.modelObject->get<Ragdoll>() : nullptr;
    return limbs && limbs->fallen() && limbs->since() > 1;
}
}  // namespace

ObjectRef cartUnder(const Character& who) {
    const ObjectRef below = who.object().parent();
    return below && below->get<Cart>() ? below : nullptr;
}

// The sphere reaches 1.3 m ahead at a height of 0.6 m. A pushed cart is a child of its pusher, so
// getAbove rules it out.
Ref<Cart> cartBefore(const Character& who) {
    constexpr float reach = 0.8f;
    const vec3 before = who.object().position() + who.object().forward() * 0.5f + vec3(0, 0.6f, 0);
    for (const Ref<Collider>& thing : touchingSphere(before, reach, seesItems))
        if (Ref<Cart> cart = thing->object().get<Cart>(); cart && !cart->object().getAbove<Character>()) return cart;
    return nullptr;
}

bool fitsCart(const Object& thing) {
    // A chair needn't be loose, but it must pass the other checks too.
    return (isLoose(thing) || thing.name() == "Chair") && itemCode(thing.name().text()) >= 0 && !thing.get<Cart>() &&
           !isOneOf(thing.tag(), {"Toy"});
}

void Cart::take(Object& load) {
    const bool isBody = load.get<Character>() != nullptr;
    keep(object(), load,
         isBody ? within({-0.03f, -0.2f, -0.03f}, {0.03f, 0.1f, 0.03f})
                : within({-0.15f, -0.05f, -0.2f}, {0.15f, 0.15f, 0.2f}));
}

void Cart::onTouch(const Touch& touch) {
    const ObjectRef thing = touch.otherObject;
    // Without this check, a load that touches its cart again would jump to a new random spot.
    if (!thing || thing->isBelow(object())) return;
    if (Ref<Character> who = thing->getAbove<Character>()) {  // also finds the person who holds or wears the thing
        // Takes the whole person, even if only a limb touched the cart.
        if (isLying(*who)) take(who->object());
    } else if (fitsCart(*thing) && thing->get<Body>()) {
        take(*thing);
    }
}
