// A second eye, for scenes that carry it.
#pragma once
#include "engine/scene/component.h"

class Character;
class Main;

/// Follows somebody from behind and comes nearer where something is in the way. While the sticks rest it looks about by
/// itself. "/Target" turns with the view, at the head of whoever is followed. In a scene without the game it follows
/// "f02_h_ragdoll".
class FPScamera final : public Component {
public:
    int targetNo = 2;                             ///< the slot of the cast that it follows
    float cameraX = 0, cameraY = 0, cameraZ = 2;  ///< metres to the right, up and back
    float focus = 1;                              ///< 0.2..1: the share of that way which it takes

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
    Ref<Character> who;  ///< none in a scene without the game
    ObjectRef target, followed, head;
    float tilt = 10;          ///< degrees that it looks down
    float alpha = 1;          ///< how fast it answers: more while a stick is used
    float speed = 4;          ///< how fast it comes to its place, a second
    float rest = 5;           ///< seconds until the sticks count as resting
    int blocked = 0;          ///< frames since it last changed sides
    bool toTheRight = false;  ///< where it swings while the sticks rest
};
