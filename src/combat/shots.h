// Everything that flies and hits: bullets, rockets, flames, spells, arrows. There is one row for each kind, and one
// component that flies until it hits a person or a wall, or its time ends.
//     shoot(shot::rocket, {.by = no, .from = muzzle->position(), .way = muzzle->forward()});
// Kinds that only one subject uses are defined in that subject's files.
#pragma once
#include <string>
#include <vector>

#include "engine/physics/physics.h"

class Character;
class Projectile;

/// What a shot does after hitting a person or thing.
enum class Then : uint8_t { ends, goesOn, sticks };

struct ShotKind {
    const char* model;
    float speed = 12, life = 20;  ///< metres a second, seconds
    float damage = 0;
    float thick = 0.1f;  ///< radius within which it hits people
    /// Returns whether the shot can hit this person. It always flies through the shooter and the person they carry.
    bool (*hurts)(const Projectile& shot, const Character& who) = nullptr;  ///< none: hits everybody, dead or alive
    /// Called when it hits a person; none: ends there.
    Then (*meets)(Projectile& shot, Character& who, const std::string& part) = nullptr;
    Then (*strikes)(Projectile& shot, const Hit& thing) = nullptr;  ///< called when it hits a thing; none: ends there
    void (*bursts)(Projectile& shot) = nullptr;                     ///< called where it ends; none: shows a flash
    void (*flies)(Projectile& shot) = nullptr;                      ///< called once a frame, to grow, turn back ...
    void (*expires)(Projectile& shot) = nullptr;                    ///< called when its time is over; none: disappears
    float size = 1;                                                 ///< initial size
    bool keepsHurting = false;                                      ///< hurts people for as long as they are in it
};

namespace shot {
extern const ShotKind bullet, water, flame, hole, rocket;  // the player's
extern const ShotKind peoples, officers, officersRocket;
}  // namespace shot

struct Launch {
    int by = -1;  ///< a slot, or the soldier's number
    vec3 from{0}, way{0, 0, 1};
    float damage = 0, speed = 0;  ///< 0: the kind's own value
    ObjectRef thing = nullptr;    ///< an existing thing to shoot; none: creates the kind's model
};
Ref<Projectile> shoot(const ShotKind& kind, const Launch& launch);

class Projectile final : public Component {
public:
    const ShotKind* kind = nullptr;
    int owner = -1;
    vec3 way{0, 0, 1};
    vec3 start{0};  ///< where it was shot from
    float damage = 0, speed = 0, thick = 0;
    float timer = 0;                 ///< seconds left
    bool isStuck = false;            ///< stays in its place and still affects people
    bool isBack = false;             ///< flying back
    void rest() { kind = nullptr; }  ///< makes it an ordinary thing again
    void onFrame() override;

private:
    void go(vec3 from, float step);
    bool meetPeople(vec3 from, float reach);
    bool become(Then then, vec3 at);
    std::vector<int> inside_;  ///< the people it is flying through
    bool isFresh_ = true;
};
