#include "world/in_the_way.h"

#include <algorithm>
#include <utility>

#include "character/character.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
/// True if people still get past the thing: the free ground round it has to be connected. In a doorway or a gate it
/// isn't.
bool leavesWay(const Object& thing, const Collider& body) {
    constexpr float beside = 0.5f;
    constexpr int each = 6;  // samples along each side
    const vec3 half(body.size.x / 2 + beside, 0, body.size.z / 2 + beside), middle(body.centre.x, 0, body.centre.z);
    const vec3 corners[] = {{-1, 0, -1}, {1, 0, -1}, {1, 0, 1}, {-1, 0, 1}, {-1, 0, -1}};
    std::vector<bool> isFree;
    for (int side = 0; side < 4; side++)
        for (int i = 0; i < each; i++) {
            const vec3 way = glm::mix(corners[side], corners[side + 1], float(i) / each) * half;
            const vec3 place = thing.toWorld(middle + way);
            vec3 found;
            isFree.push_back(nav::nearest(place, 0.4f, found) && flatDistance(found, place) < 0.1f);
        }
    int gaps = 0;
    for (size_t i = 0; i < isFree.size(); i++) gaps += isFree[i] && !isFree[(i + 1) % isFree.size()];
    return gaps < 2 && std::find(isFree.begin(), isFree.end(), true) != isFree.end();
}
}  // namespace

void InTheWay::open() {
    isSettled_ = false;
    for (int one : std::exchange(obstacles_, {})) nav::removeObstacle(one);
}

void InTheWay::close() {
    // Only one obstacle closes at a time: two that close together could block the way, each unaware of the other.
    constexpr float heeded = 0.5f, near = 10;
    static double closedAt = -1;
    static vec3 closed(0);
    if (std::abs(timeNow() - closedAt) < heeded && glm::distance(closed, at_) < near) return;
    closedAt = timeNow(), closed = at_;
    isSettled_ = true;
    const Ref<Collider> body = object().get<Collider>();
    if (!body || !leavesWay(object(), *body)) return;
    constexpr vec3 thick(0.3f);  // thinner obstacles leave no hole in the navigation mesh
    for (const Ref<Collider>& part : object().getAllBelow<Collider>())
        if (!part->object().getAbove<Character>())  // not the driver
            obstacles_.push_back(
                nav::addObstacle(part->object().toWorld(part->centre), glm::max(part->size, thick), turn_));
}

float InTheWay::awayFrom(vec3 place) const {
    const Ref<Collider> body = object().get<Collider>();
    if (!body) return glm::distance(place, object().position());
    const vec3 half = body->size / 2.f, at = object().toLocal(place);
    return flatDistance(at, glm::clamp(at, body->centre - half, body->centre + half));
}

void InTheWay::onFrame() {
    constexpr float often = 0.15f, moved = 0.2f, turned = 5, stands = 1;
    doze(often);
    const vec3 at = object().position();
    const float turn = yawOf(object().forward());
    const ObjectRef holder = object().parent();
    const bool isCarried = holder && holder->getAbove<Character>();
    if (isCarried || glm::distance(at, at_) >= moved || std::abs(angleBetween(turn, turn_)) >= turned) {
        open();
        at_ = at, turn_ = turn, since_ = timeNow();
    } else if (!isSettled_ && timeNow() - since_ >= stands) {
        close();
    }
}
