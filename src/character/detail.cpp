// Chooses how much of a person is animated and drawn. Meshes simplify themselves with the distance; this decides which
// parts can be left out.
#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"

namespace {
enum Detail { undecided, full, reduced, hidden };

/// True on the upper floors of the school, which can't be seen from outside.
bool upstairs(const Character& who) {
    if (who.titan > 1 || !isOfSchool(who.type) || who.isDead) return false;
    vec3 at = who.object().position();
    bool inside = at.x >= -148 && at.z <= 29 && at.y >= 3 && at.y <= 11 &&
                  ((at.z >= 18 && at.x <= -87) || (at.z >= -22 && at.x <= -138));
    if (!inside || !who.cameraTransform) return false;
    vec3 from = who.cameraTransform->position();
    return from.x > -134.9f && from.z < 16.954f;
}

/// Students, teachers and passers-by are many, so they disappear at a distance. All others can be seen from any
/// distance.
bool isOneOfMany(const Character& who) {
    const bool common = isOfSchool(who.type) || who.type == crowd || who.type == crowd2;
    return common && takesOutfits(who.model) && !who.zomFlag;
}

/// True if the person's head would fill the picture, right in front of the camera. People who pose for a phone's
/// picture don't count.
bool inTheWay(const Character& who, const Ref<Character>& player) {
    if (!who.cameraTransform || !player || who.distCamera > 3 * who.titan) return false;
    constexpr float armsLength = 0.5f;
    const vec3 at = who.object().position(), eye = who.cameraTransform->position(),
               players = player->object().position();
    return flatDistance(eye, at) < 0.95f * who.titan && flatDistance(players, at) > 1 &&
           flatDistance(eye, players) > armsLength;
}
}  // namespace

void Character::LOD() {
    if (!anim || isPlayer(*this)) return;
    Ref<Character> player = person(playerNo);
    bool keep = titan > 1 || (main && main->env1.quality >= 2) || (player && player->isAimWeapon());
    bool down = isDead || !isNoRagDoll;
    float farthest = down ? 30 : 40;
    constexpr float balloonsRead = 15;
    // Skiers stay visible, or their boards would come down the slope alone.
    const bool fades = !keep && !isSki && (down || isOneOfMany(*this));
    int wanted = (fades && distCamera >= farthest) || upstairs(*this) || inTheWay(*this, player) ? hidden
                 : distCamera >= balloonsRead && !inPool && titan <= 1                           ? reduced
                                                                                                 : full;
    if (wanted == useLOD) return;
    showBody(wanted != hidden);
    if (Baloon && Baloon->isOn() != (wanted == full)) Baloon->setOn(wanted == full);
    anim->posed = wanted != hidden;
    useLOD = wanted;
}

void Character::showBody(bool on) {
    if (modelObject) modelObject->setHidden(!on);
}
