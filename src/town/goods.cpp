/*
 * Sets up goods in shops from their data and words the prompt that offers them. `read` fills the
 * fields that `name` and `offer` use, so it has to run first.
 */
#include "town/goods.h"

#include "engine/files/data.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "items/medicines.h"
#include "town/purse.h"
#include "ui/texts.h"

namespace {
ComponentType<buy> good("Buy");
ComponentType<Kagu> furniture("Kagu");
}  // namespace

void buy::read(const Data& data) {
    itemName = data.text("name", itemName);
    price = data.whole("price", price);
    // Without a number of its own, the kind follows from the name, which therefore has to be read
    // before.
    no = data.has("no") ? data.whole("no") : itemCode(itemName);
    // Goods can't be knocked over before they are sold. Furniture is solid, as it will be at home.
    const bool isFurniture = object().tag() == "Kagu";
    object().getOrAdd<Collider>()->setTrigger(!isFurniture);
    if (!isFurniture) {
        object().setLayer(Layer::item);
        object().getOrAdd<Body>()->setKinematic(true);
    }
    if (Ref<Medicine> bottle = object().get<Medicine>()) bottle->no = no;
}

// Medicines share one item name, so only the number tells them apart.
std::string buy::name() const { return itemName == "medicine" ? medicineName(no) : thingName(itemName); }
std::string buy::offer() const {
    return filled(words("(A){thing}を買う({price})", "(A)Buy {thing}({price})"),
                  {{"thing", name()}, {"price", priceText(price)}});
}
