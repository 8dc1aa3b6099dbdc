/*
 * Sends a person down a water slide on a ring moved by physics. `slideDown` makes the ring, gives
 * it a `Float`, straps the rider in and pushes it off. From then on `Float` leans the rider and
 * ends the ride: under water, when time runs out or when the rider is gone. `isSlideFree` finds
 * rings near the top by their `Float`.
 */
#include "world/rides/water_slide.h"

#include <cmath>

#include "character/character.h"
#include "character/everybody.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "ui/texts.h"
#include "world/rides/rides.h"

namespace {
constexpr float splash = -0.7f;     ///< below the surface
constexpr vec3 seat(0, -0.08f, 0);  ///< offset of the rider in the ring

class Float final : public Component {
public:
    Ref<Character> rider;
    float left = 60, lean = 0;
    float stuck = 0;  ///< seconds without movement
    void onFrame() override;
};

void Float::onFrame() {
    const bool rides = rider && carrierOf(*rider) == object();
    left -= frameTime;
    constexpr float slow = 0.3f, patience = 4;
    // A frame at 0.3 m/s or more starts the count again. Riders other than the player wait for
    // `left` to run out.
    stuck = glm::length(object().get<Body>()->velocity()) < slow ? stuck + frameTime : 0;
    if (stuck > patience && rider && isPlayer(*rider)) left = 0;  // the player can't do anything while stuck
    if (rides && left > 0 && object().position().y > splash) {
        // Leans back as steeply as the chute goes down.
        const vec3 way = object().get<Body>()->velocity();
        // The forward speed counts as at least 0.5, so a ring that hardly moves gives no wild
        // angles. With 4 forwards and 1 down, this is 14 degrees.
        const float down = glm::degrees(std::atan2(-way.y, std::max(0.5f, glm::length(vec2(way.x, way.z)))));
        lean = blend(lean, std::clamp(down, 0.f, 22.f), 5 * frameTime);
        const quat turn = euler(lean, 0, 0);
        return rider->object().setLocalPose(turn * seat, turn);
    }
    if (!rides) return object().destroy();
    // Time left means that the ride ended in the water.
    if (left > 0) {
        rider->playSound(Main::se43);
        rider->showTalkText(words("楽しい", "It's fun."));
    }
    getOff(*rider);
    object().destroy();
    // Puts a rider who is still on the chute down on the ground.
    vec3 ground = rider->object().position();
    if (ground.y > 0.5f && nav::nearest({ground.x, 0, ground.z}, 4, ground)) rider->object().setPosition(ground);
}
}  // namespace

bool isSlideFree(vec3 top) {
    for (const Ref<Collider>& thing : touchingSphere(top, 2, seesItems))
        if (thing->object().get<Float>()) return false;
    return true;
}

void slideDown(Character& who, vec3 top) {
    const ObjectRef ring = create("SlideBody", top + vec3(0, 0.3f, 0), yaw(90));
    const Ref<Body> body = ring->get<Body>();
    if (!body) return;
    // `onFrame` destroys a ring that doesn't carry its rider, so `strapIn` must follow before the
    // next frame.
    ring->add<Float>()->rider = &who;
    strapIn(who, ring, seat, quat(1, 0, 0, 0), false);
    takePose(who, "Pose9");
    body->push({who.sex ? 5 : 4, 0, 0});
}
