/*
 * Turns a camera's place, angle of view and viewport into matrices, and converts points between
 * the world and window pixels in both directions. The conversions work the perspective out by
 * hand, so they must agree with the projection matrix on angle and aspect. Cameras enter and leave
 * one shared list as they are switched, and the main camera is picked from it.
 */
#include "engine/render/camera.h"

#include "engine/files/data.h"
#include "engine/render/cameras.h"
#include "engine/render/screen.h"
#include "engine/render/textures.h"

namespace {
const ComponentType<Camera> type("Camera");
std::vector<Ref<Camera>> switchedOn;

// A texture with a width replaces the screen's size, and the viewport's shares then don't count.
float aspectOf(const Camera& camera) {
    vec2 size = screen::size() * vec2(camera.viewport.z, camera.viewport.w);
    if (textures::width(camera.texture)) size = vec2(textures::width(camera.texture), textures::height(camera.texture));
    return size.x / std::max(size.y, 1.f);
}
}  // namespace

const std::vector<Ref<Camera>>& cameras() { return switchedOn; }

mat4 Camera::view() const {
    const quat turn = object().rotation();
    return glm::mat4_cast(glm::conjugate(turn)) * glm::translate(mat4(1), -object().position());
}

mat4 Camera::projection() const {
    return glm::perspective(glm::radians(fieldOfView), aspectOf(*this), nearest, farthest);
}

vec3 Camera::toScreen(vec3 worldPoint) const {
    vec3 p = vec3(view() * vec4(worldPoint, 1));
    // Dividing by the absolute depth keeps points behind the camera on their own side; only the
    // negative z tells them apart.
    float half = std::tan(glm::radians(fieldOfView) / 2), ahead = std::max(std::abs(p.z), 1e-6f);
    vec2 place(p.x / ahead / half / aspectOf(*this), p.y / ahead / half);
    place = vec2(viewport.x, viewport.y) + (place * 0.5f + 0.5f) * vec2(viewport.z, viewport.w);
    return {place.x * screen::size().x, (1 - place.y) * screen::size().y, p.z};
}

void Camera::ray(vec2 screenPoint, vec3& from, vec3& direction) const {
    vec2 place = vec2(screenPoint.x, screen::size().y - screenPoint.y) / screen::size();
    place = (place - vec2(viewport.x, viewport.y)) / vec2(viewport.z, viewport.w) * 2.f - 1.f;
    float half = std::tan(glm::radians(fieldOfView) / 2);
    from = object().position();
    direction = object().rotation() * normalized(vec3(place.x * half * aspectOf(*this), place.y * half, 1));
}

vec3 Camera::toWorld(vec2 screenPoint, float ahead) const {
    vec3 from, direction;
    ray(screenPoint, from, direction);
    // `ahead` counts along the view axis, not along the ray: at 60 degrees off the axis, 10 ahead
    // is 20 along the ray.
    return from + direction * (ahead / std::max(glm::dot(direction, object().forward()), 1e-6f));
}

bool Camera::seesPoint(vec3 worldPoint) const {
    vec3 p = toScreen(worldPoint);
    // The viewport counts from below but pixels from above: with y 0 and height 0.5, the top edge
    // is at half the screen.
    vec2 low = vec2(viewport.x, 1 - viewport.y - viewport.w) * screen::size(),
         high = low + vec2(viewport.z, viewport.w) * screen::size();
    return p.z > nearest && p.z < farthest && p.x >= low.x && p.y >= low.y && p.x <= high.x && p.y <= high.y;
}

vec3 Camera::drawnFrom(vec3 worldPoint) const {
    const vec3 eye = object().position();
    float share = 0;
    for (const vec4& cut : cuts) {
        auto before = [&](vec3 p) { return cut.x * p.x + cut.z * p.z + cut.w; };
        const float here = before(eye), there = before(worldPoint);
        // With the eye at -2 and the point at 6, the share is 2/8. The largest share wins, as the
        // way must get past both planes.
        if (here < 0) share = std::max(share, there > 0 ? here / (here - there) : 1);
    }
    return glm::mix(eye, worldPoint, share);
}

Ref<Camera> Camera::main() {
    for (Ref<Camera> camera : switchedOn)
        if (camera && !camera->texture) return camera;
    return nullptr;
}

void Camera::onSwitched(bool runs) {
    // Removing itself first prevents duplicates, and a camera switched on again goes to the end.
    std::erase_if(switchedOn, [&](Ref<Camera> c) { return !c || c == this; });
    if (runs) switchedOn.push_back(this);
}

void Camera::read(const Data& data) {
    fieldOfView = data.number("fieldOfView", fieldOfView);
    nearest = data.number("nearest", nearest);
    farthest = data.number("farthest", farthest);
    depth = data.whole("depth", depth);
    if (Data part = data.field("viewport"); part.present()) {
        std::vector<Data> shares = part.list();
        // A shorter list leaves the remaining shares as they were.
        for (size_t i = 0; i < 4 && i < shares.size(); i++) viewport[int(i)] = shares[i].asNumber();
    }
}
