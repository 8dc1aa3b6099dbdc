// The body that is bound now, and its parts. Exchanging the body binds them anew.
#pragma once
#include "engine/scene/component.h"

class Animator;
class Body;
class Mover;
class SoundSource;

struct BodyParts {
    /// The body model child now bound to the character (animated body or ragdoll body); its animator drives the
    /// character
    ObjectRef modelObject;
    Ref<Animator> anim;            ///< Animator of the bound body
    Ref<Body> rb;                  ///< Rigid body of the character's root
    Ref<Mover> cc;                 ///< The character's controller (the player moves with it)
    Ref<SoundSource> audioSource;  ///< The character's own audio source
    /// Head, torso, hips, right hand and neck bones of the bound body (every character has them, not
    /// only the player)
    ObjectRef playerHead, playerTorso, playerHipmaster, playerRightHand, playerNeck;
    /// The pen ("writing_implements01_pen") and chalk ("chalk01_white") props inside the body; hidden except while
    /// the character writes at a desk or a blackboard
    ObjectRef ob1, ob2;
    /// The animated body is bound (true at creation); false while the ragdoll body is bound
    bool isNoRagDoll = false;
    /// Where true, the level of detail, the player's code and the hit resolutions treat the character as a ragdoll
    bool isRagDoll = false;
    /// The head is still attached; a zombie (CharaType 50) loses it when hit on the head or neck, and its ragdoll
    /// body is then the headless one
    bool existHead = true;
    bool isLeftOut = false;  ///< Beyond the number of pupils that the title asks for: away all day
    bool isGone = false;     ///< Everything about this person was put away: see Character::leaveScene
    int useLOD = 0;          ///< Current level of detail, 0 to 3
    /// How far the body still is from its place, in the world, and from its direction: see Character::glide
    vec3 lag{0};
    quat lagTurn{1, 0, 0, 0};
    vec3 stoodAt{0};  ///< so it was in frame `stoodIn`
    quat stoodTurn{1, 0, 0, 0};
    long stoodIn = -1;
};
