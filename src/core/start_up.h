// How far the game has been built, and how play began.
#pragma once
#include "engine/scene/component.h"

class Main2;
class Text;

struct StartUp {
    /// How play starts: 0 new game, 2 load save slot 1, 3 load save slot 2; set by the top menu's buttons only
    /// while loadComplete is true, read by Main::StartSpawns
    int loadGameMode = 0;
    /// The start step has finished; every character's per-frame step, the IK pass, the camera and all UI buttons
    /// wait for it
    bool loadComplete = false;
    bool loadComplete2 = false;  ///< Set at the end of Main::onStart; Main::onFrame does nothing before it
    /// The cast is complete (set by Main::StartSpawns); the hourly jobs of the clock and the characters' per-frame
    /// steps wait for it
    bool loadComplete3 = false;
    /// The game is paused: set while a video ad plays and while the mission or phone window is open; characters'
    /// animators stop and the clock, the after-school check and the Boost countdown wait
    bool pause = false;
    bool theWorld = false;  ///< Time stop: while true every NPC's per-frame step returns at once
    Ref<Main2> main2;       ///< The landmark and seat registry
    long frameCount = 0;    ///< Frames drawn until the last measurement of their rate
    float nextTime = 0;
    /// Frame rate measured over the last real second by Main::onFrame; traffic cars stand still below 5
    float fpsNow = 60;
    Ref<::Text> fpsText;  ///< Frame-rate display
    int unLockCount = 0;  ///< Input of the content gate Main::caniOS
};
