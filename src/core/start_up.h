// How far the game has been loaded, and how it was started.
#pragma once
#include "engine/scene/component.h"

class Main2;
class Text;

struct StartUp {
    int loadGameMode = 0;        ///< 0: a new game; 2 and 3: the first or second saved game
    bool loadComplete = false;   ///< the title is ready
    bool loadComplete2 = false;  ///< time passes
    bool loadComplete3 = false;  ///< all people exist, and the game runs
    bool pause = false;          ///< an open window pauses people and the clock
    bool theWorld = false;       ///< time stands still for everybody but the player; never set
    Ref<Main2> main2;            ///< the landmarks
    Ref<::Text> fpsText;         ///< the frame rate display
    float fpsNow = 60;           ///< frames drawn in the last second; below 5 cars stand still
    long frameCount = 0;         ///< number of drawn frames at the last measurement of `fpsNow`
    float nextTime = 0;          ///< time of the next measurement
    int unLockCount = 0;         ///< number of wardrobe items that can be worn
};
