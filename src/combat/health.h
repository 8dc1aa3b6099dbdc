// Life, and everything that can happen to it.
#pragma once
#include <cstdint>

/// Causes of death.
enum class DeathBy : uint8_t { somebody, vehicle, soldier, fall, blast, fire, hunger, breath, food };

struct Health {
    float hp = 0, hpMax = 0;
    bool isDead = false;
    DeathBy diedOf = DeathBy::somebody;  ///< as the player reads it
    int endedBy = -1;                    ///< slot of the person who killed or caught this one; -1 if there is none
    bool isExit = false;                 ///< away, for good or until tomorrow: nobody meets this person
    float mp = 10;                       ///< magic points, up to 100
    float magicLevel = 1;
    float titan = 1;  ///< size compared to the usual one: see Main::setTitan

    bool sleep = false;                     ///< asleep by a medicine or the like, for `sleepTimer` seconds
    float sleepTimer = 0;                   ///< above 0 before, too, while the person gets drowsy
    bool isIced = false, isRocked = false;  ///< frozen, or turned to stone
    bool isBurnt = false;                   ///< covered with soot
    int bloody = 0;                         ///< number of stains
    int isBarabara = 0;                     ///< above 0 the person feels nothing but pain; never set
    bool magicFlag = false;                 ///< held still by a spell; never set
    float dropPositionY = 0;                ///< height from which the person falls

    bool zomFlag = false;     ///< a zombie, from the start or after a bite
    bool isTurning = false;   ///< bitten: lies as if dead, and rises as a zombie
    int zomMaster = -1;       ///< slot of the zombie that this one follows
    bool killerFlag = false;  ///< a masked killer, or the player wearing that mask
    bool vampFlag = false;    ///< a vampire; never set
    bool mayuFlag = false;    ///< held captive by a masked killer
    int zombieKillCount = 0;  ///< zombies that this person has defeated
};
