// The crane game: a claw that is steered over a heap of toys.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Body;

/// On the zone between the arms of the claw. The claw hangs in the machine: its local position tells how far it went.
class CrawTrigger final : public Component {
public:
    /// What the machine does; the player's presses end the first two moves early.
    enum Step { idle, back, aside, down, closing, up, toChute, forward, opening };
    int crawState = idle;
    ObjectRef craw;                 ///< the head of the claw
    ObjectRef RightCraw, LeftCraw;  ///< its arms, which turn about z
    ObjectRef catchToy;             ///< what it holds
    bool hasWon = false;            ///< in the last round: a toy fell into the chute
    void onStart() override;
    void resetCraw();  ///< back over the chute, arms shut
    /// One round, from the coin to the chute. The machine finishes it, whatever happens to who has paid.
    Routine<> ToyCrawMoving();

private:
    bool move(vec3 by);  ///< along the machine; true at the end of the way
    void grab();
    void dropItem();
    float slips_ = 0;  ///< seconds until a toy that is held badly falls; 0 for never
    float held_ = 0;
};

/// A toy that can be won. Its tag is "Toy" as long as a claw may take it. It gets up when it has fallen over, and some
/// toddle about.
class toy final : public Component {
public:
    void onStart() override;
    void onFrame() override;

private:
    bool hasRoom(vec3 to) const;
    void stayInside(Body& body);
    bool walks_ = false;
    float speed_ = 0, timer_ = 0;  ///< seconds until it turns
};

/// Lies in the chute or before it, and nobody has taken it yet.
bool isFreshlyWon(const Object& thing);
/// One of seven ways to stand, and of four faces.
void poseToy(Object& toy);
/// What hands call a toy, whatever its colour.
Name toyKind(const std::string& model);
/// One of those that are called as the cap that looks like them: it sits on the hair instead.
bool isPlush(const ObjectRef& thing);
