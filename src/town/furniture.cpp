/*
 * Moves pieces of furniture between a carrier's arms and the ground, and keeps the scene, the
 * obstacles for people and cars, and the saved slots in `env1` in step with that. A piece leaves
 * the ground through `pickUp` and becomes solid again through `settle`; its new pose then goes to
 * its slot. One slot number ties together `Main::kagu`, the arrays in `env1` and `Kagu::no`.
 * Pieces on top of others are not their children: `standingOn` finds them by position, so it has
 * to be asked before the lower piece moves, gets a parent or is destroyed.
 */
#include "town/furniture.h"

#include <optional>

#include "character/character.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/nearest.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "town/furniture_places.h"
#include "town/goods.h"
#include "world/doors.h"
#include "world/rides/parking.h"
#include "world/rides/traffic.h"
#include "world/seats.h"

namespace {
// Equal to the default of `Kagu::no`, so a piece that never got a slot counts as unrecorded, too.
constexpr int unrecorded = -1;

void setTriggers(const ObjectRef& piece, bool on) {
    for (Ref<Collider> part : piece->getAllBelow<Collider>(true)) part->setTrigger(on);
}

/// Marks a piece that stands in the street: cars wait for it, and then push it to the kerb.
class StandsInStreet final : public Component {
public:
    void tellTraffic();
    void onFrame() override;
    void onDestroy() override { leaveRoad(*this); }

private:
    // Half the depth and half the width. `settle` calls `tellTraffic` right after adding the
    // component, so `onFrame` finds this filled in.
    RoadUser::Size size_{};
    // True from a push until the first frame without one, when the piece is settled and saved
    // once.
    bool moves_ = false;
};

bool reachesStreet(const Object& piece);

void removeObstacles(const Object& piece) {
    // The list is emptied as it is read, so a second call finds nothing to remove.
    if (Ref<Kagu> mark = piece.get<Kagu>())
        for (int one : std::exchange(mark->obstacles, {})) nav::removeObstacle(one);
}

/// Prepares a piece for being carried: it is no obstacle for people and cars any more.
void pickUp(const ObjectRef& piece) {
    setTriggers(piece, true);
    removeObstacles(*piece);
    if (Ref<StandsInStreet> mark = piece->get<StandsInStreet>()) piece->remove(mark);
}

/// Makes a piece that was put down an obstacle for people and cars.
void settle(const ObjectRef& piece) {
    // A piece can be settled again without having been picked up, as after a push. Its old
    // obstacles would otherwise stay behind at the former place.
    removeObstacles(*piece);
    setTriggers(piece, false);
    constexpr float step = 0.3f;
    // Compares the height of the feet with world height 0. An origin at 0.56 puts the feet of
    // furniture at 0.09, which is on the floor; on a table 0.7 high they are not.
    const bool isOnFloor = std::abs(piece->position().y - middleOf(piece)) < step;
    if (isOnFloor && reachesStreet(*piece)) piece->getOrAdd<StandsInStreet>();
    // After a push, too: cars have to know the new place.
    if (Ref<StandsInStreet> mark = piece->get<StandsInStreet>()) mark->tellTraffic();
    // Chairs end here: they are solid again, but get no obstacle in the navigation mesh.
    if (!isFurniture(piece)) return;
    constexpr vec3 thick(0.3f);  // thinner walls leave no hole in the navigation mesh
    const Ref<Kagu> mark = piece->getOrAdd<Kagu>();
    for (const Ref<Collider>& shape : piece->getAllBelow<Collider>(true))
        // The hut's door has an obstacle of its own.
        if (shape->object().layer() == Layer::item && !shape->object().get<HutDoor>())
            mark->obstacles.push_back(nav::addObstacle(shape->object().toWorld(shape->centre),
                                                       glm::max(sizeOf(*shape), thick), piece->angles().y));
}

/// The slot of a piece in the saved list, or `unrecorded` if the list was full.
int recordOf(const Main& main, const ObjectRef& piece) {
    Ref<Kagu> mark = piece ? piece->get<Kagu>() : nullptr;
    // The slot has to point back to this very piece. A stale number or one out of range can't lead
    // to another piece's record.
    const bool known = mark && mark->no >= 0 && mark->no < furnitureLimit && main.kagu[size_t(mark->no)] == piece;
    return known ? mark->no : unrecorded;
}

// Of the rotation, only the turn about the vertical axis is kept, in degrees; `loadKagu` rebuilds
// the pose from it.
void setRecord(EnvData& env, size_t no, vec3 at, float turn) {
    env.kaguX[no] = at.x, env.kaguY[no] = at.y, env.kaguZ[no] = at.z;
    env.kaguAngY[no] = turn;
}
void record(EnvData& env, size_t no, const Object& piece) { setRecord(env, no, piece.position(), piece.angles().y); }
}  // namespace

bool isGold(const Object& piece) { return piece.name() == goldPiece; }
bool isFurniture(const ObjectRef& thing) { return thing && thing->get<Kagu>() && thing->name() != "item"; }
bool isMover(const Character& who) { return isCalled(who.holdItem2, {"Worker_Helm"}); }

namespace {
/// The pieces that stand on this one.
std::vector<ObjectRef> standingOn(const ObjectRef& piece) {
    std::vector<ObjectRef> found;
    const Ref<Main> main = gameManager();
    // A carried piece has a parent and counts as bearing nothing.
    if (!main || !piece || piece->parent()) return found;
    const FurnitureBox shape(*piece);
    for (const ObjectRef& other : main->kagu) {
        if (!other || other == piece || other->parent()) continue;
        // The foot of the other piece, in this one's space. If this origin is at 0.47 and the top
        // at 1.0, `high.y` is 0.53; a piece on it has its origin at 1.47, so its foot is at 1.0,
        // or 0.53 in here, and matches.
        const vec3 foot = piece->toLocal(other->position() - vec3(0, middleOf(other), 0));
        if (std::abs(foot.y - shape.high.y) < 0.05f && foot.x > shape.low.x && foot.x < shape.high.x &&
            foot.z > shape.low.z && foot.z < shape.high.z)
            found.push_back(other);
    }
    return found;
}

/// Lowers pieces to the ground or to whatever is below, after the piece under them has gone.
void comeDown(const std::vector<ObjectRef>& pieces) {
    for (const ObjectRef& piece : pieces) {
        // Has to come before the piece sinks, as the ones on top no longer touch it afterwards.
        const std::vector<ObjectRef> above = standingOn(piece);
        const vec3 at = piece->position();
        const float up = middleOf(piece);
        // The search starts only 0.1 above the feet, so the piece doesn't climb onto something
        // higher. Without any ground it keeps its height, but is settled all the same.
        if (const auto ground = groundFor(*piece, FurnitureBox(*piece), at, at.y - up, 0.1f))
            piece->setPosition({at.x, *ground + up, at.z});
        settle(piece);
        if (Ref<Main> main = gameManager()) main->updateKagu(piece);
        // The pieces above look for ground last, because they need this one at its new height.
        comeDown(above);
    }
}
}  // namespace

bool carriesFurniture(const Character& who) { return isFurniture(who.holdItem) || isCalled(who.holdItem, {"Chair"}); }

namespace {
/// Where a hand holds a big piece: in front of the belly, in the carrier's space.
vec3 handAhead(float side) { return {0.22f * side, 0.85f, 0.36f}; }

/// The point of a piece that is nearest to the hand.
vec3 gripOn(const Object& piece, vec3 hand) {
    // Without a mesh the hand itself is returned, which makes the correction in `carryFurniture`
    // zero.
    const Ref<Renderer> seen = piece.getBelow<Renderer>();
    if (!seen || !seen->mesh()) return hand;
    return seen->object().toWorld(nearestOn(*seen->mesh(), seen->object().toLocal(hand)));
}
}  // namespace

void carryFurniture(Character& who, const ObjectRef& piece) {
    const bool faces = isFurniture(piece) && !isRoom(*piece);  // turned to its carrier
    const std::vector<ObjectRef> load = standingOn(piece);
    letGo(who);
    pickUp(piece);
    piece->setParent(who.object());
    const FurnitureBox shape(*piece);
    // Distance from the origin to the side next to the carrier: the front if the piece is turned
    // by 180 degrees, else the back. With 0.4 it is carried 0.7 ahead, with 0.2 at the minimum of
    // 0.604.
    const float front = faces ? shape.high.z : -shape.low.z;
    vec3 at(0, isFurniture(piece) ? 0.5f : 0, carriedAhead(front));
    const quat turn = yaw(faces ? 180 : 0);
    // This first pose lets `gripOn` measure the piece where it would hang; the corrected pose
    // follows below.
    piece->setLocalPose(at, turn);
    if (!isRoom(*piece)) {  // low pieces are raised to the hands, up to the chin; thin ones come nearer
        constexpr float chin = 1.25f, belly = 0.2f;
        const vec3 hand = handAhead(1), by = hand - who.object().toLocal(gripOn(*piece, who.object().toWorld(hand)));
        // Only upwards. With the top at 0.73 there is 0.52 left below the chin; a piece that
        // already reaches higher isn't raised.
        at.y += std::clamp(by.y, 0.f, std::max(0.f, chin - at.y - shape.high.y));
        // Only towards the carrier, until the near side is 0.2 away. With `front` 0.05 the piece
        // starts at 0.604 and can come nearer by 0.354.
        at.z += std::clamp(by.z, std::min(0.f, belly + front - at.z), 0.f);
        piece->setLocalPose(at, turn);
    }
    who.holdItem = piece;
    who.isItemHave = itemCode(piece->name().text());
    // By now the piece belongs to the carrier, and `groundFor` skips what a person holds. Any
    // earlier, the load would find the same top again.
    comeDown(load);
}

void holdFurniture(const Character& who) {
    constexpr float palm = 0.09f, apart = 0.15f;  // metres from the wrist; on a pole, one hand is above the other
    const Object& body = who.object();
    vec3 grips[2];
    for (int side : {0, 1}) grips[side] = gripOn(*who.holdItem, body.toWorld(handAhead(side ? 1 : -1)));
    // Both hands found nearly the same point, so the left one looks again from 0.15 higher.
    if (glm::distance(grips[0], grips[1]) < apart) grips[0] = gripOn(*who.holdItem, grips[0] + vec3(0, apart, 0));
    for (int side : {0, 1}) {
        const vec3 shoulder = body.toWorld({side ? 0.17f : -0.17f, 1.2f, 0});
        who.anim->reach(side ? Limb::rightHand : Limb::leftHand,
                        grips[side] + normalized(shoulder - grips[side]) * (palm * sizeOf(who)));
    }
}

bool canPutFurnitureDown(const ObjectRef& piece) { return hasPlace(piece); }

void putFurnitureDown(const ObjectRef& piece) {
    const ObjectRef carrier = piece->parent();
    // Needs the parent, so it comes before `setParent`: without a carrier only the piece's own
    // spot would be left.
    const FurniturePlace place = placeFor(piece);
    piece->setParent(nullptr);
    piece->setPose(place.at, yaw(place.turn));
    settle(piece);
    if (!isFurniture(piece)) return;
    if (Ref<Character> who = carrier ? carrier->get<Character>() : nullptr; who && who->cc) who->cc->rest();
    if (Ref<Main> main = gameManager()) main->updateKagu(piece);
}

void noteCarriedFurniture(Main& main) {
    for (size_t no = 0; no < std::min(main.kagu.size(), size_t(furnitureLimit)); no++) {
        const ObjectRef piece = main.kagu[no];
        if (!piece || !piece->parent()) continue;
        const FurniturePlace place = placeFor(piece);
        // Changes `env1` only. The piece stays in the carrier's arms, and `envSave` isn't called
        // here.
        setRecord(main.env1, no, place.at, place.turn);
    }
}

void Main::addKagu(ObjectRef ob) {
    if (!isFurniture(ob)) return;
    ob->get<Kagu>()->no = unrecorded;
    // Takes the first empty slot. If all are in use, the piece stays in the scene with `no` at -1
    // and isn't recorded.
    for (size_t no = 0; no < furnitureLimit; no++)
        if (env1.kaguList[no].empty()) {
            env1.kaguList[no] = ob->name();
            record(env1, no, *ob);
            ob->get<Kagu>()->no = int(no);
            kagu[no] = ob;
            MovableKaguCount++;
            if (isGold(*ob)) goldSinceSave.push_back(no);
            break;
        }
    envSave();
}

void Main::updateKagu(ObjectRef ob) {
    const int no = recordOf(*this, ob);
    // Chairs and pieces without a slot may be passed as well; nothing is saved for them.
    if (no == unrecorded) return;
    record(env1, size_t(no), *ob);
    envSave();
}

void Main::deleteKagu(ObjectRef ob) {
    if (!isFurniture(ob)) return;
    const int no = recordOf(*this, ob);
    const std::vector<ObjectRef> load = standingOn(ob);
    // `Kagu` doesn't remove its obstacles when it is destroyed, so they have to go first.
    pickUp(ob);
    ::destroy(ob);
    comeDown(load);
    if (no == unrecorded) return;
    const size_t slot = size_t(no);
    // `std::erase` removes the slot and also tells whether it was listed. A listed gold piece just
    // leaves the list; for another one the recorded pose is kept in `cashedSinceSave`. This needs
    // the name, which is cleared next.
    if (env1.kaguList[slot] == goldPiece && !std::erase(goldSinceSave, slot))
        cashedSinceSave.push_back({env1.kaguX[slot], env1.kaguY[slot], env1.kaguZ[slot], env1.kaguAngY[slot]});
    env1.kaguList[slot].clear();
    kagu[size_t(no)] = nullptr;
    MovableKaguCount--;
    envSave();
}

void Main::loadKagu() {
    for (size_t no = 0; no < furnitureLimit; no++) {
        const std::string& name = env1.kaguList[no];
        // A name without a model is skipped, but keeps its slot and its record.
        if (name.empty() || !modelExists("kagu/" + name)) continue;
        const ObjectRef piece =
            create("kagu/" + name, vec3(env1.kaguX[no], env1.kaguY[no], env1.kaguZ[no]), yaw(env1.kaguAngY[no]));
        piece->getOrAdd<Kagu>()->no = int(no);
        kagu[no] = piece;
        settle(piece);
    }
}

namespace {
void clearSeat(const Object& piece) {
    if (Ref<Character> sitter = person(whoHas(piece))) {
        sitter->seat.giveBack();
        sitter->standUp();
        sitter->newGoal();
    }
}

bool reachesStreet(const Object& piece) {
    const FurnitureBox shape(piece);
    // One corner on the road is enough. The middle of the piece isn't tested.
    for (float x : {shape.low.x, shape.high.x})
        for (float z : {shape.low.z, shape.high.z})
            if (isOnRoad(piece.toWorld({x, 0, z}))) return true;
    return false;
}

void StandsInStreet::tellTraffic() {
    const FurnitureBox shape(object());
    size_ = {shape.size().z / 2, shape.size().x / 2};
    RoadUser& me = roadUser(*this, size_);
    me.at = object().toWorld(shape.centre());
    me.ahead = object().forward();
}

void StandsInStreet::onFrame() {
    const ObjectRef piece(object());
    const vec3 step = pushedAside(roadUser(*this, size_));
    // A piece at rest ends here. After a push one more frame goes on, to finish the move.
    if (step == vec3(0) && !moves_) return;
    std::vector<ObjectRef> moved = standingOn(piece);
    moved.push_back(piece);
    // A piece that the player is using isn't pushed; a move under way is then finished below.
    if (step != vec3(0) && whoHas(*piece) != Character::playerNo) {
        clearSeat(*piece);
        for (const ObjectRef& one : moved) one->setPosition(one->position() + step);
        tellTraffic();
        moves_ = true;
    } else if (std::exchange(moves_, false)) {
        // Obstacles and records are renewed only now, because doing so in each frame of a push
        // would save every time.
        for (const ObjectRef& one : moved) {
            settle(one);
            if (Ref<Main> main = gameManager()) main->updateKagu(one);
        }
    }
}
}  // namespace

void Main::arrangeKagu() {
    for (size_t no = 0; no < furnitureLimit; no++) {
        const ObjectRef piece = kagu[no];
        if (!piece || env1.kaguList[no].empty() || piece->parent()) continue;  // somebody carries it
        clearSeat(*piece);
        // Rows of ten, 2 apart. Slot 0 goes to x -16, z 8; slot 23 to x -10, z 4.
        piece->setPose({float(no % 10) * 2 - 16, 0.56f, 8 - float(no / 10) * 2}, quat(1, 0, 0, 0));
        settle(piece);
        record(env1, no, *piece);
    }
}
