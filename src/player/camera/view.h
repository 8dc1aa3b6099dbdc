// What a view of the player's camera gets, and what it answers.
#pragma once
#include <functional>
#include <optional>

#include "engine/render/camera.h"
#include "player/camera/auto_turn.h"
#include "player/camera/collision/eye_ways.h"
#include "player/camera/desired_pose.h"
#include "player/camera/fight_view.h"
#include "player/camera/follow_target.h"
#include "player/camera/look_input.h"

class Character;

/// A picture of the game, and what the fader and the automatic turns respect in the frame after it.
struct Framing {
    vec3 position{0};
    quat rotation{1, 0, 0, 0};
    float fieldOfView = usualField;
    // These four are explained in Camera.
    vec3 subject{0};
    float through = 0;
    std::array<vec4, 2> cuts = Camera::uncut;
    std::array<vec4, 8> pieces = Camera::noPieces;

    float playerSolid = 1;      ///< 0..1: how much of the player is drawn
    bool showsPlayer = false;   ///< from outside: people and things that block the view of the player fade
    bool isPhoto = false;       ///< through a phone: people without a face in the picture fade
    bool showsCrane = false;    ///< people who stand close to the crane fade
    bool playerStands = false;  ///< people who block the view fade completely then
    float closeness = 0;        ///< 0 with enough room behind the player, 1 without any
    bool keepsHeading = false;  ///< the autopilot doesn't turn this view
};

/// What the views get: the parts of the camera as they are in this frame.
struct Shot {
    Character& player;
    const Camera& camera;  ///< where the last frame has left it
    const Framing& last;   ///< that frame's picture
    LookInput& look;
    FollowTarget& target;
    AutoTurn& turn;
    FightView& fight;
    DesiredPose& desired;
    Ref<Character> partner;  ///< the person that the player talks with or was beaten by; is never faded
};

/// Answers with a picture, or with nothing if the view doesn't apply now.
using CameraView = std::function<std::optional<Framing>(Shot& now)>;

/// All views, in the order in which they are asked. See order.cpp.
std::vector<CameraView> cameraViews();
