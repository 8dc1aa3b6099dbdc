// Waiting in played time, which stops while a menu is open.
#pragma once
#include "core/main_manager.h"
#include "engine/routine/routine.h"

/// Waits for the next frame without an open menu.
inline Routine<> nextPlayedFrame() {
    do co_await nextFrame();
    while (isPaused());
}
