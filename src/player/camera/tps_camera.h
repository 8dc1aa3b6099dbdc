// The player's camera.
#pragma once
#include "engine/scene/component.h"
#include "player/camera/fader.h"
#include "player/camera/view.h"

class Main;

/// Sits on the main camera. Each frame it asks the views in order, and shows the picture of the first that answers.
/// "/Target" shows where the camera would be without walls.
class TPSCamera final : public Component, public LookInput {
public:
    void onStart() override;
    void onLateFrame() override;

private:
    Shot shotOf(Character& player);
    void showFaces(const Character& player) const;
    void show(const Framing& picture);

    Ref<Main> main;
    Ref<Camera> cam;
    ObjectRef target;
    FollowTarget follow_;
    AutoTurn turn_;
    FightView fight_;
    DesiredPose desired_;
    Fader fader_;
    std::vector<CameraView> views_ = cameraViews();
    Framing shown_;           ///< the last picture
    Ref<Character> partner_;  ///< see `Shot::partner`
};
