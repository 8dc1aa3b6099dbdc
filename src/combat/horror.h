// Zombies, weapons in use, and blood.
#pragma once
#include <vector>

#include "engine/render/renderer.h"
#include "engine/scene/component.h"

class Particles;
class incinerator;

struct Horror {
    /// A living zombie or masked killer is near. Violence is no crime now, and nobody chats.
    bool isZombie = false;
    bool isStalked = false;              ///< a masked killer is near, and lamps burn low
    bool noZombie = false;               ///< the settings exclude zombies
    ObjectRef SpawnZ, SpawnZ2, SpawnZ3;  ///< where zombies appear; the third calls ten when somebody steps on it
    bool spawnZ3flag = false;            ///< the third has been used
    Ref<::incinerator> incinerator;
    ObjectRef Spawn;  ///< where everybody else appears

    // Names of models: the splash from a wound, and a zombie's lost head.
    const char *bloodEffect = "Eff_Blood_1", *zomHead = "Velmora/ZomOyaji_head";

    // Used by the player
    bool isSniper = false;                       ///< looks through the scope
    bool inAttack = false, FirstAttack = false;  ///< is attacking, and hasn't hit anybody yet
    ObjectRef waterEffect0;                      ///< the jet of the water gun
    Ref<Particles> waterEffect;
    bool useDynamite = false;       ///< the player has the detonator for dynamite that lies somewhere
    std::vector<ObjectRef> blades;  ///< the blades that fly round a wand
    double droneAttack = 0;         ///< until this time drones look for somebody to attack; the player's kick starts it

    int FireCount = 0;     ///< burning flames, see fire.h
    float paintTimer = 0;  ///< seconds until the player can be stained again
};
