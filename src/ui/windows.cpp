/*
 * Finds panels by name under the canvas and opens or closes them along with the game's pause.
 * toggleWindow() flips the pause first, then closes the listed panels, and shows the requested one
 * only if the game is now paused. Fading a cover is a routine that runs over several frames.
 */
#include "ui/windows.h"

#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"

ObjectRef panelNamed(std::string_view name) { return Main::canvas ? Main::canvas->childNamed(name) : nullptr; }

bool isOpen(std::string_view panel) {
    ObjectRef found = panelNamed(panel);
    return found && found->isActive();
}

Routine<> thinAway(std::string cover, float seconds) {
    const ObjectRef panel = panelNamed("Game"), found = panel ? panel->childNamed(cover) : nullptr;
    const Ref<Picture> picture = found ? found->get<Picture>() : nullptr;
    if (!picture) co_return;
    picture->setEnabled(true);
    // The picture is tested again after each wait, as it may vanish between frames.
    for (float left = seconds; left > 0 && picture; left -= frameTime) {
        picture->opacity = left / seconds;
        co_await nextFrame();
    }
    if (picture) picture->setEnabled(false);
}

void Main::allWindowFalse() {
    // Names are taken over while the panel is still open.
    if (isOpen("SetupMenu")) takeTypedNames();
    stopSound2();
    chatOff();
    for (const char* panel : {"SmartPhone", "SetupMenu", "Move", "Mission", "Kakunin", "Chat", "Ghost"})
        SetActive(canvas, panel, false);
}

bool toggleWindow(Main& main, std::string_view panel) {
    main.pause = !main.pause;
    main.allWindowFalse();
    if (main.pause) Main::SetActive(Main::canvas, panel, true);
    return main.pause;
}

void closeWindows(Main& main) {
    main.pause = false;
    main.allWindowFalse();
}
