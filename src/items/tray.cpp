/*
 * Puts food on trays and tells what dish it makes. There are two kinds of load: serve gives a
 * whole dish one of the plate's slots, while heap stacks single pieces into a burger on a tray.
 * Both take the food away from physics and leave its fall to a component, food4 for dishes and
 * fastFood for pieces, which lowers it along the tray's local z axis. dishIn reads the finished
 * dish from the pieces, and burgerOn gathers them under one object.
 */
#include "items/tray.h"

#include "engine/base/one_of.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<tray> trayType("Tray");
ComponentType<fastFood> pieceType("FastFood");
ComponentType<food4> dishType("Dish");

/// How far the thing's lowest point lies below its origin, in metres.
float depthOf(const Object& thing) {
    // Measured along the thing's own y axis. With a height of 0.1 and the centre at the origin
    // it's 0.05, with the centre 0.05 up it's 0. Without a collider it counts as 0.
    Ref<Collider> shape = thing.get<Collider>();
    return shape ? shape->size.y / 2 - shape->centre.y : 0;
}
}  // namespace

void tray::onStart() {
    if (!food) food = object().childNamed("food");
}

// False for a null dish or a full plate, and nothing is changed then.
bool serve(tray& plate, const ObjectRef& dish) {
    // The four corners of the plate come first, then the middles of its two rows, then its centre.
    constexpr vec2 places[] = {{0.08f, -0.17f}, {0.08f, 0.17f}, {-0.08f, -0.17f}, {-0.08f, 0.17f}, {0.08f, 0},
                               {-0.08f, 0},     {0, 0}};
    const auto dishes = plate.dishes();
    // The entries point to the plate's own slots, so writing through one fills the slot. The first
    // gap is used, even between other dishes. Its number picks the place, so a plate can't have
    // more than seven slots.
    const auto free = std::find_if(dishes.begin(), dishes.end(), [](const ObjectRef* one) { return !*one; });
    if (!dish || free == dishes.end()) return false;
    const size_t number = size_t(free - dishes.begin());
    constexpr float top = 0.012f, above = 0.25f;
    **free = dish;
    // Kinematic and a trigger, the dish neither falls by physics nor pushes the plate.
    // food4::onFrame moves it from here on.
    if (Ref<Body> body = dish->get<Body>()) body->setKinematic(true);
    if (Ref<Collider> shape = dish->get<Collider>()) shape->setTrigger(true);
    Ref<food4> settling = dish->getOrAdd<food4>();
    settling->place = vec3(places[number], top + depthOf(*dish));
    // Has to be found out before setParent, since the dish has a parent afterwards. A loose dish
    // within 0.25 m sinks from where it is, others start 0.25 m above their place.
    const bool falls = !dish->parent() && glm::distance(dish->position(), plate.object().position()) < above;
    dish->setParent(plate.object());
    dish->setLocalPose(falls ? dish->localPosition() : settling->place + vec3(0, 0, above), euler(90, 0, 0));
    return true;
}

void food4::onTouch(const Touch& touch) {
    // A dish that has a parent is skipped, so one that's already on a plate isn't served twice.
    if (object().parent() || !touch.otherObject || touch.otherObject->name() != "tray2") return;
    if (Ref<tray> plate = touch.otherObject->get<tray>()) serve(*plate, object());
}

void food4::onFrame() {
    if (!object().parent() || object().parent()->name() != "tray2") return;
    const vec3 at = object().localPosition();
    // The speed grows by 9.81 m/s each second and returns to 0 at the place, so a later fall
    // starts from rest.
    speed = at == place ? 0 : speed + 9.81f * frameTime;
    if (speed > 0) object().setLocalPosition(moveTowards(at, place, speed * frameTime));
}

// A "tray" is handed over whole, if there are pieces on it. From other plates the dish in the last
// filled slot comes first.
ObjectRef nextDish(tray& plate) {
    if (plate.object().name() == "tray") return piecesOn(plate) ? ObjectRef(plate.object()) : nullptr;
    const auto dishes = plate.dishes();
    for (size_t i = dishes.size(); i-- > 0;)
        if (*dishes[i]) return *dishes[i];
    return nullptr;
}

void fastFood::onFrame() {
    vec3 at = object().localPosition();
    // The fall below ends exactly at `height`, so the next frame switches the component off here.
    if (height < 0 || at.z <= height) return setEnabled(false);
    speed += 9.81f * frameTime;
    at.z = std::max(height, at.z - speed * frameTime);
    object().setLocalPosition(at);
}

namespace {
bool standsBeside(const Object& piece) { return isOneOf(piece.name(), {"drink", "french_fries"}); }
}  // namespace

void heap(tray& under, const ObjectRef& piece) {
    constexpr float top = 0.006f, above = 0.1f;
    auto thickness = [](const Object& one) {
        Ref<Collider> shape = one.get<Collider>();
        return shape ? shape->size.z : 0.02f;
    };
    float height = top + thickness(*piece) / 2;
    // Added up before the piece becomes a child of the tray, or it could count its own thickness.
    // Drinks and fries stand beside the stack and don't raise it.
    for (const Ref<fastFood>& other : under.object().getAllBelow<fastFood>())
        if (!standsBeside(other->object())) height += thickness(other->object());
    if (Ref<Body> body = piece->get<Body>()) piece->remove(body);
    if (Ref<Collider> shape = piece->get<Collider>()) shape->setTrigger(true);
    piece->setParent(under.object());
    // These are set down at once, without a fall, 0.2 to one side or the other.
    if (standsBeside(*piece))
        return piece->setLocalPose({0, piece->name() == "drink" ? -0.2f : 0.2f, top}, quat(1, 0, 0, 0));
    const float slips = isOneOf(piece->name(), {"onion", "pickle", "tomatoe"}) ? 0.025f : 0;
    piece->setLocalPose({randomFloat(-slips, slips), randomFloat(-slips, slips), height + above},
                        euler(0, 0, randomFloat(0, 89)));
    // The piece starts 0.1 above this height, and fastFood::onFrame lowers it.
    piece->getOrAdd<fastFood>()->height = height;
}

// An empty name counts all pieces.
int piecesOn(const tray& under, std::string_view name) {
    int found = 0;
    for (const Ref<fastFood>& piece : under.object().getAllBelow<fastFood>())
        if (name.empty() || piece->object().name() == name) found++;
    return found;
}

// Can be called again after more pieces are added: the "burger" child is used again, and only
// pieces that aren't in it yet are moved.
ObjectRef burgerOn(tray& under) {
    const quat upright = euler(90, 0, 0);  // pieces are stacked along the tray's z axis
    ObjectRef burger = under.object().childNamed("burger");
    if (!burger) burger = createObject("burger", under.object());
    burger->setLocalRotation(upright);
    for (const Ref<fastFood>& piece : under.object().getAllBelow<fastFood>()) {
        Object& one = piece->object();
        if (standsBeside(one) || one.parent() == burger) continue;
        // Undoes the burger's own turn, so that the pieces keep their place on the tray. Both
        // values are read before setParent, as local values refer to the parent.
        const vec3 at = glm::conjugate(upright) * one.localPosition();
        const quat turn = glm::conjugate(upright) * one.localRotation();
        one.setParent(burger);
        one.setLocalPose(at, turn);
    }
    return burger;
}

// Null gives an empty text, and anything but a tray its own name. The order of the tests matters:
// a missing bun outweighs the rest, and fish together with a steak is "unknown". Two steaks with
// one slice of cheese make a "double_burger", since the double cheeseburger needs two.
std::string dishIn(const ObjectRef& thing) {
    if (!thing) return {};
    Ref<tray> under = thing->name() == "tray" ? thing->get<tray>() : nullptr;
    if (!under) return thing->name().text();
    const int steaks = piecesOn(*under, "chopped_steak"), cheese = piecesOn(*under, "cheese");
    const int fish = piecesOn(*under, "fish");
    if (piecesOn(*under, "bun") == 0) return "no bun";
    if (fish > 0) return steaks == 0 ? "fish_burger" : "unknown";
    if (steaks >= 2) return cheese >= 2 ? "double_cheese_burger" : "double_burger";
    if (steaks == 1) return cheese > 0 ? "cheese_burger" : "burger";
    return "unknown";
}
