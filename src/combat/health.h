// Life and what can happen to it.
#pragma once
struct Health {
    float hp = 0, hpMax = 0;        ///< Health and its maximum (set per kind)
    float mp = 10, magicLevel = 1;  ///< Magic points (refill 0.3 x magicLevel per second, cap 100) and level
    bool isDead = false;            ///< Dead
    bool isExit = false;            ///< Removed from play (body sold, gone): skipped by every loop over people
    int bloody = 0;                 ///< Count of blood stains painted on the body; reset by the costume code
    int isBarabara = 0;             ///< While it is below 1 the think tick may voice hunger, tiredness and pain remarks
    /// Frozen in ice, turned to stone; such characters take no part in conversations and commands
    bool isIced = false, isRocked = false;
    bool isBurnt = false;     ///< Black with soot
    bool sleep = false;       ///< Asleep: the body is a ragdoll body until sleepTimer runs out
    float sleepTimer = 0;     ///< Remaining sleep; at 0 the character wakes up
    float titan = 1;          ///< Size factor of the titan power (1 normal); positions, speeds and damage scale by it
    float dropPositionY = 0;  ///< Height at which a thrown or falling body started to fall (fall damage)
    bool magicFlag = false;   ///< While true the per-frame step stops after the body check
    bool zomFlag = false;     ///< Is a zombie (CharaType zombie and zombieGirl, or a human turned zombie)
    /// Acts as a masked killer (CharaType killer, or the player wearing the killer's mask)
    bool killerFlag = false;
    bool vampFlag = false;  ///< Read by the status text
    bool mayuFlag = false;  ///< Held captive by a masked killer
    /// For a zombie: the character it follows as its master (set by the player's control code); read by the zombie
    /// routines
    int zomMaster = -1;
    int zombieKillCount = 0;  ///< Zombies killed by this character; the player's count is saved as a record
};
