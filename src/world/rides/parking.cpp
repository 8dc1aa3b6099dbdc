#include "world/rides/parking.h"

#include <algorithm>

#include "character/everybody.h"
#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "world/rides/traffic.h"
#include "world/rides/vehicles.h"
#include "world/scenery/ground.h"

bool isBelowSky(vec3 at) {
    constexpr float head = 1.5f, sky = 30;
    return !castRay(at + vec3(0, head, 0), {0, 1, 0}, sky, seesStandard);
}

bool isOnRoad(vec3 at) {
    constexpr float storey = 2;
    return isOnStreet(at) || (std::abs(at.y) < storey && Ground::surfaceAt(at) == Surface::asphalt);
}

namespace {
/// True if the gap between the things on both sides is as wide as the vehicle.
bool isWideEnough(vec3 at, vec3 way, float width) {
    constexpr float hips = 0.8f, thin = 0.08f;
    const vec3 from = at + vec3(0, hips, 0), right = rightOf(way);
    float room = 0;
    for (float side : {-1.f, 1.f}) {
        const Hit wall = castSphere(from, right * side, thin, width, seesStandard);
        room += wall ? wall.distance + thin : width;
    }
    return room >= width;
}

/// The corner of the street network that is nearest to a place.
vec3 nearestCorner(vec3 to) {
    const ObjectRef streets = find("/CarAI");
    const Ref<CarAI> traffic = streets ? streets->get<CarAI>() : nullptr;
    vec3 found = to;
    float least = 1e9f;
    for (const ObjectRef& corner : traffic ? traffic->pt : std::vector<ObjectRef>())
        if (const float away = glm::distance(corner->position(), to); away < least)
            least = away, found = corner->position();
    return found;
}
}  // namespace

vec3 endOfDrive(const Object& vehicle, vec3 to) {
    if (vehicle.name() == vehicles[vehicle::helicopter].name && isBelowSky(to)) return to;
    const Ref<Collider> body = vehicle.get<Collider>();
    const float width = body ? body->size.x : 1;
    constexpr float step = 0.15f, gate = 2;  // gate: metres that a vehicle may drive under a beam
    const std::vector<vec3> way = nav::findPath(nearestCorner(to), to).corners;
    if (way.empty()) return to;
    vec3 last = way[0];
    float covered = 0;
    for (size_t next = 1; next < way.size(); next++) {
        const float length = glm::distance(way[next - 1], way[next]);
        const vec3 ahead = normalized(flat(way[next] - way[next - 1]));
        for (float along = 0; along < length; along += step) {
            const vec3 at = glm::mix(way[next - 1], way[next], along / length);
            covered = isBelowSky(at) ? 0 : covered + step;
            if (covered > gate || !(isOnStreet(at) || isWideEnough(at, ahead, width))) return last;
            if (covered == 0) last = at;
        }
    }
    constexpr float arrived = 1;
    return covered == 0 && glm::distance(way.back(), to) < arrived ? to : last;
}

namespace {
/// True if the vehicle fits there: level ground off the road, clear of things and people.
bool hasRoom(const RoadUser& vehicle, vec3 at) {
    constexpr float berth = 0.4f, low = 0.3f, high = 1.5f, kerb = 0.2f;
    const vec3 right = rightOf(vehicle.ahead);
    for (float along : {-1.f, 0.f, 1.f})
        for (float across : {-1.f, 0.f, 1.f}) {
            const vec3 part = at + vehicle.ahead * (along * (vehicle.size.length + berth)) +
                              right * (across * (vehicle.size.width + berth));
            vec3 ground;
            if (isOnRoad(part) || !nav::nearest(part, kerb, ground) || flatDistance(part, ground) > 0.05f ||
                !isBelowSky(part))
                return false;
        }
    const float reach = vehicle.size.length + 1;
    for (const Character& who : everybody())
        if (glm::distance(who.object().position(), at) < reach) return false;
    const vec3 size(2 * (vehicle.size.width + berth), high - low, 2 * (vehicle.size.length + berth));
    return touchingBox(at + vec3(0, (low + high) / 2, 0), size, yaw(yawOf(vehicle.ahead)), seesStandard | seesItems,
                       false)
        .empty();
}
}  // namespace

std::optional<vec3> placeBesideStreet(const RoadUser& vehicle) {
    constexpr float nearest = 4, farthest = 40;
    constexpr int ways = 16;
    for (float away = nearest; away < farthest; away += 1)
        for (int way = 0; way < ways; way++)
            if (const vec3 at = flat(vehicle.at) + yaw(360.f / ways * float(way)) * vec3(0, 0, away);
                hasRoom(vehicle, at))
                return at;
    return {};
}
