// Zombies, hits, and what covers a body.
#pragma once
#include <vector>

#include "engine/render/renderer.h"
#include "engine/scene/component.h"

class Particles;
class incinerator;

struct Horror {
    /// Zombie mode: true while zombies roam (set and cleared by the zombie-mode check); while it is on, attacks
    /// raise no crime flags, kills do not count in humanKillerCount, NPCs start no conversations and the zombie
    /// music plays
    bool isZombie = false;
    bool isStalked = false;  ///< A masked killer is near: lamps burn low
    /// No zombies at all: hourly waves and zombie spawns are skipped and the game start removes zombies; copied
    /// from and back to the settings record
    bool noZombie = false;
    /// Spawn markers: SpawnZ and SpawnZ2 the zombie spawn points of the hourly wave (SpawnZ
    /// 30 %, SpawnZ2 otherwise; Main::spawn also starts zombies at SpawnZ); SpawnZ3 a spot that calls zombies once
    /// when the player steps on it
    ObjectRef SpawnZ, SpawnZ2, SpawnZ3;
    bool spawnZ3flag = false;  ///< The player has used the zombie-call spot
    int FireCount = 0;         ///< The fire routine and the spray can make fire objects only while it is below 20
    bool isSniper = false;     ///< The player looks through the sniper scope
    /// Time left before the next blood decal may be painted on the player (0.3 s spacing; counted down by
    /// Main::onFrame)
    float paintTimer = 0;
    ObjectRef waterEffect0;  ///< The water-gun spray object and its emitter, made on the first shot
    Ref<Particles> waterEffect;
    bool useDynamite = false;        ///< there is dynamite somewhere, and the player has the detonator
    std::vector<ObjectRef> blades;   ///< The blades of the player's blade power
    Ref<::incinerator> incinerator;  ///< The school incinerator
    double droneAttack = 0;          ///< until when drones look for somebody to attack; a kick tells them to
};
