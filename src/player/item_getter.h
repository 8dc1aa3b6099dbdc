// What the player can reach: found by walking up to it.
#pragma once
#include "engine/scene/component.h"

class Character;

/// What the hand was freed of, as long as it lies within reach: the player wants something else that is there.
ObjectRef justPutDown();
/// Whoever sits takes what lies on the table before it, first of all what it has just put down there.
bool liesOnTableOf(const Character& sitter, const Object& thing);
/// The line runs over backrests and bedsteads: only a wall or a closed door is in its way.
bool isBehindWall(const Character& who, vec3 place);

/// Sits on a zone ahead of the player's body. Twenty times a second it chooses the thing in there that the player faces
/// and looks at, and tells the player what that is good for: something to pick up or to use, or a place, a door, an
/// animal.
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
    float effort = 0;  ///< to reach it
    float timer = 0;   ///< seconds until it chooses again
    float past = 0;    ///< seconds for which a thing that is out of reach still counts, as (A) went down for it
};
