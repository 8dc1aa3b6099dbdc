// Driving: vehicles go where the left stick points, as seen by the camera. In first person the stick turns them like a
// steering wheel.
#include "character/character.h"
#include "character/water.h"
#include "combat/blows.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/sound/sound.h"
#include "player/steering.h"
#include "world/rides/vehicles.h"

namespace {
constexpr float sink = 1, fall = 4;   ///< downward speed in metres a second, on the ground and in the air
constexpr float waterLine = -0.514f;  ///< height at which the boat floats
constexpr int strokes = 6;            ///< the boat moves several times in each frame, because the sea is large

bool pushes(const Character& driver) { return driver.ax != 0 || driver.ay != 0; }

void turnWheel(Character& driver, float stick) {
    if (stick == 0) return;
    driver.Mobile->setRotation(yaw(driver.cameraRotateSpeed * stick * frameTime) * driver.Mobile->rotation());
}

void turnTo(Character& driver, const quat& wish) {
    driver.Mobile->setRotation(blend(driver.Mobile->rotation(), wish, 10 * frameTime));
}

void steer(Character& driver, const Vehicle& row) {
    const bool gyroscope = Main::vr == Main::gogglesView;
    if (gyroscope && driver.ax2 != 0) turnWheel(driver, std::copysign(1.f, driver.ax2));
    if (gyroscope && pushes(driver)) {
        driver.speed = 3 * driver.ay * driver.ay;
        if (driver.ay * driver.ay < driver.ax * driver.ax) turnWheel(driver, std::copysign(1.f, driver.ax));
    } else if (pushes(driver) && driver.main->env1.Fps) {
        turnWheel(driver, driver.ax);
    } else if (pushes(driver)) {
        const float roll = -row.lean * driver.ay * (driver.ax2 + driver.ax);
        return turnTo(driver,
                      onGround(driver.Mobile, row, yawOf(aheadOf(driver) * vec3(driver.ax, 0, driver.ay)), roll));
    }
    // Leans back upright after a curve.
    if (hasWheels(row)) turnTo(driver, onGround(driver.Mobile, row, yawOf(driver.Mobile->forward())));
}

void accelerate(Character& driver, const Vehicle& row) {
    float& speed = driver.speed;
    speed += (driver.ax * driver.ax + driver.ay * driver.ay) * 4 * frameTime;
    speed = std::clamp(moveTowards(speed, 0, 2 * frameTime), 0.f, row.fastest);
    if (driver.main->env1.Fps && driver.ay < 0) speed *= 0.9f;
}

void sail(Character& driver, vec3 step) {
    auto keepAfloat = [&] {
        const vec3 at = driver.Mobile->position();
        driver.Mobile->setPosition({at.x, waterLine, at.z >= deepSea ? deepSea - 0.3f : at.z});
    };
    keepAfloat();
    for (int i = 0; i < strokes; i++) driver.MobileCC->move(step);
    keepAfloat();
}

void fly(Character& driver, vec3 step) {
    const Main& main = *driver.main;
    if (main.buttonLdown()) driver.MobileCC->move({0, -3.5f * frameTime, 0});
    if (main.buttonRdown()) step.y += 5 * frameTime;
    if (pushes(driver)) step.y += 1.1f * frameTime;
    driver.MobileCC->move(step);
    turnRotors(driver);
    // Lowers the nose while flying forward.
    const float push = driver.ax * driver.ax + driver.ay * driver.ay;
    const quat level = yaw(yawOf(driver.Mobile->forward()));
    const quat wish = level * euler(push == 0 ? 0 : push > 0.5f ? 10.f : 8.f, 0, 0);
    driver.Mobile->setRotation(blend(driver.Mobile->rotation(), wish, 4 * frameTime));
}

constexpr uint32_t stopsWheels = seesStandard | seesItems;

/// True if the obstacle is higher than a kerb or a stair. Loose things that roll away don't count.
bool isTooHigh(const Hit& hit, const ObjectRef& vehicle) {
    constexpr float step = 0.35f, above = 0.6f, down = 2, thin = 0.02f;
    if (const Ref<Body> body = hit.object->get<Body>(); body && !body->kinematic) return false;
    auto floorAt = [&](float farther) {
        const vec3 over = hit.point + vehicle->forward() * farther + vec3(0, above, 0);
        return castSphere(over, {0, -1, 0}, thin, down, stopsWheels, false, vehicle);
    };
    const Hit before = floorAt(-0.1f), top = floorAt(0.05f);
    return !before || !top || top.point.y - before.point.y > step;
}

struct Room {
    float ahead = 1;  ///< free metres ahead, up to a limit
    vec3 normal{0};   ///< surface of the obstacle
};

/// The free way ahead of the whole vehicle. Its controller is only a capsule round the middle, so a long bonnet or a
/// front wheel would run into things first.
Room roomAhead(const ObjectRef& vehicle) {
    constexpr float wall = 0.5f, thin = 0.08f, enough = 1;
    const Ref<Collider> body = vehicle->get<Collider>();
    if (!body) return {};
    const float length = body->centre.z + body->size.z / 2, bumper = std::min(0.3f, body->size.x / 2 - 0.05f);
    const vec3 at = vehicle->position(), ahead = vehicle->forward(), aside = vehicle->right();
    auto roomAt = [&](float side, float height, float radius, bool low) -> Room {
        const Hit hit = castSphere(at + aside * side + vec3(0, height, 0), ahead, radius, length + enough,
                                   low ? stopsWheels : seesStandard, false, vehicle);
        const bool stops = hit && hit.normal.y < wall && (!low || isTooHigh(hit, vehicle));
        if (!stops) return {};
        return {std::max(0.f, hit.distance + radius - length), normalized({hit.normal.x, 0, hit.normal.z})};
    };
    const Room high = roomAt(0, 0.75f, bumper, false), low = roomAt(0, 0.4f, thin, true);
    const Room& first = low.ahead < high.ahead ? low : high;
    // A corner may pass a post or a door frame, unless the next obstacle is nearer than the vehicle is wide.
    const float corner = body->size.x / 2 - bumper;
    if (corner < bumper) return first;
    const float left = roomAt(body->centre.x - corner, 0.75f, bumper, false).ahead,
                right = roomAt(body->centre.x + corner, 0.75f, bumper, false).ahead, met = std::min(left, right);
    if (met >= std::min(first.ahead, enough)) return first;
    const float free = body->centre.x + (left < right ? corner : -corner), inside = 0.1f;
    const vec3 between = at + aside * free + vec3(0, 0.75f, 0) + ahead * (length + met + inside);
    auto gapTo = [&](vec3 side) {
        const Hit hit = castSphere(between, side, thin, body->size.x, seesStandard, false, vehicle);
        return thin + (hit ? hit.distance : body->size.x);
    };
    return gapTo(aside) + gapTo(-aside) < body->size.x ? Room{met} : first;
}

/// True if the water ahead is chest-high: wheeled vehicles drive no farther into the sea.
bool isTooDeep(const Object& vehicle) {
    constexpr float chest = 0.95f, ahead = 0.5f;
    const vec3 at = vehicle.position(), next = at + vehicle.forward() * ahead;
    if (next.z > seaBegins || next.z > at.z) return false;
    for (const Hit& ground : castRayThrough(next + vec3(0, 0.5f, 0), {0, -1, 0}, 6, seesStandard))
        if (!ground.object->isBelow(vehicle)) return ground.point.y < waterSurface - chest;
    return true;
}

/// The way out of a wall into which a side of the vehicle has come, because it turns round its middle, or because a
/// corner has passed a post.
vec3 clearOfWalls(const ObjectRef& vehicle) {
    constexpr float slim = 0.7f, high = 0.75f, thin = 0.05f, wall = 0.5f, quickest = 2;
    const Ref<Collider> body = vehicle->get<Collider>();
    if (!body) return vec3(0);
    const vec3 centre(body->centre.x, high, body->centre.z), room(body->size.x, 0.3f, body->size.z),
        middle = vehicle->toWorld(centre);
    vec3 away(0);
    for (float side : {-0.5f, 0.5f})
        for (float end : {-0.5f, 0.5f}) {
            const vec3 way = vehicle->toWorld(centre + vec3(side * room.x, 0, end * room.z)) - middle;
            const float length = glm::length(way);
            const Hit hit = castSphere(middle, way / length, thin, length, seesStandard, false, vehicle);
            if (!hit || hit.normal.y > wall) continue;
            const vec3 out = normalized({hit.normal.x, 0, hit.normal.z});
            const float inside = glm::dot(hit.point - middle - way, out);
            if (inside > glm::dot(away, out)) away += out * (inside - glm::dot(away, out));
        }
    for (const Ref<Collider>& post : touchingBox(middle, room, vehicle->rotation(), seesStandard, false)) {
        const bool isBox = post->shape == Collider::Shape::box;
        const float thick = isBox ? std::max(post->size.x, post->size.z) : 2 * post->size.x;
        if (post->shape == Collider::Shape::mesh || thick > slim || post->object().isBelow(*vehicle)) continue;
        const float side = vehicle->toLocal(post->object().toWorld(post->centre)).x - centre.x;
        const float inside = (room.x + thick) / 2 - std::abs(side);
        if (inside > 0) away += vehicle->right() * std::copysign(inside, -side);
    }
    return moveTowards(vec3(0), away, quickest * frameTime);
}

void roll(Character& driver, vec3 step) {
    const Room room = isTooDeep(*driver.Mobile) ? Room{0} : roomAhead(driver.Mobile);
    if (const float wish = glm::length(step); room.ahead < wish) {
        // Slides along walls and round posts if it hits them at an angle.
        const vec3 along = room.normal == vec3(0) ? vec3(0) : step - room.normal * glm::dot(step, room.normal);
        step = step * (room.ahead / wish) + along * (1 - room.ahead / wish);
        driver.speed = std::min(driver.speed, std::max(1.f, driver.speed * glm::length(along) / wish));
    }
    if (pushes(driver)) step += clearOfWalls(driver.Mobile);
    const vec3 went = driver.MobileCC->move(step - vec3(0, (driver.MobileCC->grounded() ? sink : fall) * frameTime, 0));
    if (driver.MobileCC->hitSide())  // has to accelerate again
        driver.speed = std::min(driver.speed, std::max(1.f, std::hypot(went.x, went.z) / (2 * frameTime)));
    driver.isGround = driver.MobileCC->grounded();
    tellTraffic(*driver.Mobile);
    rollWheels(driver, 600 * driver.speed * frameTime);
}

/// Plays the engine equally loud at any distance of the camera.
void soundEngine(Main& main, const Vehicle& row, float effort) {
    const Ref<SoundSource> engine = main.audioSource2;
    if (!row.sound || !engine) return;
    if (!engine->playing()) main.playSoundLoop2(row.sound);
    engine->setPitch(row.pitch * (0.8f + 0.5f * effort));
}
}  // namespace

void Character::drive() {
    if (!Mobile || !MobileCC) return;
    const Vehicle& row = vehicles[mobileNo];
    anim->set("speed", 0);
    steer(*this, row);
    accelerate(*this, row);
    const vec3 ahead = Mobile->forward(), before = Mobile->position();
    const vec3 step = normalized(vec3(ahead.x, 0, ahead.z)) * (2 * speed * frameTime);
    if (row.kind == Vehicle::boat)
        sail(*this, step);
    else if (row.kind == Vehicle::helicopter)
        fly(*this, step);
    else
        roll(*this, step);
    going = (Mobile->position() - before) / frameTime;
    runOver(*this);
    constexpr long often = 30;  // frames
    if (!pushes(*this) && frameNumber() % often == 0) changePassengers(*this);
    soundEngine(*main, row, speed / row.fastest);
    if (main->shadow)
        if (Hit ground = castRay(Mobile->position() + vec3(0, 0.05f, 0), {0, -1, 0}, 10))
            main->shadow->setPosition(ground.point + vec3(0, 0.01f, 0));
}
