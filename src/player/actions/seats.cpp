// Whatever one sits or lies on. The player takes a place as everybody does, and keeps it until it walks off.
#include "character/poses.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "player/actions/actions.h"
#include "player/tps_camera.h"
#include "ui/missions.h"
#include "world/landmarks.h"

namespace {
constexpr float reach = 1;  ///< metres

/// The nearest of some places within reach that nobody else has.
void consider(const Character& player, const ObjectRef& place, ObjectRef& best) {
    auto away = [&](const ObjectRef& one) { return glm::distance(one->position(), player.object().position()); };
    if (!place || away(place) >= (best ? away(best) : reach) || isTaken(*place, player)) return;
    best = place;
}

void sit(Moment& now) {
    Character& player = now.player;
    if (player.isSitdown || player.isSleep || player.isJump) return;
    ObjectRef place;
    const ObjectRef desk = now.main.getMyDesk(player.no), own = desk ? desk->root() : nullptr;
    consider(player, own, place);
    for (const ObjectRef& chair : Main::freeSeat) consider(player, chair, place);
    if (player.main2)
        for (const auto* chairs : {&player.main2->libChairs, &player.main2->CouncilChairs, &player.main2->SeaChairs})
            for (const ObjectRef& chair : *chairs) consider(player, chair, place);
    constexpr size_t atHome[] = {2, 4, 17, 24};
    for (size_t point : atHome)
        if (point < now.main.points.size()) consider(player, now.main.points[point], place);
    if (!place || !now.offer(wording("(A)座る", "(A)Sit down"))) return;
    player.seat = takeSeat(player, place);
    if (!player.seat) return;
    player.sitDown(*place);
    if (place == own) now.main.SetMissionComplete(mission::ownSeat);
}

/// Is one side of a bed free, so that the eye can look from there? 1 is the right one.
bool hasRoom(const Object& bed, float side) {
    const vec3 away = bed.right() * side;
    return !castRay(bed.position() + away * 0.8f + vec3(0, 0.6f, 0), away, 1.5f);
}

void sleep(Moment& now) {
    Character& player = now.player;
    if (player.isSleep || player.isJump) return;
    ObjectRef bed;
    for (size_t point : {3, 18})
        if (point < now.main.points.size()) consider(player, now.main.points[point], bed);
    if (!bed || !now.offer(wording("(A)寝る", "(A)Sleep"))) return;
    player.seat = takeSeat(player, bed);
    if (!player.seat) return;
    player.object().setPose(bed->position(), bed->rotation());
    takePose(player, Pose::sleep);
    if (Ref<TPSCamera> eye = player.mainCamera ? player.mainCamera->object().get<TPSCamera>() : nullptr)
        eye->horizontalAngle = bed->angles().y + (hasRoom(*bed, -1) ? 90 : -90);
}

constexpr Action all[] = {sit, sleep};
}  // namespace

const Actions actions::seats = all;
