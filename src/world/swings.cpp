/*
 * Seats the player on one of two swings, moves it, and puts the hands on its ropes. Each row of a
 * table ties a pivot, flag and clock in Things to a pose and body measures, so the functions loop
 * over rows. The flags are the shared state: getOnSwing sets one, swingOn checks it again each
 * frame, holdRopes reads it.
 */
#include "world/swings.h"

#include "character/character.h"
#include "character/poses.h"
#include "core/main_manager.h"
#include "costume/size.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "items/holding.h"
#include "world/rides/rides.h"

namespace {
struct Swing {
    ObjectRef Things::* pivot;
    bool Things::* isRidden;
    float Things::* clock;
    Pose pose;
    float board;  ///< height of the board's upper side, from the pivot
    float legs;   ///< from the board down to the feet, for a person of usual size
    float hands;  ///< from the board up to the hands

    // A sitter of size 1 is placed at -0.37 - 0.43 = -0.80 from the pivot, one of size 0.5 at
    // -0.585, so the hips meet the board either way.
    float feet(const Character& rider) const { return board - legs * sizeOf(rider); }
    float grip(const Character& rider) const { return board + hands * sizeOf(rider); }
};
constexpr Swing swings[] = {
    {&Things::swing, &Things::onSwing, &Things::swing_axis, Pose::stand, 0.05f, 0, 1.15f},
    {&Things::swing2, &Things::onSwing2, &Things::swing_axis2, Pose::sit, -0.37f, 0.43f, 0.43f}};

bool rides(const Character& player, const ObjectRef& pivot) {
    const ObjectRef seat = carrierOf(player);
    return pivot && seat && seat->isBelow(*pivot);
}
}  // namespace

void getOnSwing(Character& player, const ObjectRef& seat) {
    leaveSwings(player);
    freeHands(player);
    Main& main = *player.main;
    for (const Swing& one : swings) {
        if (!(main.*one.pivot) || !seat->isBelow(*(main.*one.pivot))) continue;
        takePose(player, one.pose);
        board(player, seat, {0, one.feet(player), 0});
        main.*one.isRidden = true;
    }
}

void swingOn(Character& player) {
    Main& main = *player.main;
    for (const Swing& one : swings) {
        if (!(main.*one.isRidden)) continue;
        const ObjectRef pivot = main.*one.pivot;
        float& clock = main.*one.clock;
        // Checked afresh each frame, so getting off by any route clears the flag. That last pass
        // also sets the clock to 0 and the pivot upright; afterwards the row is skipped.
        main.*one.isRidden = rides(player, pivot);
        clock = main.*one.isRidden ? clock + frameTime : 0;
        // The sine is taken as radians: the swing goes about 57 degrees each way and needs 6.28
        // seconds to and fro.
        if (pivot) pivot->setLocalRotation(euler(glm::degrees(std::sin(clock)), 0, 0));
        if (main.*one.isRidden) player.object().setLocalPose({0, one.feet(player), 0}, quat(1, 0, 0, 0));
    }
}

void leaveSwings(Character& player) {
    if (!player.main->onSwing && !player.main->onSwing2) return;
    stepOff(player);
    // Must follow stepOff: swingOn then finds no rider and resets the swing at once.
    swingOn(player);
}

void holdRopes(const Character& player) {
    constexpr float ropes = 0.24f, palm = 0.05f;  // ropes: distance from the middle; palm: from the wrist
    const Main& main = *player.main;
    for (const Swing& one : swings) {
        if (!(main.*one.isRidden) || !rides(player, main.*one.pivot)) continue;
        const Object& seat = *carrierOf(player);
        for (auto [hand, side] : {std::pair(Limb::leftHand, -1.f), {Limb::rightHand, 1.f}}) {
            player.anim->reach(hand, seat.toWorld({side * ropes, one.grip(player), -palm}));
            player.anim->turnLimb(hand, lookRotation(seat.forward(), seat.rotation(), seat.right() * side));
        }
    }
}
