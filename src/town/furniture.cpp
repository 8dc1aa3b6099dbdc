#include "town/furniture.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "town/goods.h"
#include "world/doors.h"
#include "world/seats.h"

namespace {
constexpr int unrecorded = -1;

bool isSeat(const Object& piece) { return piece.name().startsWith("kaguChair"); }

void setTriggers(const ObjectRef& piece, bool on) {
    for (Ref<Collider> part : piece->getAllBelow<Collider>(true)) part->setTrigger(on);
}

/// In nobody's way any more.
void pickUp(const ObjectRef& piece) {
    setTriggers(piece, true);
    if (Ref<Kagu> mark = piece->get<Kagu>())
        for (int one : std::exchange(mark->obstacles, {})) nav::removeObstacle(one);
}

/// Chairs let people through; they walk round the rest.
void settle(const ObjectRef& piece) {
    pickUp(piece);
    if (isSeat(*piece)) return;
    setTriggers(piece, false);
    const Ref<Kagu> mark = piece->getOrAdd<Kagu>();
    for (const Ref<Collider>& shape : piece->getAllBelow<Collider>(true))
        if (!shape->object().get<HutDoor>())  // which sees to itself
            mark->obstacles.push_back(
                nav::addObstacle(shape->object().toWorld(shape->centre), shape->size, piece->angles().y));
}

/// Its place in the saved list; none for a piece that found no room there.
int recordOf(const Main& main, const ObjectRef& piece) {
    Ref<Kagu> mark = piece ? piece->get<Kagu>() : nullptr;
    const bool known = mark && mark->no >= 0 && mark->no < furnitureLimit && main.kagu[size_t(mark->no)] == piece;
    return known ? mark->no : unrecorded;
}

void record(EnvData& env, size_t no, const Object& piece) {
    const vec3 at = piece.position();
    env.kaguX[no] = at.x, env.kaguY[no] = at.y, env.kaguZ[no] = at.z;
    env.kaguAngY[no] = piece.angles().y;
}
}  // namespace

bool isGold(const Object& piece) { return piece.name() == "kagu8"; }
bool isFurniture(const ObjectRef& thing) { return thing && thing->get<Kagu>() && thing->name() != "item"; }

void carryFurniture(Character& who, const ObjectRef& piece) {
    pickUp(piece);
    piece->setParent(who.object());
    piece->setLocalPose({0, isFurniture(piece) ? 0.5f : 0, 0.604f}, quat(1, 0, 0, 0));
    who.holdItem = piece;
    who.isItemHave = itemCode(piece->name().text());
}

namespace {
/// What is carried reaches into walls. It is put down before them, and whoever carried it steps back.
void keepOffWall(const ObjectRef& piece) {
    const ObjectRef carrier = piece->parent();
    const Ref<Collider> shape = piece->get<Collider>();
    if (!carrier || !carrier->get<Character>() || !shape) return;
    constexpr float probe = 0.1f;
    const vec3 feet = carrier->position(), ahead = carrier->forward();
    const float reach = flatDistance(feet, piece->toWorld(shape->centre)) + shape->size.z / 2;
    const Hit wall = castSphere(feet + vec3(0, 0.6f, 0), ahead, probe, reach, seesStandard);
    if (!wall || wall.distance + probe >= reach) return;
    const vec3 back = ahead * (wall.distance + probe - reach - 0.02f);
    piece->setPosition(piece->position() + back);
    carrier->setPosition(nav::walkStraight(feet, feet + back));
}
}  // namespace

void putFurnitureDown(const ObjectRef& piece) {
    keepOffWall(piece);
    piece->setParent(nullptr);
    piece->setRotation(yaw(piece->angles().y));
    const float feet = isFurniture(piece) ? 0.47f : 0;  // furniture is measured from its middle
    if (Hit floor = castRay(piece->position() + vec3(0, 0.5f, 0), {0, -1, 0}, 50))
        piece->setPosition(floor.point + vec3(0, feet, 0));
    if (!isFurniture(piece)) return setTriggers(piece, false);
    settle(piece);
    if (Ref<Main> main = gameManager()) main->updateKagu(piece);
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
    pickUp(ob);
    ::destroy(ob);
    if (no == unrecorded) return;
    env1.kaguList[size_t(no)].clear();
    std::erase(goldSinceSave, size_t(no));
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

void Main::arrangeKagu() {
    for (size_t no = 0; no < furnitureLimit; no++) {
        const ObjectRef piece = kagu[no];
        if (!piece || env1.kaguList[no].empty() || piece->parent()) continue;  // somebody carries it
        if (Ref<Character> sitter = person(whoHas(*piece))) {
            sitter->seat.giveBack();
            sitter->standUp();
            sitter->newGoal();
        }
        piece->setPose({float(no % 10) * 2 - 16, 0.56f, 8 - float(no / 10) * 2}, quat(1, 0, 0, 0));
        settle(piece);
        record(env1, no, *piece);
    }
}
