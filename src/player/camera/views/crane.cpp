// The glass of the crane game, with the claw and the prizes, until the player has seen what fell.
#include "world/games/crane.h"

#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "player/camera/view.h"

namespace {
/// The crane that the player steers.
ObjectRef craneOf(const Character& player) {
    constexpr float near = 1.6f;
    for (const Ref<CrawTrigger>& claw : player.main->craw)
        if (claw && claw->crawState != CrawTrigger::idle &&
            flatDistance(claw->object().position(), player.object().position()) < near)
            return claw->craw->parent();
    return nullptr;
}

struct Crane {
    ObjectRef machine;  ///< the one that the player steers, or has just steered
    float lasts = 0;    ///< seconds that it stays in view

    std::optional<Framing> operator()(Shot& now) {
        constexpr float longEnough = 3.5f, beside = 3;
        if (const ObjectRef played = craneOf(now.player))
            machine = played, lasts = longEnough;
        else if ((lasts -= frameTime) <= 0 || now.look.usesSticks(now.player) ||
                 (machine && flatDistance(machine->position(), now.player.object().position()) > beside))
            machine = nullptr;
        if (!machine) return {};
        return Framing{.position = machine->toWorld({0, 1.62f, 1.2f}),
                       .rotation = yaw(machine->angles().y + 180) * euler(27, 0, 0),
                       .fieldOfView = 62,
                       .playerSolid = 0,
                       .showsCrane = true};
    }
};
}  // namespace

CameraView crane() { return Crane(); }
