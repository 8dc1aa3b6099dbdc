/*
 * Treats a person as a thick line up to the head and finds where an edge comes closest to it. The
 * distance decides whether it is a hit, and the height of the nearest point decides the body part.
 */
#include "combat/contact.h"

#include "character/character.h"
#include "costume/size.h"

namespace {
/// The distance between two line segments, and the nearest point on each.
float apart(vec3 a, vec3 b, vec3 c, vec3 d, float& onFirst, vec3& onSecond) {
    const vec3 u = b - a, v = d - c, w = a - c;
    const float uu = glm::dot(u, u), uv = glm::dot(u, v), vv = glm::dot(v, v), uw = glm::dot(u, w), vw = glm::dot(v, w);
    const float across = uu * vv - uv * uv;
    // Parallel lines, or one without length, would divide by zero, so they start from s = 0, which
    // is corrected after t is clamped.
    float s = across > 1e-6f ? std::clamp((uv * vw - vv * uw) / across, 0.f, 1.f) : 0;
    const float t = vv > 1e-6f ? std::clamp((uv * s + vw) / vv, 0.f, 1.f) : 0;
    if (uu > 1e-6f) s = std::clamp((uv * t - uw) / uu, 0.f, 1.f);
    onFirst = s;
    onSecond = c + v * t;
    return glm::distance(a + u * s, onSecond);
}
}  // namespace

Contact meets(const Edge& edge, const Character& who) {
    Contact found;
    if (!who.playerHipmaster || !who.playerHead) return found;
    const float size = sizeOf(who);
    const vec3 head = who.playerHead->position();
    const vec3 low = who.isNoRagDoll ? who.object().position() : who.playerHipmaster->position();
    if (apart(edge.from, edge.to, low, head, found.along, found.at) > edge.thick + 0.2f * size) return found;
    // Measured down from the head in body sizes: 0.5 at size 1 and 1.0 at size 2 both give
    // "Spine".
    const float high = glm::distance(found.at, head) / size;
    found.part = high < 0.15f ? "Head" : high < 0.75f ? "Spine" : "RightLeg";
    return found;
}
