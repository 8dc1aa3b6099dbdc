// Time in which the game goes on: it stands still while a menu is open.
#pragma once
#include "core/main_manager.h"
#include "engine/routine/routine.h"

/// The next frame in which no menu is open.
inline Routine<> nextPlayedFrame() {
    do co_await nextFrame();
    while (isPaused());
}
