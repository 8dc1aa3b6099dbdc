// How far the game has been built, and how play began.
#pragma once
#include "engine/scene/component.h"

class Main2;
class Text;

struct StartUp {
    int loadGameMode = 0;        ///< how play begins: 0 anew, 2 and 3 with the first or second saved game
    bool loadComplete = false;   ///< the title stands
    bool loadComplete2 = false;  ///< time passes
    bool loadComplete3 = false;  ///< everybody is there, and play begins
    bool pause = false;          ///< a window is open over the game: people and the clock wait
    bool theWorld = false;       ///< time stands still for everybody but the player
    Ref<Main2> main2;            ///< the landmarks
    Ref<::Text> fpsText;         ///< frames drawn a second, for those who want to see them
    float fpsNow = 60;           ///< frames drawn in the last second; below 5 cars stand still
    long frameCount = 0;         ///< frames drawn when `fpsNow` was measured
    float nextTime = 0;          ///< when `fpsNow` is measured again
    int unLockCount = 0;         ///< things of the wardrobe that may be worn
};
