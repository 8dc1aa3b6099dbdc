// How much of somebody is moved and drawn. Bodies get coarser by themselves; this is about what can be left out.
#include "character/character.h"
#include "character/everybody.h"
#include "core/main_manager.h"
#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"

namespace {
enum Detail { undecided, full, reduced, hidden };

/// The upper floors of the school, which nobody sees from outside.
bool upstairs(const Character& who) {
    if (who.titan > 1 || !isOfSchool(who.type) || who.isDead) return false;
    vec3 at = who.object().position();
    bool inside = at.x >= -148 && at.z <= 29 && at.y >= 3 && at.y <= 11 &&
                  ((at.z >= 18 && at.x <= -87) || (at.z >= -22 && at.x <= -138));
    if (!inside || !who.cameraTransform) return false;
    vec3 from = who.cameraTransform->position();
    return from.x > -134.9f && from.z < 16.954f;
}

/// Pupils, teachers and passers-by are many; the others are seen from as far as the eye reaches.
bool isOneOfMany(const Character& who) {
    const bool common = isOfSchool(who.type) || who.type == crowd || who.type == crowd2;
    return common && takesOutfits(who.model) && !who.zomFlag;
}

/// Right before the eye, which looks at the player from some steps behind: a head would fill the picture. A phone is
/// held out to whoever is to be in it.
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
    const bool fades = !keep && !isSki && (down || isOneOfMany(*this));  // no board comes down the slope by itself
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
