// Zombies, hits, and what covers a body.
#pragma once
#include <vector>

#include "engine/render/renderer.h"
#include "engine/scene/component.h"

class Particles;
class incinerator;

struct Horror {
    /// A living zombie or masked killer is near: violence is no crime now, and nobody chats.
    bool isZombie = false;
    bool isStalked = false;              ///< a masked killer is near: lamps burn low
    bool noZombie = false;               ///< a game without any
    ObjectRef SpawnZ, SpawnZ2, SpawnZ3;  ///< where they come from; the third calls ten when one steps on it
    bool spawnZ3flag = false;            ///< the third has done so: it does once
    Ref<::incinerator> incinerator;
    ObjectRef Spawn;  ///< where everybody else comes from

    // Stored models: what splashes from a wound, and the head that a zombie loses.
    const char *bloodEffect = "Eff_Blood_1", *zomHead = "Velmora/ZomOyaji_head";

    // What the player has in use
    bool isSniper = false;                       ///< looks through the scope
    bool inAttack = false, FirstAttack = false;  ///< strikes, and has hit nobody yet
    ObjectRef waterEffect0;                      ///< the jet of the water gun
    Ref<Particles> waterEffect;
    bool useDynamite = false;       ///< there is dynamite somewhere, and the player has the detonator
    std::vector<ObjectRef> blades;  ///< that fly about a wand
    double droneAttack = 0;         ///< until when drones look for somebody to attack; a kick tells them to

    int FireCount = 0;     ///< flames that burn now, see fire.h
    float paintTimer = 0;  ///< seconds until the player can be stained again
};
