// What flies: bullets, rockets, flames, spells, arrows. A row for each kind, and one thing that goes on until it meets
// somebody, a wall, or its end.
//     shoot(shot::rocket, {.by = no, .from = muzzle->position(), .way = muzzle->forward()});
// A kind that only one subject uses is a row in that subject's file.
#pragma once
#include <string>
#include <vector>

#include "engine/physics/physics.h"

class Character;
class Projectile;

/// What becomes of a shot that has met somebody, or a thing.
enum class Then : uint8_t { ends, goesOn, sticks };

struct ShotKind {
    const char* model;
    float speed = 12, life = 20;  ///< metres a second, seconds
    float damage = 0;
    float thick = 0.1f;  ///< how far from its way it still meets people
    /// Whom it meets. It flies through everybody else, through whoever sent it, and through whom that one carries.
    bool (*hurts)(const Projectile& shot, const Character& who) = nullptr;  ///< none: whoever is there, dead or alive
    Then (*meets)(Projectile& shot, Character& who, const std::string& part) = nullptr;  ///< none: ends there
    Then (*strikes)(Projectile& shot, const Hit& thing) = nullptr;                       ///< none: ends there, too
    void (*bursts)(Projectile& shot) = nullptr;   ///< where it ends; none: a flash
    void (*flies)(Projectile& shot) = nullptr;    ///< once a frame: it grows, turns back ...
    void (*expires)(Projectile& shot) = nullptr;  ///< its time is over; none: it is gone
    float size = 1;                               ///< with which it begins
    bool keepsHurting = false;                    ///< as long as somebody is in it
};

namespace shot {
extern const ShotKind bullet, water, flame, hole, rocket;  // the player's
extern const ShotKind peoples, officers, officersRocket;
}  // namespace shot

struct Launch {
    int by = -1;  ///< a slot, or the soldier's number
    vec3 from{0}, way{0, 0, 1};
    float damage = 0, speed = 0;  ///< 0: as the kind has it
    ObjectRef thing = nullptr;    ///< what flies, if it is there already; none: the kind's model is made
};
Ref<Projectile> shoot(const ShotKind& kind, const Launch& launch);

class Projectile final : public Component {
public:
    const ShotKind* kind = nullptr;
    int owner = -1;
    vec3 way{0, 0, 1};
    vec3 start{0};  ///< where it was sent from
    float damage = 0, speed = 0, thick = 0;
    float timer = 0;                 ///< seconds left
    bool isStuck = false;            ///< it stays where it is, and still does to people what it does
    bool isBack = false;             ///< on its way back
    void rest() { kind = nullptr; }  ///< it is a thing like others now
    void onFrame() override;

private:
    void go(vec3 from, float step);
    bool meetPeople(vec3 from, float reach);
    bool become(Then then, vec3 at);
    std::vector<int> inside_;  ///< whom it goes through just now
    bool isFresh_ = true;
};
