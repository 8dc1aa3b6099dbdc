// The current body of a person and its parts. They are found again when the body is exchanged.
#pragma once
#include "engine/scene/component.h"

class Animator;
class Body;
class Mover;
class SoundSource;

struct BodyParts {
    ObjectRef modelObject;  ///< the body itself
    Ref<Animator> anim;
    ObjectRef playerHead, playerTorso, playerHipmaster, playerRightHand, playerNeck;  ///< bones of the current body
    ObjectRef ob1, ob2;                                                               ///< pen and chalk in the hand
    // These belong to the person and stay when the body is exchanged.
    Ref<Body> rb;
    Ref<Mover> cc;
    Ref<SoundSource> audioSource;

    bool isNoRagDoll = false;  ///< true while standing or sitting, false while the body lies as a ragdoll
    bool isRagDoll = false;    ///< treated as limp, even if the body still stands; never set
    bool existHead = true;     ///< false for zombies who have lost their head
    bool isLeftOut = false;    ///< beyond the number of students chosen at the title: stays away all day
    bool isGone = false;       ///< all of the person's objects are switched off: see Character::leaveScene
    int useLOD = 0;            ///< level of detail: 0 draws everything, 3 the least
    /// Offset of the drawn body from the person's place, in the world: see Character::glide
    vec3 lag{0};
    vec3 stoodAt{0};  ///< the person's position in frame `stoodIn`
    long stoodIn = -1;
};
