// The dialog that asks for a yes or no.
#pragma once
#include <string>

class Character;
class Main;

/// What it asks about, and so what a "yes" does.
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
/// Asks whether to leave the title for the desktop.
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
