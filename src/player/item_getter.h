// Finds the things in the player's reach.
#pragma once
#include "engine/scene/component.h"

class Character;

/// The thing that the player has just put down, while it is in reach. Other things there are preferred.
ObjectRef justPutDown();
/// True if the thing lies on the table in front of the sitting person, who can take it.
bool liesOnTableOf(const Character& sitter, const Object& thing);
/// True if a wall or a closed door is in between. Backrests and bed frames don't count.
bool isBehindWall(const Character& who, vec3 place);

/// Attached to a zone in front of the player. Twenty times a second it chooses the thing in the zone that the player
/// faces and looks at, and stores what can be done with it: a thing to pick up or use, a place, a door, or an animal.
class itemGetter final : public Component {
public:
    void onStart() override;
    void onFrame() override;
    void onTouchStay(const Touch& touch) override;
    void onTouchEnd(const Touch& touch) override;

private:
    float effortFor(const Object& thing) const;
    void take(Object& thing);
    void clear();
    bool isPressedFor() const;

    Ref<Character> cc;
    ObjectRef best;
    float effort = 0;  ///< the value of `effortFor` for `best`
    float timer = 0;   ///< seconds until the next choice
    float past = 0;    ///< seconds for which a thing out of reach still counts, because (A) went down for it
};
