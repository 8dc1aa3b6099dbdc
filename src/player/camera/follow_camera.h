// A second camera, for scenes that have one.
#pragma once
#include "engine/scene/component.h"

class Character;
class Main;

/// Follows a person from behind, and comes nearer where something blocks the view. While the sticks rest, it turns by
/// itself. "/Target" is at the person's head and turns with the view. Without a running game it follows
/// "f02_h_ragdoll".
class FPScamera final : public Component {
public:
    int targetNo = 2;                             ///< slot of the person that it follows
    float cameraX = 0, cameraY = 0, cameraZ = 2;  ///< metres to the right, up and back
    float focus = 1;                              ///< 0.2..1: the share of that distance that is free

    void onStart() override;
    void onLateFrame() override;
    void onTouch(const Touch& touch) override;
    void onTouchStay(const Touch& touch) override { onTouch(touch); }
    void read(const Data& data) override;

private:
    bool findWhom();
    void choosePlace(bool walks);
    void turn(vec2 stick);
    bool isBlocked() const;
    void lookAbout(bool rests);
    vec3 offset() const;

    Ref<Main> main;
    Ref<Character> who;  ///< none without a running game
    ObjectRef target, followed, head;
    float tilt = 10;          ///< degrees that it looks down
    float alpha = 1;          ///< how fast it answers: more while a stick is used
    float speed = 4;          ///< how fast it approaches its place, a second
    float rest = 5;           ///< seconds until the sticks count as resting
    int blocked = 0;          ///< frames that the view was blocked since it last changed sides
    bool toTheRight = false;  ///< where it swings while the sticks rest
};
