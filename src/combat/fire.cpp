#include "combat/fire.h"

#include "character/everybody.h"
#include "character/unobserved.h"
#include "combat/afflictions.h"
#include "combat/bodies.h"
#include "combat/shots.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"

namespace {
ComponentType<fire> component("fire");

constexpr float burns = 60, youth = 90, reach = 0.45f;

/// The surface below this point: the ground, or a thing on it.
Hit groundBelow(vec3 at) {
    constexpr float above = 0.7f, below = 1.6f, steep = 0.7f;
    const Hit ground = castRay(at + vec3(0, above, 0), {0, -1, 0}, above + below, seesStandard);
    constexpr float sea = -0.7f;
    return ground && ground.normal.y > steep && ground.point.y > sea ? ground : Hit{};
}

/// True if the person's way leads through this place.
bool headsFor(const Character& who, vec3 at) {
    constexpr float wide = 0.8f;
    const vec3 from = who.object().position(), way = who.NextPos - from;
    const float share = std::clamp(glm::dot(at - from, way) / std::max(glm::dot(way, way), 0.01f), 0.f, 1.f);
    return !who.isGoal && !who.isBus && flatDistance(from + way * share, at) < wide;
}

void goRound(Character& who) {
    if (!who.goal) who.goalPos -= who.goalBias;  // `calcPath` adds it again
    who.calcPath();
}

ObjectRef lightAt(vec3 at, double since) {
    Ref<Main> main = gameManager();
    const Hit ground = groundBelow(at);
    if (!main || main->FireCount >= fire::maxCount || !ground) return nullptr;
    const ObjectRef flame = create("fire", ground.point, yaw(randomFloat(0, 360)));
    flame->getOrAdd<fire>()->lit = since;
    nav::addObstacle(ground.point + vec3(0, 0.8f, 0), vec3(1, 1.6f, 1), 0, burns);
    return flame;
}
}  // namespace

bool lightFire(vec3 at) { return bool(lightAt(at, timeNow())); }

void putOutFires(vec3 at, float around) {
    for (const Ref<fire>& one : everyOf<fire>())
        if (flatDistance(one->object().position(), at) < around) one->object().destroy();
    for (const Ref<Projectile>& one : everyOf<Projectile>())
        if (one->kind == &shot::flame && flatDistance(one->object().position(), at) < around) one->object().destroy();
}

void fire::onCreate() {
    if (Ref<Main> main = gameManager()) main->FireCount++;
}
void fire::onDestroy() {
    if (Ref<Main> main = gameManager()) main->FireCount--;
}

void fire::onFrame() {
    if (isPaused()) return;
    timer += frameTime;
    timer2 += frameTime;
    if (timer >= burns) return object().destroy();
    touchPeople();
    constexpr float pause = 5;
    if (!flag || timer2 < pause) return;
    timer2 = 0;
    flag = timeNow() - lit < youth && !spread();
}

bool fire::spread() {
    const vec3 here = object().position() + vec3(0, 0.3f, 0);
    const vec3 aside = yaw(randomFloat(0, 360)) * vec3(0, 0, 1);
    return !castRay(here, aside, 1 + reach, seesStandard) && lightAt(here + aside, lit);
}

void fire::touchPeople() {
    const vec3 here = object().position();
    for (Character& who : everybody()) {
        const vec3 feet = who.object().position();
        const float size = std::max(who.titan, 1.f), away = flatDistance(feet, here), near = 5;
        if (away > near * size || feet.y > here.y + 1 || feet.y + 1.6f * size < here.y) continue;
        if (away > reach * size) {
            const bool looks = takesTurn(who, 15);
            if (looks && !isPlayer(who) && headsFor(who, here)) goRound(who);
        } else if (!who.isMobile && (!who.freeze || isPetrified(who))) {
            touchWithFire(who, -1, normalized(feet - here));
        }
    }
}
