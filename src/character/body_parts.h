// The body that is bound now, and its parts. Exchanging the body binds them anew.
#pragma once
#include "engine/scene/component.h"

class Animator;
class Body;
class Mover;
class SoundSource;

struct BodyParts {
    ObjectRef modelObject;  ///< the body itself
    Ref<Animator> anim;
    ObjectRef playerHead, playerTorso, playerHipmaster, playerRightHand, playerNeck;  ///< its bones, whoever it is
    ObjectRef ob1, ob2;                                                               ///< pen and chalk in its hand
    // On the person, whichever body it has
    Ref<Body> rb;
    Ref<Mover> cc;
    Ref<SoundSource> audioSource;

    bool isNoRagDoll = false;  ///< stands or sits; otherwise it lies as it fell
    bool isRagDoll = false;    ///< counts as limp, however it stands
    bool existHead = true;     ///< zombies can lose theirs
    bool isLeftOut = false;    ///< beyond the number of pupils that the title asks for: away all day
    bool isGone = false;       ///< everything about this person was put away: see Character::leaveScene
    int useLOD = 0;            ///< how little of it is drawn, 0 to 3
    /// How far the body still is from its place, in the world: see Character::glide
    vec3 lag{0};
    vec3 stoodAt{0};  ///< so it was in frame `stoodIn`
    long stoodIn = -1;
    ObjectRef atChair;  ///< the chair beside which it stands, not in it
};
