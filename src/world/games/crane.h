// The crane game: the player steers a claw over a heap of toys.
#pragma once
#include "engine/routine/routine.h"
#include "engine/scene/component.h"

class Body;

/// The claw. This component sits on the zone between its arms. The claw's local position shows how far it has moved.
class CrawTrigger final : public Component {
public:
    /// The steps of a round. The player ends the first two moves with a button.
    enum Step { idle, back, aside, down, closing, up, toChute, forward, opening };
    int crawState = idle;
    ObjectRef craw;                 ///< the head of the claw
    ObjectRef RightCraw, LeftCraw;  ///< its arms, which turn about z
    ObjectRef catchToy;             ///< the toy it holds
    bool hasWon = false;            ///< true if the last round won a toy
    void onStart() override;
    void resetCraw();  ///< moves the claw above the chute, and shuts its arms
    /// Runs one round, from the coin to the chute. The machine finishes it whatever happens to the player.
    Routine<> ToyCrawMoving();

private:
    bool move(vec3 by);  ///< moves the claw; true at the end of the track
    void grab();
    void dropItem();
    float slips_ = 0;  ///< seconds until a badly held toy falls; 0 never
    float held_ = 0;
};

/// A toy that can be won. Its tag is "Toy" while the claw may take it. It gets up after falling over, and some toys
/// walk about.
class toy final : public Component {
public:
    void onStart() override;
    void onFrame() override;

private:
    bool hasRoom(vec3 to) const;
    void stayInside(Body& body);
    bool walks_ = false;
    float speed_ = 0, timer_ = 0;  ///< timer: seconds until it turns
};

/// True for a toy that lies in or in front of the chute, not yet taken.
bool isFreshlyWon(const Object& thing);
/// Gives a toy one of seven poses and one of four faces.
void poseToy(Object& toy);
/// The name that a toy of this model gets when it is won. It is the same for all colours.
Name toyKind(const std::string& model);
/// True for a plush toy. Some have the same name as the cap that looks like them, but sit on the hair.
bool isPlush(const ObjectRef& thing);
