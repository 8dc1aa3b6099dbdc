// Animals off the beach. They swim only while the player is near the sea.
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/base/random.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "world/animals/animals.h"
#include "world/sea.h"

namespace {
ComponentType<fish> type("Fish");

constexpr float surface = -0.8f, deepest = -1.5f;

float paceOf(Name kind) {
    if (kind == "Orca") return 1.3f;
    return kind == "Turtle" ? 1.f : 1.5f;
}
}  // namespace

void fish::onStart() { speed = paceOf(object().name()); }

void fish::onFrame() {
    Ref<Character> player = person(Character::playerNo);
    // Doesn't move while somebody holds it, or on a plate.
    if (!player || isPaused() || player->object().position().z > seaInSight || object().parent()) return;
    const vec3 at = object().position();
    if (at.y > surface + 0.001f || at.z > seaInSight) return;
    if (Ref<Body> body = object().get<Body>(); body && !body->kinematic) {  // thrown back
        body->setKinematic(true);
        object().setRotation(yaw(object().angles().y));
        trail.stop();
    }
    if (!trail.ended()) return trail.follow(object(), speed, true);
    if ((timer -= frameTime) > 0) return;
    timer = chance(0.1f) ? randomFloat(0.3f, 1.3f) : 0.3f;
    vec3 goal = at + vec3(randomFloat(-15, 15), randomFloat(-0.5f, 0.5f), randomFloat(-15, 15));
    // The limits of the water where the animals were placed, so that they don't wander off over the weeks.
    goal = glm::clamp(goal, vec3(-200, deepest, -478), vec3(50, surface, seaBegins));
    if (!lineBlocked(at, goal, seesStandard)) trail.straight(goal);
}
