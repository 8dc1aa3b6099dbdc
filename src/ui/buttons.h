// What the buttons of the panels do: a row for each. A panel's file holds its rows; `Main::onButtonClick` finds them.
#pragma once
#include <optional>
#include <span>

#include "character/character.h"
#include "core/main_manager.h"

/// The first number that a button sends.
enum class UiPanel : int {
    Game,
    TopMenu,
    SetupMenu,
    Kakunin,  ///< the dialog that asks for a yes or no
    Mission,
    SmartPhone,
    CallContact,  ///< of the phone's rows; the button is a cast slot
    ContactTimeline,
    Wardrobe,  ///< the title's list; the button is the item
    DeleteContact,
    Chat,
    Ghost,
    Move,
    Kuji,
    Talk,
    HairColor,
    ClothColor
};

struct PanelButton {
    int button;
    void (*press)(Main& main, Character& player);
};
using PanelButtons = std::span<const PanelButton>;
PanelButtons gameButtons();
PanelButtons titleButtons();
PanelButtons setupButtons();
PanelButtons missionButtons();
PanelButtons phoneButtons();
PanelButtons moveButtons();

/// What the dialog asks about, and so what a "yes" does.
enum class KakuninMode : int {
    none,
    ReturnToTitle,
    WatchAdForItem,
    StartAfterAd,
    LeaveGame,
    Discard,
    DeleteContact,
    Arrange,
    Replace
};
/// Opens the dialog with a question; with KakuninMode::none it only tells something.
void ask(Main& main, KakuninMode mode, const std::string& question);
/// Asks whether to leave the game for the title.
void askForTitle(Main& main);
/// The same from the title, for the desktop.
void askForLeaving(Main& main);
/// Asks whether the furniture in the player's arms is to go for good.
void askForDiscarding(Main& main, const std::string& piece);
/// Asks whether all furniture is to leave its place for the terrace.
void askForArranging(Main& main);
/// Asks whether this game is to take the place of another one that has come as far as that day.
void askForReplacing(Main& main, int slot, int day);
/// Asks whether somebody is to leave the phone's contacts.
void askForDeleting(Main& main, int contact);
void answerDialog(Main& main, bool yes);
/// The window is closed: in the middle of a game this asks, once. False when the program can end.
bool askBeforeLeaving();

/// A button that opens a window, or closes the one that is open. True when it opened.
bool toggleWindow(Main& main, std::string_view panel);
/// The menu of places, times, weather and events.
void toggleMoveMenu(Main& main);
/// On a button of that menu: where it takes the player.
///     "Destination": {"place": "/WayPoint/way2", "turn": 270}
class Destination final : public Component {
public:
    std::string place, boys;    ///< who go to a door of their own, where there is one
    std::optional<float> turn;  ///< towards what one comes for, where the place itself looks elsewhere
    void read(const Data& data) override;
};
/// Warps the player there; false for a button that stands for no place.
bool goTo(Main& main, Character& player, int button);
void switchAutopilot(Character& player);
/// Opens the phone with its contacts, or closes it.
void togglePhone(Main& main, Character& player);
/// The phone is held up as a camera, and put away again.
void raiseCamera(Main& main, Character& player);
void lowerCamera(Main& main, Character& player);
bool isCameraUp(const Main& main);
/// Is this what the question mark has told last?
bool isAdvice(const std::string& line);
/// The buttons that take the camera near and far: whoever dances has them.
void showZoom(bool on);
/// All icons at the top right: whoever walks on has no use for them.
void showIcons(Main& main, bool on);
/// The picture becomes what the settings say.
void showQuality(Main& main);
/// Back to the game.
void closeWindows(Main& main);
ObjectRef panelNamed(std::string_view name);
bool isOpen(std::string_view panel);
/// What covers the game's whole picture, "Flash" or "Dark", thins away from it.
Routine<> thinAway(std::string cover, float seconds);
/// The settings' page of looks is open, and leaves room for the person.
bool choosesLooks();

/// What the title calls a body.
std::string bodyName(int sex, int model);

// The player's looks, a step each; the title and the settings both have buttons for them.
int nextOutfit(const Main& main, const Character& player, int by);
void stepOutfit(Main& main, Character& player, int by);
void stepHairStyle(Main& main, Character& player, int by);
void stepHairColor(Main& main, Character& player);
void stepEyeColor(Main& main, Character& player);
void stepGlasses(Main& main, Character& player);
/// Puts on a thing of the wardrobe, or takes it off, and remembers that.
void putOn(Main& main, int item);
/// Shows what the player's numbers say now.
void refreshLooks(Main& main);

/// `value` moved on within first..last, beginning again behind the last.
inline int next(int value, int last, int first = 0) { return value >= last ? first : value + 1; }
