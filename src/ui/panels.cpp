// Which panels are open, and which parts of the game's screen are on show.
#include "engine/scene/scene.h"
#include "engine/ui/widget.h"
#include "ui/buttons.h"

// Null without a canvas or without such a panel, so callers have to check.
ObjectRef panelNamed(std::string_view name) { return Main::canvas ? Main::canvas->childNamed(name) : nullptr; }

bool isOpen(std::string_view panel) {
    ObjectRef found = panelNamed(panel);
    return found && found->isActive();
}

// Fades a picture out over some seconds, then disables it. The name is taken by value because the
// routine goes on after the caller's text may be gone.
Routine<> thinAway(std::string cover, float seconds) {
    const ObjectRef panel = panelNamed("Game"), found = panel ? panel->childNamed(cover) : nullptr;
    const Ref<Picture> picture = found ? found->get<Picture>() : nullptr;
    if (!picture) co_return;
    picture->setEnabled(true);
    // The picture is checked again after each frame, as it may vanish during the wait. With 1 of 2
    // seconds left, the opacity is 0.5.
    for (float left = seconds; left > 0 && picture; left -= frameTime) {
        picture->opacity = left / seconds;
        co_await nextFrame();
    }
    if (picture) picture->setEnabled(false);
}

// Hides the windows but leaves `pause` alone; toggleWindow and closeWindows set it.
void Main::allWindowFalse() {
    // Must happen while the panel is still open, because isOpen is false once it is hidden.
    if (isOpen("SetupMenu")) takeTypedNames();
    stopSound2();
    chatOff();
    for (const char* panel : {"SmartPhone", "SetupMenu", "Move", "Mission", "Kakunin", "Chat", "Ghost"})
        SetActive(canvas, panel, false);
}

// `pause` also tells whether a window is open. If the phone is open, toggling "Move" closes the
// phone and opens nothing; the next press opens "Move". True only if the panel was opened.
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

void showIcons(Main& main, bool on) {
    if (main.ONOFFUI) main.ONOFFUI->setOn(on);
    // Button2 needs more than the other icons: nothing hidden by the player, and no goggles.
    Main::SetActive(panelNamed("Game"), "Button2", on && main.UImode == 0 && Main::vr != Main::gogglesView);
}

// Mode 0 shows all parts that suit the moment, mode 1 leaves the pad buttons and Button10, and
// higher modes hide everything listed. Call it again when the mode, the chat setting or isGameOver
// changes.
void Main::setUImode() {
    constexpr auto chats = [](const Main& main) { return hasOnline() && main.env1.chatOnOff; };
    // The dead and the caught go nowhere, and call nobody.
    constexpr auto plays = [](const Main&) { return !isGameOver; };
    struct Part {
        const char* path;
        int last;  ///< the highest mode that shows it
        bool (*suits)(const Main&) = nullptr;
    };
    // A part without a third entry depends on the mode alone.
    static constexpr Part parts[] = {{"Joypad/PadA", 1},
                                     {"Joypad/PadB", 1},
                                     {"Joypad/PadX", 1},
                                     {"Joypad/PadY", 1},
                                     {"Joypad/PadL", 1},
                                     {"Joypad/PadR", 1},
                                     {"Button2", 0},
                                     {"ONOFF/Button4", 0},
                                     {"ONOFF/Button6", 0},
                                     {"ONOFF/Button7", 0, plays},
                                     {"ONOFF/Button8", 0, chats},
                                     {"ONOFF/Button9", 0, chats},
                                     {"ONOFF/Button10", 1, plays},
                                     {"JoystickL/Base", 0},
                                     {"JoystickL/TouchCursor", 0},
                                     {"JoystickL/Stick", 0},
                                     {"JoystickR/Base", 0},
                                     {"JoystickR/TouchCursor", 0},
                                     {"JoystickR/Stick", 0}};
    ObjectRef game = panelNamed("Game");
    if (!game) return;
    for (const Part& part : parts)
        if (ObjectRef found = game->findPath(part.path, true))
            found->setOn(UImode <= part.last && (!part.suits || part.suits(*this)));
}
