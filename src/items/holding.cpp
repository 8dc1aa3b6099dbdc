#include "items/holding.h"

#include <glm/gtx/quaternion.hpp>

#include "character/character.h"
#include "character/everybody.h"
#include "combat/bodies.h"
#include "combat/bombs.h"
#include "combat/guns.h"
#include "core/main_manager.h"
#include "costume/accessories.h"
#include "costume/hair.h"
#include "costume/size.h"
#include "costume/straps.h"
#include "engine/physics/physics.h"
#include "engine/render/figure.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "items/cart.h"
#include "items/kinds.h"
#include "items/medicines.h"
#include "items/tray.h"
#include "town/furniture.h"
#include "world/desk.h"
#include "world/games/crane.h"
#include "world/in_the_way.h"

namespace {
constexpr vec3 rightPalm{-0.02f, -0.075f, 0.01f}, leftPalm{0.02f, -0.075f, 0.01f};
constexpr vec3 ahead{0, 0, 1}, behind{0, 0, -1}, up{0, 1, 0}, down{0, -1, 0}, outward{1, 0, 0};

struct Row {
    std::string_view things;
    CarryPlace place;
};
// clang-format off
constexpr Row inHand[] = {
    {"Claw",                            {Bone::rightHand, {0.025f, -0.06f, 0.01f}, down, outward, {0.6f, 0.6f, 0.35f}}},
    {"GravityGun",                      {Bone::rightHand, rightPalm, down, ahead, vec3(0.6f)}},
    {"Pistol Revolver UZI flamegun Mk98 Ak-47 Shotgun M4_Rifle M4a1 RocketLauncher waterGun",
                                        {Bone::rightHand, rightPalm, down, ahead}},  // along the fingers
    {"chalk01_white",                   {Bone::rightHand, {0, -0.105f, 0.035f}, {-0.25f, -0.75f, 0.6f}, ahead}},
    {"writing_implements01_pen",
                                        {Bone::rightHand, {0.035f, -0.105f, 0.035f}, {-0.25f, -0.75f, 0.6f}, ahead}},
    {"deckbrush",                       {Bone::rightHand, rightPalm, behind, up}},
    {"bow",                             {Bone::leftHand, leftPalm, down, ahead}},
    // Held by its handle.
    {"Cauldron",                        {Bone::rightHand, rightPalm + vec3(0.1f, -0.27f, 0), ahead, up}},
    // Held by its back.
    {"chair Chair",                     {Bone::rightHand, rightPalm + vec3(0.17f, -0.6f, 0), outward, up}},
    {"Rock",                            {Bone::head, {0, 0.32f, 0}, ahead, up}},
    // Held by its head.
    {"plush Naoko_toy",                 {Bone::rightHand, rightPalm - vec3(0, 0.2f, 0), ahead, up}},
    // The origin of a hat is the joint it is worn on, so it needs an offset in the hand: hats are held by the brim,
    // ears by their band.
    {"ArmyHat CapHat CowboyHat EarFlapsHat WinterHat PoliceCap MagicHat Helmet Worker_Helm Cat Bear Bunny",
                                        {Bone::rightHand, rightPalm - vec3(0.21f, 0.15f, 0), up, outward}},
    {"Neko01 Neko02 Neko03 HairBand2",  {Bone::rightHand, rightPalm - vec3(0, 0.31f, 0), ahead, up}},
    {"Earphone",                        {Bone::rightHand, rightPalm - vec3(0.14f, 0.13f, 0), ahead, up}},
    {"JasonMask Anbumask Anbumask2 healthMask",
                                        {Bone::rightHand, rightPalm - vec3(0.08f, 0.13f, 0), outward, up}},
    {"bag bag2 bag3",                   {Bone::spine, {0, 0.16f, -0.11f}, ahead, up}},
    {"Ski",                             {Bone::spine, {0.05f, 0.10f, -0.15f}, {-0.2f, 0.98f, 0}, behind}},
    {"shield",                          {Bone::spine, {0.07f, -0.04f, 0.29f}, ahead, up}},
    {"Barricade",                       {Bone::spine, {0, -0.85f, 0.34f}, ahead, up}},
};
constexpr vec3 overShoulder{-0.5f, -0.866f, 0}, acrossBack{-0.866f, 0.5f, 0};
constexpr Row onBody[] = {
    {"Sword katana Claymore Axe Bat Bat2 Halberd Flail Shovel deckbrush Broom",
                                        {Bone::spine, {0.15f, 0.30f, -0.14f}, overShoulder, acrossBack}},
    {"Ski",                             {Bone::spine, {0.05f, 0.10f, -0.15f}, {-0.2f, 0.98f, 0}, behind}},
    {"M4_Rifle M4a1 Ak-47 Shotgun UZI Mk98 RocketLauncher acustic_guitar",
                                        {Bone::spine, {0.12f, -0.02f, -0.16f}, {-0.6f, 0.8f, 0}, {0.8f, 0.6f, 0}}},
    {"Pistol Pistol2 Revolver syringe Knife tacticKnife Lighter",
                                        {Bone::spine, {0.135f, -0.10f, 0.02f}, down, ahead}},
    {"bow",                             {Bone::spine, {0, 0.14f, -0.13f}, behind, {0.4f, 0.92f, 0}}},
    {"bag bag2 bag3",                   {Bone::spine, {0, 0.16f, -0.11f}, ahead, up}},
    {"Barricade",                       {Bone::spine, {0, -0.85f, -0.36f}, behind, up}},
    {"notepc",                          {Bone::spine, {0, -0.05f, -0.15f}, up, behind}},
    {"TeddyBear",                       {Bone::spine, {0, 0.10f, -0.18f}, behind, up}},
    {"shield",                          {Bone::spine, {0, -0.12f, -0.16f}, behind, up}},
    {"chair Chair",                     {Bone::spine, {0, -0.48f, -0.30f}, behind, up}},
    {"swimRing1 swimRing2",             {Bone::spine, {0, 0, 0}, ahead, up}},
    {"Rock",                            {Bone::head, {0, 0.32f, 0}, ahead, up}},
};
// clang-format on

template <size_t count>
CarryPlace placeIn(const Row (&rows)[count], std::string_view thing, CarryPlace otherwise) {
    for (const Row& row : rows)
        for (size_t at = row.things.find(thing); at != row.things.npos; at = row.things.find(thing, at + 1)) {
            const size_t end = at + thing.size();
            if ((at == 0 || row.things[at - 1] == ' ') && (end == row.things.size() || row.things[end] == ' '))
                return row.place;
        }
    return otherwise;
}

/// Carries a tray or pushes a cart in front of the body, with both hands at its grips.
void carryAhead(Character& who, ObjectRef thing, vec3 at, vec3 turn) {
    who.BikeRightGrip = thing->findContaining("RightGrip");
    who.BikeLeftGrip = thing->findContaining("LeftGrip");
    thing->setParent(who.object());
    thing->setLocalPose(at, euler(turn), vec3(1));
}
}  // namespace

quat CarryPlace::turn() const { return lookRotation(along, quat(1, 0, 0, 0), upper); }
CarryPlace placeInHand(std::string_view thing) { return placeIn(inHand, thing, {Bone::rightHand, rightPalm}); }
CarryPlace placeOnBody(std::string_view thing) {
    if (isAccessory(thing)) return {thing == "scarf" ? Bone::neck : Bone::head, {}, ahead, up};  // made to be worn
    CarryPlace held = placeInHand(thing);  // any other thing is held in the left hand, as the right one would hold it
    if (held.bone == Bone::rightHand) held.bone = Bone::leftHand;
    for (vec3* mirrored : {&held.at, &held.along, &held.upper}) mirrored->x *= -1;
    return placeIn(onBody, thing, held);
}

void hang(ObjectRef thing, ObjectRef bone, const CarryPlace& place) {
    if (!thing || !bone) return;
    if (Ref<Body> body = thing->get<Body>()) body->setKinematic(true);
    for (Component* c : thing->components())
        if (auto* collider = dynamic_cast<Collider*>(c)) collider->setTrigger(true);
    thing->setParent(bone);
    thing->setLocalPose(place.at, place.turn(), place.size);
    strap(thing, true);
}

void strap(const ObjectRef& bag, bool worn) {
    if (ObjectRef straps = bag->childNamed("Straps")) straps->setOn(worn);
    if (ObjectRef slack = bag->childNamed("Slack")) slack->setOn(!worn);
}

namespace {
/// The box around the visible part of a thing once it's rotated by `turn`. False when nothing of the thing is visible.
bool boundsOf(Object& thing, const quat& turn, vec3& least, vec3& most) {
    const Ref<Renderer> seen = thing.getBelow<Renderer>();
    if (!seen || !seen->mesh()) return false;
    vec3 low = seen->mesh()->low, high = seen->mesh()->high;
    const vec3 hook = hookOf(*seen->mesh());
    low -= hook, high -= hook;
    least = vec3(1e9f), most = vec3(-1e9f);
    for (int corner = 0; corner < 8; corner++) {
        const vec3 at(corner & 1 ? low.x : high.x, corner & 2 ? low.y : high.y, corner & 4 ? low.z : high.z);
        const vec3 here = turn * thing.toLocal(seen->object().toWorld(at));
        least = glm::min(least, here), most = glm::max(most, here);
    }
    return true;
}

/// Gives a hat or another worn thing a collider when it's put down: it has none while worn.
void giveShape(Object& thing) {
    vec3 least, most;
    if (!boundsOf(thing, quat(1, 0, 0, 0), least, most)) return;
    constexpr float thinnest = 0.03f;
    thing.setLayer(Layer::item);
    thing.add<Collider>()->setShape(Collider::Shape::box, glm::max(most - least, vec3(thinnest)), (least + most) / 2.f);
}

/// A thing too big for the palm hangs from the hand by its upper edge, beside the legs and above the floor.
CarryPlace besideLegs(Object& thing, CarryPlace place) {
    constexpr float broad = 0.16f, high = 0.12f, floor = -0.6f, grip = 0.03f;
    const float side = place.at == rightPalm ? 1.f : place.at == leftPalm ? -1.f : 0.f;
    vec3 least, most;
    if (side == 0 || !boundsOf(thing, place.turn(), least, most)) return place;
    const float inner = side > 0 ? -least.x : most.x;
    if (inner < broad || most.y - least.y < high) return place;
    place.at += vec3(side * (inner - 0.05f), std::max(grip - most.y, floor - least.y), 0);
    return place;
}

/// Turns a hat upright when it's put down. It's held by the brim, but lies on its opening, as it's worn.
void turnUpright(Object& worn) {
    vec3 least, most;
    if (!boundsOf(worn, quat(1, 0, 0, 0), least, most)) return;
    const vec3 middle = (least + most) / 2.f, at = worn.toWorld(middle);
    worn.setRotation(yaw(worn.angles().y));
    worn.setPosition(worn.position() + at - worn.toWorld(middle));
}

/// Tilts a long thin thing such as a sword when it's dropped upright, as it would otherwise stand on its end.
void lean(Object& thing) {
    constexpr float longest = 0.5f, slender = 2.5f, steep = 0.8f, degrees = 40;
    const Ref<Collider> shape = thing.get<Collider>();
    if (!shape) return;
    const vec3 size = shape->size;
    const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
    const float length = size[axis], thick = std::max(size[(axis + 1) % 3], size[(axis + 2) % 3]);
    vec3 along(0);
    along[axis] = 1;
    along = thing.rotation() * along;
    if (length < longest || length < slender * thick || std::abs(along.y) < steep) return;
    // Tilts it further to the side it already leans to.
    vec3 about = glm::cross(vec3(0, 1, 0), along.y > 0 ? along : -along);
    if (glm::length(about) < 0.05f) about = {1, 0, 0};
    const quat turn = glm::angleAxis(glm::radians(degrees), glm::normalize(about));
    const vec3 middle = thing.toWorld(shape->centre);
    thing.setPose(middle + turn * (thing.position() - middle), turn * thing.rotation());
}
}  // namespace

void putDown(const ObjectRef& thing) {
    if (!thing) return;
    if (isCalled(thing, {"cart", "Barricade", "Chair"})) thing->getOrAdd<InTheWay>();
    thing->setOn(true);  // things are switched off while their holder sleeps, bathes or swims
    if (isFurniture(thing) || thing->name() == "Chair") return putFurnitureDown(thing);
    thing->setParent(nullptr);
    thing->setLocalSize(vec3(1));  // it was scaled to its holder
    if (isAccessory(thing->name().text())) turnUpright(*thing);
    strap(thing, false);
    if (thing->get<Cart>()) {  // a cart stands on its wheels
        thing->setRotation(yaw(thing->angles().y));
        if (Hit floor = castRay(thing->position() + vec3(0, 0.5f, 0), {0, -1, 0}, 50)) thing->setPosition(floor.point);
        return;
    }
    if (!thing->get<Collider>()) giveShape(*thing);
    lean(*thing);
    for (Component* c : thing->components())
        if (auto* collider = dynamic_cast<Collider*>(c)) collider->setTrigger(false);
    thing->getOrAdd<Body>()->setKinematic(false);
}

void standBeside(Character& who, ObjectRef thing, const Object& seat, float thinnest) {
    constexpr float elbow = 0.4f, gap = 0.05f;
    vec3 least, most;
    if (!thing || !boundsOf(*thing, quat(1, 0, 0, 0), least, most)) return;
    const vec3 size = most - least, middle = (least + most) / 2.f;
    if (std::min({size.x, size.y, size.z}) < thinnest) return;
    const vec3 feet = who.object().position(), chest = feet + vec3(0, 1, 0);
    const float apart = elbow + size.x / 2;
    vec3 best = feet - seat.forward() * apart;
    for (const vec3 side : {seat.right(), -seat.right(), -seat.forward()}) {
        const vec3 there = seat.position() + side * apart, centre = vec3(there.x, feet.y + size.y / 2 + gap, there.z);
        if (lineBlocked(chest, vec3(there.x, chest.y, there.z)) ||
            !touchingBox(centre, size, seat.rotation(), seesStandard | seesItems, false).empty())
            continue;
        best = there;
        break;
    }
    forgetThing(who, thing);
    putDown(thing);
    const vec3 stands(best.x, feet.y + gap - least.y, best.z);
    thing->setPose(stands - seat.rotation() * vec3(middle.x, 0, middle.z), seat.rotation());
}

void setDownBeside(Character& who, const Object& seat) {
    constexpr float thick = 0.3f;
    standBeside(who, who.holdItem, seat, thick);
}

void freeHands(Character& who) {
    letGo(who);
    if (takesBothHands(who.holdItem)) standBeside(who, who.holdItem, who.object());
}

bool setDownOnTable(Character& who) {
    constexpr float lowest = 0.47f, highest = 1.1f, gap = 0.01f;  // metres above the feet; `lowest` is above any seat
    const ObjectRef thing = who.holdItem;
    vec3 least, most;
    if (!thing || isBulky(thing) || !boundsOf(*thing, quat(1, 0, 0, 0), least, most)) return false;
    const vec3 chest = who.object().position() + vec3(0, highest, 0);
    Hit top;
    for (float ahead : {0.5f, who.isSitdown ? 0.9f : 0.7f}) {  // some chairs stand farther from the table
        const vec3 above = chest + who.object().forward() * ahead;
        if (lineBlocked(chest, above)) return false;  // a wall is in between
        if ((top = castRay(above, {0, -1, 0}, highest - lowest, seesStandard | seesItems))) break;
    }
    if (!top || top.object->getAbove<Character>()) return false;
    // A loose thing such as a ball is no table.
    if (const Ref<Body> body = top.object->getAbove<Body>(); body && !body->kinematic) return false;
    who.ItemDrop();
    thing->setPose(top.point + vec3(0, gap - least.y, 0), yaw(who.object().angles().y));
    return true;
}

bool hangsBehindHands(const ObjectRef& thing) {
    if (!thing) return false;
    const CarryPlace place = placeInHand(thing->name().text());
    return (place.bone == Bone::spine || place.bone == Bone::head) && place.at.z <= 0;
}

void setDown(Character& who) {
    constexpr float step = 0.6f, chest = 1;
    constexpr float gap = 0.08f;  // a thing that starts inside the ground would fall through it
    const ObjectRef thing = who.holdItem;
    const vec3 feet = who.object().position(), ahead = who.object().forward(), from = feet + vec3(0, chest, 0);
    const bool hung = hangsBehindHands(thing);
    who.ItemDrop();
    vec3 least, most;
    if (!hung || !boundsOf(*thing, quat(1, 0, 0, 0), least, most) || lineBlocked(from, from + ahead * step)) return;
    if (const Hit ground = castRay(from + ahead * step, {0, -1, 0}, 2 * chest)) {  // a board lies along the slope
        const quat slope = glm::rotation(vec3(0, 1, 0), ground.normal);
        thing->setPose(ground.point + slope * vec3(0, gap - least.y, 0), slope * yaw(who.object().angles().y));
    }
}

bool isBulky(const ObjectRef& thing) { return isCalled(thing, {"cart", "Chair"}) || isFurniture(thing); }
bool takesBothHands(const ObjectRef& thing) {
    return isBulky(thing) || isCalled(thing, {"Barricade", "shield", "tray", "tray2"});
}

void emptyHand(Character& who) {
    who.holdItem = who.gunfire = nullptr;
    who.isItemHave = -1;
    who.reload = who.magazine = 0;
    who.myTray = nullptr;
    who.syr = nullptr;
}

void emptyBack(Character& who) {
    who.holdItem2 = nullptr;
    who.isItemHave2 = -1;
    who.UpdateStatusName();
    fitHairToHat(who);
}

void forgetThing(Character& who, const ObjectRef& thing) {
    const bool inHand = who.holdItem == thing, onBack = who.holdItem2 == thing;
    if (inHand) emptyHand(who);
    if (onBack) emptyBack(who);
}

void Character::itemEquipRightHand(ObjectRef ob) {
    bindBody();
    if (!ob || !modelObject || !anim) return;
    const std::string name = ob->name().text();
    if (name == "cart") return carryAhead(*this, ob, {0, -0.019f, 0.81f}, vec3(0));
    if (name == "tray" || name == "tray2") {
        if (Ref<Body> body = ob->get<Body>()) body->setKinematic(true);
        carryAhead(*this, ob, {0, 1.21f, 0.36f}, {-90, 90, 0});
        // Things put on the tray must collide with it.
        if (Ref<Collider> top = ob->get<Collider>()) top->setTrigger(false);
        holdItem = ob;
        myTray = ob->get<tray>();
        if (name == "tray" || !myTray) return;
        for (ObjectRef* dish : myTray->dishes())
            if (*dish && (!(*dish)->parent() || (*dish)->parent()->name() != "tray2")) *dish = nullptr;
        return;
    }
    if (name == "sball") return hang(ob, object(), {.at = {0.08f, 0.11f, 0.3f}});  // a ball lies at the feet
    const CarryPlace place = besideLegs(*ob, placeInHand(isPlush(ob) ? "plush" : name));
    if (name.starts_with("Anbumask")) UpdateStatusName();
    hang(ob, anim->bone(place.bone), place);
    fitStraps(*this);
}

void Character::itemEquipTorso(ObjectRef ob) {
    bindBody();
    if (!ob || !anim) return;
    const CarryPlace place = besideLegs(*ob, placeOnBody(ob->name().text()));
    constexpr vec3 onHair{0, 0.25f, 0};
    if (!isAccessory(ob->name().text()))
        hang(ob, anim->bone(place.bone), place);
    else if (isPlush(ob))
        hang(ob, anim->bone(Bone::head), {Bone::head, onHair, ahead, up});
    else
        AcceEquip(ob);
    fitStraps(*this);
    UpdateStatusName();  // a mask hides the name
}

Ref<Character> holderOf(const ObjectRef& thing) {
    for (const Ref<Character>& who : Main::chcc)
        if (thing && who && (who->holdItem == thing || who->holdItem2 == thing)) return who;
    return nullptr;
}

bool staysWithOwner(const ObjectRef& thing) {
    return isCalled(thing, {"bag", "bag2", "bag3", "HairTicket", "ClothTicket", "RocketLauncher"});
}

namespace {
/// Removes a thing from its old place: the hand, desk or tray that had it. A thing can only be in one place.
void freeThing(ObjectRef thing) {
    if (Ref<Character> who = holderOf(thing)) forgetThing(*who, thing);
    const ObjectRef below = thing->parent();
    if (!below) return;
    if (Ref<desk> table = below->get<desk>(); table && table->item == thing) table->item = nullptr;
    if (Ref<tray> plate = below->get<tray>())
        for (ObjectRef* dish : plate->dishes())
            if (*dish == thing) *dish = nullptr;
}
}  // namespace

void Character::takeInHand(ObjectRef ob) {
    if (!ob || holdItem) return;
    freeThing(ob);
    if (takesBothHands(ob)) letGo(*this);
    holdItem = ob;
    isItemHave = itemCode(ob->name().text());
    syr = ob->get<Syringe>();
    itemEquipRightHand(ob);
    takeUpWeapon(*this);
    if (isPlayer(*this) && main) connect(*main, *ob);
}

void Character::stow(ObjectRef ob) {
    if (!ob || holdItem2) return;
    freeThing(ob);
    if (isBulky(ob)) return putDown(ob);  // it fits on no back
    holdItem2 = ob;
    isItemHave2 = itemCode(ob->name().text());
    itemEquipTorso(ob);
}

bool hangsOnBack(const ObjectRef& thing) {
    return thing && !isBulky(thing) && placeOnBody(thing->name().text()).bone == Bone::spine;
}

FreeHand::FreeHand(Character& who) : who_(who) {
    if (!who.holdItem || who.holdItem2) return;
    thing_ = who.holdItem;
    who.stow(thing_);
}

FreeHand::~FreeHand() {
    // The player alone decides when to take the thing back into the hand.
    if (thing_ && isHere(who_) && !isPlayer(*who_) && who_->holdItem2 == thing_ && !who_->holdItem)
        who_->takeInHand(thing_);
}

Routine<> Character::itemPickup(ObjectRef ob) {
    if (!ob) co_return;
    constexpr float knee = 0.55f;  // metres above the feet; a thing above it is reached without bending down
    LookAtNow(ob->position());
    if (anim && ob->position().y - object().position().y < knee * sizeOf(*this)) anim->trigger("Pickup");
    reachesFor = ob;
    reach = reachTime;
    co_await seconds(reachTime / 2);
    reachesFor = nullptr;
    // Somebody else took the thing, or this person fell.
    if (!ob || holderOf(ob) || isDead || sleep || !isNoRagDoll) co_return;
    if (holdItem && Main::isBag(holdItem2)) co_return main->setInventory(holdItem, ob);
    if (holdItem && !holdItem2) stow(holdItem);
    takeInHand(ob);
}

void Character::itemDelete() {
    ::destroy(holdItem);
    emptyHand(*this);
}

void Character::ItemHandToInventry() {
    if (holdItem && holdItem2) ItemDrop2();
    stow(holdItem);
}

void Character::ItemInventryToHand() {
    if (holdItem || !holdItem2 || Main::isBag(holdItem2)) return;
    if (isAccessory(holdItem2->name().text())) return;  // it's worn, not carried
    takeInHand(holdItem2);
}

/// Prepares the right hand for dragging a person who lies on the ground. The joint is connected only when the hand
/// grabs them.
void Character::playerRightHandSetJoint() {
    bindBody();
    if (!playerRightHand) return;
    playerRightHand->getOrAdd<Body>()->setKinematic(true);
    Ref<Joint> grip = playerRightHand->getOrAdd<Joint>();
    grip->kind = Joint::Kind::limb;
    grip->axis = {1, 0, 0};
    grip->swing = {0, 0, 30};
}
