#include "world/rides/parking.h"

#include <algorithm>

#include "engine/nav/navigation.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "world/rides/traffic.h"
#include "world/rides/vehicles.h"

bool isOutside(vec3 at) {
    constexpr float head = 1.5f, sky = 30;
    return !castRay(at + vec3(0, head, 0), {0, 1, 0}, sky, seesStandard);
}

namespace {
/// Between what stands on both sides of the way there.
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

/// The corner of the streets from which one drives there.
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
    if (vehicle.name() == vehicles[vehicle::helicopter].name && isOutside(to)) return to;
    const Ref<Collider> body = vehicle.get<Collider>();
    const float width = body ? body->size.x : 1;
    constexpr float step = 0.15f, gate = 2;  // one drives on below the beam of a gate
    const std::vector<vec3> way = nav::findPath(nearestCorner(to), to).corners;
    if (way.empty()) return to;
    vec3 last = way[0];
    float covered = 0;
    for (size_t next = 1; next < way.size(); next++) {
        const float length = glm::distance(way[next - 1], way[next]);
        const vec3 ahead = normalized(flat(way[next] - way[next - 1]));
        for (float along = 0; along < length; along += step) {
            const vec3 at = glm::mix(way[next - 1], way[next], along / length);
            covered = isOutside(at) ? 0 : covered + step;
            if (covered > gate || !(isOnStreet(at) || isWideEnough(at, ahead, width))) return last;
            if (covered == 0) last = at;
        }
    }
    constexpr float arrived = 1;
    return covered == 0 && glm::distance(way.back(), to) < arrived ? to : last;
}
