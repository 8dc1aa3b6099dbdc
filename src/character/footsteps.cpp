// Finding a way without a navigation mesh. The suburb is generated anew each time and has no mesh, so people walk where
// they can see the way, or follow the player's footsteps.
#include <algorithm>

#include "character/everybody.h"
#include "character/walking.h"
#include "engine/physics/physics.h"
#include "world/rides/vehicles.h"

namespace {
bool isBeyond(vec3 at) {
    constexpr float offMesh = 1.9f;
    vec3 ground;
    return !nav::nearest(at, offMesh, ground);
}

bool isClear(vec3 from, vec3 to) {
    constexpr float body = 0.25f;
    constexpr vec3 knee(0, 0.6f, 0);
    const float length = glm::distance(from, to);
    return length < 0.01f || !castSphere(from + knee, (to - from) / length, body, length, seesStandard);
}

/// Plans a straight way, or one round something small such as a parked car. False if neither is free.
bool findWayBySight(vec3 from, vec3 to, std::vector<vec3>& way) {
    constexpr float aside = 3.5f;
    const vec3 ahead = normalized(flat(to - from)) * aside;
    for (float turn : {0.f, 35.f, -35.f, 70.f, -70.f, 110.f, -110.f}) {
        const vec3 by = turn == 0 ? from : from + yaw(turn) * ahead;
        if (!isClear(from, by) || !isClear(by, to)) continue;
        way = {by, to};
        return true;
    }
    return false;
}
}  // namespace

void leaveFootsteps(Character& who) {
    constexpr float stride = 1.2f, leap = 10, climb = 0.6f;
    const vec3 here = who.object().position(), last = who.lastStep;
    if (who.isJump || glm::distance(here, last) < stride) return;
    const bool isOnLand =
        who.isMobile ? hasWheels(vehicles[who.mobileNo]) : !who.object().parent() && who.waterDepth() <= 0;
    const bool wasBeyond = std::exchange(who.isOffMesh, isOnLand && isBeyond(here));
    who.lastStep = here;
    if (!isOnLand || glm::distance(here, last) > leap || std::abs(here.y - last.y) > climb)
        who.footsteps.clear();
    else if (who.isOffMesh && !wasBeyond)
        who.footsteps = {last};
    if (who.isOffMesh || (wasBeyond && !who.footsteps.empty())) who.footsteps.push_back(here);
}

bool walkInFootsteps(Character& who) {
    const Ref<Character> player = person(Character::playerNo);
    if (!player || player->footsteps.empty()) return false;
    const std::vector<vec3>& steps = player->footsteps;
    const vec3 from = who.object().position(), to = who.goalPos;
    const bool starts = isBeyond(from), ends = isBeyond(to);
    if (!starts && !ends) return false;
    who.path.endsShort = false;
    std::vector<vec3>& way = who.path.corners;
    if (starts && ends && findWayBySight(from, to, way)) return true;

    auto nearestTo = [&](vec3 place) {
        return std::min_element(steps.begin(), steps.end(),
                                [&](vec3 a, vec3 b) { return glm::distance(a, place) < glm::distance(b, place); });
    };
    const auto backToMesh = isBeyond(steps.back()) ? steps.begin() : steps.end() - 1;
    const auto first = starts ? nearestTo(from) : steps.begin(), last = ends ? nearestTo(to) : backToMesh;
    if (isBeyond(starts ? *last : *first) && !(starts && ends)) return false;  // the player flew there
    way.clear();
    if (!starts) nav::findPath(from, *first, who.path);
    for (auto step = first;; first < last ? ++step : --step) {
        way.push_back(*step);
        if (step == last) break;
    }
    if (!ends) {
        const nav::Path home = nav::findPath(*last, to);
        way.insert(way.end(), home.corners.begin(), home.corners.end());
    }
    return true;
}
