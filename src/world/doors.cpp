/*
 * Moves door leaves when something touches their zone. Touches only set flags and timers for
 * swinging doors, and onFrame turns the leaves through the shared swing; sliding doors open in the
 * touch itself and close in onFrame. Doors doze once they are shut. Hut doors work differently:
 * turn switches them at once, and onFrame keeps the navigation mesh in step.
 */
#include "world/doors.h"

#include "character/character.h"
#include "character/everybody.h"
#include "core/sound_numbers.h"
#include "engine/files/data.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "world/scenery/building.h"

namespace {
ComponentType<DoorOpen> sliding("DoorOpen");
ComponentType<DoorOpen2> swinging("DoorOpen2");
ComponentType<DoorOpen3> swingingDouble("DoorOpen3");
ComponentType<FoldingDoor> folding("FoldingDoor");
ComponentType<HutDoor> huts("HutDoor");

constexpr float travel = 0.8f, staysOpen = 3;

void shift(Object& leaf, float by) { leaf.setLocalPosition(leaf.localPosition() + vec3(by, 0, 0)); }

void creak(const Touch& touch) {
    if (!touch.otherObject) return;
    // The part that touches may be a child of the person, so the Character is looked up on the
    // root.
    const ObjectRef visitor = touch.otherObject->root();
    const auto person = visitor->get<Character>();
    if (person && isPlayer(*person)) person->playSound(SoundNumbers::se45);
}
}  // namespace

void DoorOpen::onStart() {
    doorL = object().childNamed("doorL");
    doorR = object().childNamed("doorR");
    if (!doorL || !doorR) return setEnabled(false);
    oldPosL = doorL->localPosition();
    oldPosR = doorR->localPosition();
}

void DoorOpen::onTouch(const Touch& touch) {
    // Only a door that is still fully shut creaks, so people who follow through an open one are
    // silent.
    if (doorR && doorR->localPosition() == oldPosR) creak(touch);
}

void DoorOpen::onTouchStay(const Touch&) {
    if (!doorL || !doorR) return;
    closeOK = false;
    // The leaves slide in opposite directions, and their limits count from x = 0 in the parent's
    // space. Opening 0.8 m takes about 0.8 seconds; closing runs at half that speed.
    if (doorR->localPosition().x > -travel) shift(*doorR, -physicsTime);
    if (doorL->localPosition().x < travel) shift(*doorL, physicsTime);
}

void DoorOpen::onTouchEnd(const Touch&) { closeOK = true; }

void DoorOpen::onFrame() {
    if (!doorL || !doorR) return doze();
    if (!closeOK) {
        // An open door would be woken again at once by the person in the doorway.
        if (doorR->localPosition() == oldPosR) doze();
        return;
    }
    if (doorR->localPosition().x < 0) shift(*doorR, 0.5f * frameTime);
    if (doorL->localPosition().x > 0) shift(*doorL, -0.5f * frameTime);
    if (doorR->localPosition().x < 0) return;
    // Puts both leaves exactly in place after the last step overshot. onTouch and the doze above
    // compare with `oldPosR` for equality, so a small remainder would break them.
    doorR->setLocalPosition(oldPosR);
    doorL->setLocalPosition(oldPosL);
    closeOK = false;
}

void SwingingDoor::read(const Data& data) {
    openAngle = data.number("openAngle", openAngle);
    closeAngle = data.number("closeAngle", closeAngle);
}
void SwingingDoor::onTouch(const Touch& touch) {
    if (!openFlag) creak(touch);
}
void SwingingDoor::onTouchStay(const Touch&) {
    // Starts anew with each touch, so the countdown in swing begins to matter only after the last
    // visitor.
    timer = staysOpen;
    openFlag = true;
}
// Aims at the open angle while the timer runs and at the closed one afterwards. `openFlag` stays
// set until the time is up and all leaves have arrived; only then does the door doze.
void SwingingDoor::swing(std::initializer_list<ObjectRef> leaves) {
    if (!openFlag) return doze();
    const quat end = yaw(timer > 0 ? openAngle : closeAngle);
    bool moves = timer > 0;
    for (ObjectRef leaf : leaves)
        if (leaf) {
            // The blend slows down near the end and alone would hardly arrive; the steady 30
            // degrees a second finish the turn exactly. At 60 frames a second and 90 degrees to
            // go, that is about 7.5 + 0.5 degrees.
            leaf->setLocalRotation(
                rotateTowards(blend(leaf->localRotation(), end, 5 * frameTime), end, 30 * frameTime));
            moves = moves || leaf->localRotation() != end;
        }
    timer -= frameTime;
    openFlag = moves;
}

void DoorOpen2::onStart() { door = object().childNamed("door"); }
void DoorOpen2::onFrame() { swing({door}); }

void DoorOpen3::onStart() {
    doorL = object().childNamed("doorL");
    doorR = object().childNamed("doorR");
}
void DoorOpen3::onTouchStay(const Touch& touch) {
    // Tests the touching object's own name, not its root's. Without the base call neither timer
    // nor flag changes.
    if (touch.otherObject && touch.otherObject->name() == "cat") return;
    SwingingDoor::onTouchStay(touch);
}
void DoorOpen3::onFrame() { swing({doorL, doorR}); }

// Expects a place at foot level and searches 1 m above it. The first thing with a child "doorway"
// decides, even if that child has no FoldingDoor.
Ref<FoldingDoor> FoldingDoor::at(vec3 place) {
    constexpr vec3 hips(0, 1, 0);
    constexpr float close = 0.3f;
    for (const Ref<Collider>& thing : touchingSphere(place + hips, close, seesItems, false))
        if (const ObjectRef doorway = thing ? thing->object().childNamed("doorway") : nullptr)
            return doorway->get<FoldingDoor>();
    return nullptr;
}
void FoldingDoor::open() {
    constexpr float forOne = 1.2f;
    timer = forOne;
    openFlag = true;
    // swing lets a shut door doze, so it has to be woken to see the new flag.
    stir();
}
void FoldingDoor::onStart() {
    nearLeaf_ = object().childNamed("near leaf");
    farLeaf_ = nearLeaf_ ? nearLeaf_->childNamed("far leaf") : nullptr;
}
void FoldingDoor::onFrame() {
    swing({nearLeaf_});
    // The far leaf hangs on the near one and inherits its turn, so it turns back twice as far.
    // With the near leaf at 40 degrees it gets -80, and stands at -40 to the frame. Needs the near
    // leaf's angle of this frame, hence after swing.
    if (nearLeaf_ && farLeaf_)
        farLeaf_->setLocalRotation(glm::inverse(nearLeaf_->localRotation() * nearLeaf_->localRotation()));
}

ObjectRef openDoorOf(const Object& leaf, float ajar) {
    const ObjectRef frame = leaf.parent();
    // Only direct children of a swinging door count, so the far leaf of a folding door gives none.
    if (!frame || !frame->get<SwingingDoor>()) return {};
    return std::abs(angleBetween(yawOf(frame->forward()), yawOf(leaf.forward()))) > ajar ? frame : nullptr;
}

std::vector<ObjectRef> openLeavesBetween(vec3 eye, vec3 face) {
    constexpr float breadth = 0.3f, ajar = 20;
    const vec3 way = face - eye, aside = normalized({way.z, 0, -way.x}) * breadth;
    std::vector<ObjectRef> found;
    // All three rays start at the eye and spread to 0.3 m on either side of the face. A leaf that
    // several rays hit is listed several times.
    for (vec3 part : {way, way - aside, way + aside})
        for (const Hit& hit : castRayThrough(eye, normalized(part), glm::length(part), seesEffects))
            if (openDoorOf(*hit.object, ajar)) found.push_back(hit.object);
    return found;
}

// --- huts

bool HutDoor::isShut() const { return object().name() == "Door"; }

namespace {
constexpr vec3 whenShut(-0.089f, 0.14f, -1.936f), whenOpen(0.334f, 0.14f, -2.5f);
}

// The name is the door's only record of its state, so it changes together with the pose. isShut
// has to be read before the renaming.
void HutDoor::turn() {
    const bool opens = isShut();
    object().rename(opens ? "DoorClose" : "Door");
    object().setLocalPose(opens ? whenOpen : whenShut, yaw(opens ? 90 : 0));
}

vec3 HutDoor::inDoorway(vec3 fromMiddle) const {
    const ObjectRef frame = object().parent();
    return frame ? frame->toWorld(whenShut + fromMiddle) : object().position();
}

void HutDoor::onFrame() {
    constexpr int often = 6;
    if (frameNumber() % often != 0) return;
    const vec3 at = object().position();
    // Also false if the door has moved since the last check. A carried hut thus loses its
    // obstacle, and gets one at the new place once it has stood still for a check.
    const bool isClosed = std::exchange(was_, at) == at && isShut();
    // An obstacle exists exactly while the door counts as shut, so there is work only when the two
    // differ.
    if (isClosed == (obstacle_ != 0)) return;
    if (const Ref<Building> hut = object().getAbove<Building>()) hut->isHome = isClosed;
    if (obstacle_) return nav::removeObstacle(std::exchange(obstacle_, 0));
    const Ref<Collider> leaf = object().get<Collider>();
    if (!leaf) return;
    constexpr vec3 thick(0.3f);
    // Thin leaves are widened for the mesh: one of 0.05 m counts as 0.3 m thick.
    obstacle_ =
        nav::addObstacle(object().toWorld(leaf->centre), glm::max(leaf->size, thick), yawOf(object().forward()));
}

void HutDoor::onDestroy() {
    // The obstacle belongs to the navigation mesh and would go on blocking paths after the door is
    // gone.
    if (obstacle_) nav::removeObstacle(obstacle_);
}

Ref<HutDoor> HutDoor::shutNear(vec3 place, float reach) {
    for (const Ref<Collider>& thing : touchingSphere(place, reach, seesItems, false))
        if (Ref<HutDoor> door = thing ? thing->object().get<HutDoor>() : nullptr; door && door->isShut()) return door;
    return nullptr;
}
