// The eye of the player: behind the shoulders, and in front of every wall.
#pragma once
#include "engine/scene/component.h"
#include "player/camera_room.h"

class Camera;
class Character;
class Main;

/// Sits on the main camera. The right stick turns it round a point at the player's head; "/Target" shows where it would
/// be without walls. The sticks turn it at once, while it follows the player's steps softly.
class TPSCamera final : public Component {
public:
    float horizontalAngle = 0;  ///< degrees: where it looks, as a compass
    float verticalAngle = 12;   ///< degrees: positive ones look down
    float kick = 0;             ///< by which a shot has lifted the view; it comes down by itself

    void onStart() override;
    void onLateFrame() override;

private:
    struct Wish;
    Wish wish(const Character& player) const;
    void steer(const Character& player, const Wish& wish);
    void turnBehind(const Character& player);
    void findRoom(vec3 look);
    bool isInTheWay(const Character& who, vec3 way) const;
    void thinOut(const Character& player, bool looksOn);
    vec2 mouse() const;
    void place(vec3 position, const quat& rotation);
    void placeInHead(const Character& player, const quat& view);
    /// Both faces are seen, beside the window with all there is to say. False where there is no room for that.
    bool placeBesideTalk(const Character& player);

    Ref<Main> main;
    Ref<Camera> cam;
    ObjectRef target;
    float watched = 0, around = 0;  ///< seconds since a stick was used; degrees that it still goes round the player
    float haste = 0;                ///< 0..1: how long the right stick has been at its rim
    vec2 stick{0};                  ///< the right one, or the mouse of who plays with keys, in this frame
    vec3 Offset{0};                 ///< of the point it looks at from the player's feet, calm however the head bobs
    vec3 follows{0};                ///< where it thinks that the feet are
    vec3 before{0};                 ///< where they were a frame ago
    float distance = 3;
    CameraRoom room;
    float raised = 0;  ///< 0..1: how far it has given up to look down on the player
    bool holdsPhone = false, takesSelfie = false;
    std::vector<Ref<Character>> thin;  ///< whoever stands or stood in the way
    std::vector<ObjectRef> unseen;     ///< in their hands
    bool orbits = false;               ///< in the last frame it looked at the player from outside
    bool fresh = true;                 ///< nothing to follow yet: it takes its place at once
};
