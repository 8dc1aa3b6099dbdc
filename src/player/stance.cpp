#include "player/stance.h"

#include "character/character.h"
#include "character/poses.h"
#include "engine/physics/physics.h"

void fitController(Character& player) {
    if (!player.cc) return;
    Mover& capsule = *player.cc;
    bool tiny = player.titan == 0.3f;
    const bool inAir = player.isJump || player.isJump2;  // there the head meets ceilings
    const float standing = tiny ? 0.6f : 1.2f;
    float height = inAir ? 1.3f * standing : standing;
    if (player.isCrouch) height = tiny ? 0.25f : 0.5f;
    if (capsule.height == height) return;
    const bool seated = player.seat || player.isSitdown;  // it gets up beside the table
    if (height > capsule.height && !seated && !capsule.fits(height)) {
        if (capsule.height >= standing) return;
        player.isCrouch = true;
        player.sitType = 1;
        return;
    }
    capsule.height = height;
    capsule.centre = {0, height / 2, 0};
    capsule.stepHeight = tiny ? 0.2f : 0.4f;
}

void getUp(Character& player) {
    takePose(player, Pose::stand);
    player.seat.giveBack();
}
