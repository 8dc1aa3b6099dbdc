#include "town/furniture.h"

#include <optional>

#include "character/bystanders.h"
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/one_of.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/render/nearest.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "town/goods.h"
#include "world/doors.h"
#include "world/rides/traffic.h"
#include "world/seats.h"

namespace {
constexpr int unrecorded = -1;
constexpr float middle = 0.47f;  ///< furniture is measured from its middle

bool isRoom(const Object& piece) { return piece.name() == "kagu9"; }

void setTriggers(const ObjectRef& piece, bool on) {
    for (Ref<Collider> part : piece->getAllBelow<Collider>(true)) part->setTrigger(on);
}

/// On the floor of the town: cars wait for it, and then push it to the kerb.
class StandsInStreet final : public Component {
public:
    void tellTraffic();
    void onFrame() override;
    void onDestroy() override { leaveRoad(*this); }

private:
    RoadUser::Size size_{};
    bool moves_ = false;
};

bool reachesStreet(const Object& piece);

void removeObstacles(const Object& piece) {
    if (Ref<Kagu> mark = piece.get<Kagu>())
        for (int one : std::exchange(mark->obstacles, {})) nav::removeObstacle(one);
}

/// In nobody's way any more.
void pickUp(const ObjectRef& piece) {
    setTriggers(piece, true);
    removeObstacles(*piece);
    if (Ref<StandsInStreet> mark = piece->get<StandsInStreet>()) piece->remove(mark);
}

vec3 sizeOf(const Collider& shape) {
    return shape.shape == Collider::Shape::box ? shape.size : vec3(2 * shape.size.x, shape.size.y, 2 * shape.size.x);
}

/// People walk round it, and cars know of it.
void settle(const ObjectRef& piece) {
    removeObstacles(*piece);
    setTriggers(piece, false);
    constexpr float step = 0.3f;
    const bool isOnFloor = std::abs(piece->position().y - (isFurniture(piece) ? middle : 0)) < step;
    if (isOnFloor && reachesStreet(*piece)) piece->getOrAdd<StandsInStreet>();
    if (Ref<StandsInStreet> mark = piece->get<StandsInStreet>()) mark->tellTraffic();  // also that it stood there
    if (!isFurniture(piece)) return;
    constexpr vec3 thick(0.3f);  // thinner walls fall through the walking mesh
    const Ref<Kagu> mark = piece->getOrAdd<Kagu>();
    for (const Ref<Collider>& shape : piece->getAllBelow<Collider>(true))
        if (shape->object().layer() == Layer::item && !shape->object().get<HutDoor>())  // which sees to itself
            mark->obstacles.push_back(nav::addObstacle(shape->object().toWorld(shape->centre),
                                                       glm::max(sizeOf(*shape), thick), piece->angles().y));
}

/// Its place in the saved list; none for a piece that found no room there.
int recordOf(const Main& main, const ObjectRef& piece) {
    Ref<Kagu> mark = piece ? piece->get<Kagu>() : nullptr;
    const bool known = mark && mark->no >= 0 && mark->no < furnitureLimit && main.kagu[size_t(mark->no)] == piece;
    return known ? mark->no : unrecorded;
}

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
/// The upright box round a piece, in its own space.
struct Extent {
    vec3 low{1e9f}, high{-1e9f};
    explicit Extent(const Object& piece) {
        for (const Ref<Collider>& shape : piece.getAllBelow<Collider>(true)) {
            const vec3 at = piece.toLocal(shape->object().toWorld(shape->centre)), half = sizeOf(*shape) / 2.f;
            low = glm::min(low, at - half), high = glm::max(high, at + half);
        }
        if (low.x > high.x) low = high = vec3(0);
    }
    vec3 size() const { return high - low; }
    vec3 centre() const { return (low + high) / 2.f; }
};

struct Place {
    vec3 at;
    float turn;
    vec3 toLocal(vec3 point) const { return glm::inverse(yaw(turn)) * (point - at); }
};

/// Stands by itself: not what falls, lies about or is held.
bool stands(const Collider& shape, const Object& piece) {
    const Object& thing = shape.object();
    const Ref<Body> body = thing.getAbove<Body>();
    return !thing.isBelow(piece) && !thing.getAbove<Character>() && !(body && !body->kinematic);
}

/// Lamp, plant, aquarium and cup also stand on tables and chests.
bool isSmall(const Object& piece) { return isOneOf(piece.name(), {"kagu3", "kagu4", "kagu7", goldPiece}); }

/// What it would stand on: the floor, or a top that is broad enough for it.
std::optional<float> groundFor(const Object& piece, const Extent& shape, vec3 at, float feet, float highest = 1.3f) {
    constexpr float step = 0.2f, share = 0.9f;
    for (const Hit& top : castRayThrough({at.x, feet + highest, at.z}, {0, -1, 0}, 50, seesStandard | seesItems)) {
        if (!stands(*top.collider, piece)) continue;
        const bool isBuilt = top.object->layer() == Layer::standard;
        if (top.point.y < feet + step && isBuilt) return top.point.y;
        if (!isSmall(piece) || top.collider->shape == Collider::Shape::mesh) {
            if (isBuilt) return {};  // stairs that lead on: nothing goes through them to the floor below
            continue;
        }
        const vec3 size = sizeOf(*top.collider), need = shape.size() * share;
        if (std::min(size.x, size.z) >= std::min(need.x, need.z) &&
            std::max(size.x, size.z) >= std::max(need.x, need.z))
            return top.point.y;
    }
    return {};
}

/// Not in the air on one side, as on the edge of stairs. Long pieces bridge more of a slope.
bool isLevel(const Object& piece, const Extent& shape, const Place& place, float ground) {
    constexpr float share = 0.35f, above = 0.3f;  // of its size: where it has its feet
    const vec3 middle = shape.centre(), size = shape.size();
    for (vec2 corner : {vec2(-share, -share), vec2(-share, share), vec2(share, -share), vec2(share, share)}) {
        const vec3 foot(corner.x * size.x, 0, corner.y * size.z);
        vec3 from = place.at + yaw(place.turn) * (middle + foot);
        from.y = ground + above;
        const float gap = 0.06f + 0.2f * glm::length(foot);
        const std::vector<Hit> below = castRayThrough(from, {0, -1, 0}, above + gap, seesStandard | seesItems);
        if (std::none_of(below.begin(), below.end(), [&](const Hit& one) { return stands(*one.collider, piece); }))
            return false;
    }
    return true;
}

bool hasRoom(const Object& piece, const Extent& shape, const Place& place) {
    constexpr float slack = 0.01f, unevenness = 0.12f;
    vec3 low = shape.low + vec3(slack), high = shape.high - vec3(slack);
    low.y = std::min(low.y + unevenness, high.y - slack);
    const quat turn = yaw(place.turn);
    const vec3 centre = place.at + turn * ((low + high) / 2.f);
    for (const Ref<Collider>& other : touchingBox(centre, high - low, turn, seesStandard | seesItems, false))
        if (stands(*other, piece)) return false;
    return true;
}

/// Would a wall or a board of it be in somebody? Inside a room there is space for people.
bool isInSomebody(const Object& piece, const Place& place, const Object& carrier) {
    constexpr float near = 4, body = 0.2f, height = 1.6f;
    const std::vector<Ref<Collider>> parts = piece.getAllBelow<Collider>(true);
    const auto isPartAt = [&](vec3 point) {
        const vec3 feet = place.toLocal(point);
        return std::any_of(parts.begin(), parts.end(), [&](const Ref<Collider>& part) {
            const vec3 at = piece.toLocal(part->object().toWorld(part->centre)) - feet, half = sizeOf(*part) / 2.f;
            return at.y - half.y < height && at.y + half.y > 0 && std::abs(at.x) < half.x + body &&
                   std::abs(at.z) < half.z + body;
        });
    };
    return std::any_of(Main::chcc.begin(), Main::chcc.end(), [&](const Ref<Character>& who) {
        if (!who || who->isExit || &who->object() == &carrier || who->object().parent() ||
            flatDistance(who->object().position(), place.at) > near)
            return false;
        return isPartAt(belowHips(*who)) || (who->playerHead && isPartAt(belowHead(*who)));
    });
}

/// Whoever comes through a door has to get past.
bool isInDoorway(const Object& piece, const Extent& shape, const Place& place) {
    constexpr float before = 0.6f, leaf = 1.2f, storey = 2;
    auto blocks = [&](auto&& inDoorway) {
        for (float x : {-0.45f, -0.2f, 0.f, 0.2f, 0.45f})
            for (float z : {-before, -before / 2, 0.f, before / 2, before}) {
                const vec3 way = place.toLocal(inDoorway(vec3(x, 0, z)));
                if (way.x > shape.low.x && way.x < shape.high.x && way.z > shape.low.z && way.z < shape.high.z)
                    return true;
            }
        return false;
    };
    const quat turn = yaw(place.turn);
    const vec3 centre = place.at + turn * shape.centre();
    for (const Ref<Collider>& zone : touchingBox(centre, shape.size(), turn, seesZones)) {
        const Object& door = zone->object();
        if ((door.get<DoorOpen>() || door.get<DoorOpen2>() || door.get<DoorOpen3>()) &&
            blocks([&](vec3 at) { return door.toWorld(at); }))
            return true;
    }
    // Nor is the hatch to the basement covered.
    for (const Ref<Collider>& thing : touchingBox(centre, shape.size(), turn, seesItems))
        if (thing->object().name() == "basement") return true;
    // One that stays as it is left may stand open, beside its doorway.
    for (const Ref<Collider>& thing : touchingSphere(centre, glm::length(shape.size()) / 2 + leaf, seesItems)) {
        const Ref<HutDoor> door = thing->object().get<HutDoor>();
        if (door && !door->object().isBelow(piece) && std::abs(door->object().position().y - place.at.y) < storey &&
            blocks([&](vec3 at) { return door->inDoorway(at); }))
            return true;
    }
    return false;
}

/// Can whoever puts it down stand somewhere beside it, on this side of the walls? One steps back from a bed, but not
/// through the wall of a room.
bool leavesRoom(const Object& piece, const Extent& shape, const Place& place, const Object& carrier) {
    constexpr float body = 0.26f, knee = 0.55f;
    const float reach = isRoom(piece) ? 0 : 1.2f;
    const vec3 feet = carrier.position();
    for (float far = 0; far <= reach; far += 0.15f)
        for (float turn : {180, 150, -150, 120, -120, 90, -90, 60, -60, 30, -30, 0}) {
            const vec3 to = feet + carrier.rotation() * yaw(turn) * vec3(0, 0, far), local = place.toLocal(to);
            const vec3 nearest = glm::clamp(local, shape.low, shape.high);
            if (flatDistance(local, nearest) < body) continue;
            if (far > 0 && lineBlocked(feet + vec3(0, 1, 0), to + vec3(0, 1, 0), seesStandard | seesItems)) continue;
            if (touchingSphere(to + vec3(0, knee, 0), 0.2f, seesStandard | seesItems, false).empty()) return true;
        }
    return false;
}

constexpr float arm = 0.3f;

/// How far before its carrier a piece is whose nearer side is so far from its middle.
float carriedAhead(float front) { return std::max(0.604f, front + arm); }

/// Where a piece comes to stand that is carried: before its carrier, flush with a wall that is near, on a table, and
/// in nobody's way. None where it has no room.
std::optional<Place> whereToPutDown(const ObjectRef& piece) {
    const ObjectRef carrier = piece->parent();
    if (!carrier || !carrier->get<Character>()) return {};
    const Extent shape(*piece);
    const float turned = angleBetween(carrier->angles().y, piece->angles().y), up = isFurniture(piece) ? middle : 0;
    const bool faces = std::abs(turned) > 90;
    const float front = faces ? shape.high.z : -shape.low.z, back = faces ? -shape.low.z : shape.high.z;
    const vec3 feet = carrier->position(), forward = carrier->forward();
    constexpr float gap = 0.02f, probe = 0.1f;
    const vec3 wanted = forward * carriedAhead(front);

    vec3 ahead = forward, aside(0);
    float far = glm::length(wanted);
    const Hit wall = castSphere(feet + vec3(0, 0.6f, 0), forward, probe, far + back + arm, seesStandard);
    if (const vec3 into = -normalized(vec3(wall.normal.x, 0, wall.normal.z)); wall && glm::dot(into, forward) > 0.85f) {
        ahead = into;
        aside = wanted - into * glm::dot(wanted, into);
        far = glm::dot(wall.point - feet, into) - gap - back;
    }
    const vec3 right(ahead.z, 0, -ahead.x);
    for (float nearer = 0; nearer <= 0.6f; nearer += 0.04f)
        for (float shift : {0.f, 0.1f, -0.1f, 0.2f, -0.2f, 0.3f, -0.3f, 0.45f, -0.45f, 0.6f, -0.6f}) {
            Place place{feet + aside + ahead * (far - nearer) + right * shift, yawOf(ahead) + turned};
            const std::optional<float> ground = groundFor(*piece, shape, place.at, feet.y);
            if (!ground) continue;
            place.at.y = *ground + up;
            if (hasRoom(*piece, shape, place) && isLevel(*piece, shape, place, *ground) &&
                !isInDoorway(*piece, shape, place) && leavesRoom(*piece, shape, place, *carrier) &&
                !isInSomebody(*piece, place, *carrier))
                return place;
        }
    return {};
}

/// Under whoever carries it: there at least is no wall.
Place onTheSpot(const ObjectRef& piece) {
    const ObjectRef carrier = piece->parent();
    vec3 at = carrier ? carrier->position() : piece->position();
    if (const Hit floor = castRay(at + vec3(0, 0.5f, 0), {0, -1, 0}, 50)) at = floor.point;
    return {at + vec3(0, isFurniture(piece) ? middle : 0, 0), piece->angles().y};
}

/// The pieces that stand on this one.
std::vector<ObjectRef> standingOn(const ObjectRef& piece) {
    std::vector<ObjectRef> found;
    const Ref<Main> main = gameManager();
    if (!main || !piece || piece->parent()) return found;
    const Extent shape(*piece);
    for (const ObjectRef& other : main->kagu) {
        if (!other || other == piece || other->parent()) continue;
        const vec3 foot = piece->toLocal(other->position() - vec3(0, middle, 0));
        if (std::abs(foot.y - shape.high.y) < 0.05f && foot.x > shape.low.x && foot.x < shape.high.x &&
            foot.z > shape.low.z && foot.z < shape.high.z)
            found.push_back(other);
    }
    return found;
}

/// What they stood on is gone.
void comeDown(const std::vector<ObjectRef>& pieces) {
    for (const ObjectRef& piece : pieces) {
        const std::vector<ObjectRef> above = standingOn(piece);
        const vec3 at = piece->position();
        if (const auto ground = groundFor(*piece, Extent(*piece), at, at.y - middle, 0.1f))
            piece->setPosition({at.x, *ground + middle, at.z});
        settle(piece);
        if (Ref<Main> main = gameManager()) main->updateKagu(piece);
        comeDown(above);
    }
}
}  // namespace

bool carriesFurniture(const Character& who) { return isFurniture(who.holdItem) || isCalled(who.holdItem, {"Chair"}); }

namespace {
/// Where the hands hold something big: before the belly, as seen from its carrier.
vec3 handAhead(float side) { return {0.22f * side, 0.85f, 0.36f}; }

/// The place of a piece that is nearest to that hand.
vec3 gripOn(const Object& piece, vec3 hand) {
    const Ref<Renderer> seen = piece.getBelow<Renderer>();
    if (!seen || !seen->mesh()) return hand;
    return seen->object().toWorld(nearestOn(*seen->mesh(), seen->object().toLocal(hand)));
}
}  // namespace

void carryFurniture(Character& who, const ObjectRef& piece) {
    const bool faces = isFurniture(piece) && !isRoom(*piece);  // whoever carries it
    const std::vector<ObjectRef> load = standingOn(piece);
    pickUp(piece);
    piece->setParent(who.object());
    const Extent shape(*piece);
    const float front = faces ? shape.high.z : -shape.low.z;
    vec3 at(0, isFurniture(piece) ? 0.5f : 0, carriedAhead(front));
    const quat turn = yaw(faces ? 180 : 0);
    piece->setLocalPose(at, turn);
    if (!isRoom(*piece)) {  // low pieces are lifted to the hands, but not before the eyes, and thin ones come nearer
        constexpr float chin = 1.25f, belly = 0.2f;
        const vec3 hand = handAhead(1), by = hand - who.object().toLocal(gripOn(*piece, who.object().toWorld(hand)));
        at.y += std::clamp(by.y, 0.f, std::max(0.f, chin - at.y - shape.high.y));
        at.z += std::clamp(by.z, std::min(0.f, belly + front - at.z), 0.f);
        piece->setLocalPose(at, turn);
    }
    who.holdItem = piece;
    who.isItemHave = itemCode(piece->name().text());
    comeDown(load);
}

void holdFurniture(const Character& who) {
    constexpr float palm = 0.09f, apart = 0.15f;  // from the wrist; on a pole one hand is above the other
    const Object& body = who.object();
    vec3 grips[2];
    for (int side : {0, 1}) grips[side] = gripOn(*who.holdItem, body.toWorld(handAhead(side ? 1 : -1)));
    if (glm::distance(grips[0], grips[1]) < apart) grips[0] = gripOn(*who.holdItem, grips[0] + vec3(0, apart, 0));
    for (int side : {0, 1}) {
        const vec3 shoulder = body.toWorld({side ? 0.17f : -0.17f, 1.2f, 0});
        who.anim->reach(side ? Limb::rightHand : Limb::leftHand,
                        grips[side] + normalized(shoulder - grips[side]) * (palm * who.titan));
    }
}

bool canPutFurnitureDown(const ObjectRef& piece) { return bool(whereToPutDown(piece)); }

void putFurnitureDown(const ObjectRef& piece) {
    const ObjectRef carrier = piece->parent();
    const Place place = whereToPutDown(piece).value_or(onTheSpot(piece));
    piece->setParent(nullptr);
    piece->setPose(place.at, yaw(place.turn));
    settle(piece);
    if (!isFurniture(piece)) return;
    if (Ref<Character> who = carrier ? carrier->get<Character>() : nullptr; who && who->cc) who->cc->rest();
    if (Ref<Main> main = gameManager()) main->updateKagu(piece);
}

std::vector<ObjectRef> furnitureRound(vec3 eye) {
    constexpr float leaves = 1.1f, nearest = 0.5f;  // a plant is broader than its stem
    std::vector<ObjectRef> found;
    for (const Ref<Collider>& shape : touchingSphere(eye, leaves, seesItems)) {
        Object& piece = shape->object();
        const Ref<Renderer> seen = piece.get<Renderer>();
        if (!piece.get<Kagu>() || !seen || !seen->mesh()) continue;
        if (piece.getAllBelow<Collider>(true).size() > 1) continue;  // a room is there to be in
        const vec3 low = seen->mesh()->low, high = seen->mesh()->high;
        const vec3 at = piece.toLocal(eye), inside = glm::clamp(at, low - nearest, high + nearest);
        if (at == inside) found.push_back(ObjectRef(piece));
    }
    return found;
}

void noteCarriedFurniture(Main& main) {
    for (size_t no = 0; no < std::min(main.kagu.size(), size_t(furnitureLimit)); no++) {
        const ObjectRef piece = main.kagu[no];
        if (!piece || !piece->parent()) continue;
        const Place place = whereToPutDown(piece).value_or(onTheSpot(piece));
        setRecord(main.env1, no, place.at, place.turn);
    }
}

void Main::addKagu(ObjectRef ob) {
    if (!isFurniture(ob)) return;
    ob->get<Kagu>()->no = unrecorded;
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
    if (no == unrecorded) return;
    record(env1, size_t(no), *ob);
    envSave();
}

void Main::deleteKagu(ObjectRef ob) {
    if (!isFurniture(ob)) return;
    const int no = recordOf(*this, ob);
    const std::vector<ObjectRef> load = standingOn(ob);
    pickUp(ob);
    ::destroy(ob);
    comeDown(load);
    if (no == unrecorded) return;
    const size_t slot = size_t(no);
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
    const Extent shape(piece);
    for (float x : {shape.low.x, shape.high.x})
        for (float z : {shape.low.z, shape.high.z})
            if (isOnStreet(piece.toWorld({x, 0, z}))) return true;
    return false;
}

void StandsInStreet::tellTraffic() {
    const Extent shape(object());
    size_ = {shape.size().z / 2, shape.size().x / 2};
    RoadUser& me = roadUser(*this, size_);
    me.at = object().toWorld(shape.centre());
    me.ahead = object().forward();
}

void StandsInStreet::onFrame() {
    const ObjectRef piece(object());
    const vec3 inwards = pushedAside(roadUser(*this, size_));
    if (inwards == vec3(0) && !moves_) return;
    std::vector<ObjectRef> moved = standingOn(piece);
    moved.push_back(piece);
    if (inwards != vec3(0) && whoHas(*piece) != Character::playerNo) {
        constexpr float pace = 1.2f;
        clearSeat(*piece);
        for (const ObjectRef& one : moved) one->setPosition(one->position() - inwards * (pace * frameTime));
        tellTraffic();
        moves_ = true;
    } else if (std::exchange(moves_, false)) {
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
        piece->setPose({float(no % 10) * 2 - 16, 0.56f, 8 - float(no / 10) * 2}, quat(1, 0, 0, 0));
        settle(piece);
        record(env1, no, *piece);
    }
}
