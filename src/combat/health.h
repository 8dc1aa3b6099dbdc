// Life and what can happen to it.
#pragma once
#include <cstdint>

/// What somebody dies of.
enum class DeathBy : uint8_t { somebody, vehicle, soldier, fall, blast, fire, hunger, breath, food };

struct Health {
    float hp = 0, hpMax = 0;
    bool isDead = false;
    DeathBy diedOf = DeathBy::somebody;  ///< as the player reads it
    int endedBy = -1;                    ///< slot of whoever killed or caught it, -1 nobody
    bool isExit = false;                 ///< away, for good or until tomorrow: nobody meets this person
    float mp = 10;                       ///< what magic is made of, up to 100
    float magicLevel = 1;
    float titan = 1;  ///< how many times its usual size: see Main::setTitan

    bool sleep = false;  ///< lies and sleeps, for so many seconds
    float sleepTimer = 0;
    bool isIced = false, isRocked = false;  ///< in ice, or turned to stone
    bool isBurnt = false;                   ///< black with soot
    int bloody = 0;                         ///< stains
    int isBarabara = 0;                     ///< from 1 on it feels nothing but pain
    bool magicFlag = false;                 ///< under a spell that holds it still
    float dropPositionY = 0;                ///< height from which it falls

    bool zomFlag = false;     ///< a zombie, by birth or since a bite
    bool isTurning = false;   ///< bitten: lies there as if dead, and gets up as a zombie
    int zomMaster = -1;       ///< slot of the zombie that it follows
    bool killerFlag = false;  ///< a masked killer; also the player in that mask
    bool vampFlag = false;    ///< a vampire
    bool mayuFlag = false;    ///< a killer's captive
    int zombieKillCount = 0;  ///< so many has it defeated
};
