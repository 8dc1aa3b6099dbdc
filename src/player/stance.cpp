#include "player/stance.h"

#include "character/character.h"
#include "engine/physics/physics.h"

void fitController(Character& player) {
    if (!player.cc) return;
    Mover& capsule = *player.cc;
    bool tiny = player.titan == 0.3f;
    float height = player.isCrouch ? (tiny ? 0.25f : 0.5f) : (tiny ? 0.6f : 1.2f);
    if (capsule.height == height) return;
    if (height > capsule.height && !capsule.fits(height)) {
        player.isCrouch = true;
        player.sitType = 1;
        return;
    }
    capsule.height = height;
    capsule.centre = {0, height / 2, 0};
    capsule.stepHeight = tiny ? 0.2f : 0.4f;
}
