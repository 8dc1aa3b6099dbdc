// The dialog with a yes or no question.
#pragma once
#include <string>

class Character;
class Main;

/// The question, which decides what "yes" does.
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
/// Opens the dialog. With KakuninMode::none it only shows a message.
void ask(Main& main, KakuninMode mode, const std::string& question);
/// Asks whether to leave the game and return to the title.
void askForTitle(Main& main);
/// Asks whether to quit at the title.
void askForLeaving(Main& main);
/// Asks whether to throw away the furniture in the player's arms.
void askForDiscarding(Main& main, const std::string& piece);
/// Asks whether to move all furniture to the terrace.
void askForArranging(Main& main);
/// Asks whether to overwrite another saved game, which has reached this day.
void askForReplacing(Main& main, int slot, int day);
/// Asks whether to delete a contact from the phone.
void askForDeleting(Main& main, int contact);
void answerDialog(Main& main, bool yes);
/// Called when the window is being closed. During a game it asks once. False if the program may end.
bool askBeforeLeaving();
