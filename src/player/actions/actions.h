// The player's buttons, apart from walking and looking. An action is a function that checks whether it applies, says
// what the player can do, and does it when the button is pressed. An action that offers something takes the frame, and
// later actions aren't asked any more. Each file ends with its list of actions. order.cpp puts the lists in the order
// of their priority.
//     void vault(Moment& now) {
//         if (!now.thing({"vaulting horse"})) return;
//         if (now.offer(wording("(A)跳び箱", "(A)Tobibako "))) now.player.start(now.player.tobibako());
//     }
#pragma once
#include <array>
#include <initializer_list>
#include <span>
#include <string>

#include "character/character.h"
#include "core/main_manager.h"
#include "player/camera/turn_view.h"
#include "ui/texts.h"

/// One frame of the player: what is in reach and in the hand, who is near, and which buttons are pressed.
class Moment {
public:
    explicit Moment(Character& player);

    Character& player;
    Main& main;

    // --- what is there
    /// True if the player stands at this place.
    bool at(const ObjectRef& place, float reach = 1) const;
    /// The thing in reach if it has one of these names; without names, any thing.
    ObjectRef thing(std::initializer_list<const char*> names = {}) const;
    /// The thing in the hand, by the same rule.
    ObjectRef held(std::initializer_list<const char*> names = {}) const;
    /// The nearest visible person, dead or alive, except for people that the player carries or drags. Searched once a
    /// frame.
    Ref<Character> nearest();
    /// The nearest person if they can be touched.
    Ref<Character> other();
    /// The person that the player would talk to or give something: of those who can be touched, the one in the middle
    /// of the picture, then the one the body faces, then the most visible one.
    Ref<Character> listener();
    /// True if this person is in the middle of the picture or in front of the player.
    bool looksAt(const Character& who);
    float distance();  ///< metres to the nearest person; 0 if there is none

    // --- what can be done
    /// The line of the screen for the text: the usual one, or the one for things that last.
    enum class Line : uint8_t { usual, lasting };
    /// Shows what can be done, and takes the frame. Returns the pressed button out of those named in the text, or 0. A
    /// press makes a click, or the sound given.
    char offer(std::string_view text, std::string_view sound = Main::se22, Line line = Line::usual);
    /// The same, but the frame is only taken when a button is pressed.
    char suggest(std::string_view text, std::string_view sound = Main::se22, Line line = Line::usual);
    void refuse(std::string_view reason);  ///< shows why something isn't possible
    /// Shows the price, and that the hand has to be free, unless it holds what was just paid for. `text` is shown
    /// below, and its buttons are returned as by `suggest`, without a click.
    char askForFreeHand(const std::string& thing, int price, std::string text = {});
    /// True if this button is pressed. A press takes the frame.
    bool press(char letter);
    /// True if the button of this text is pressed: "(B)Crouch". The text appears in the help line as long as no earlier
    /// action takes the frame.
    bool press(std::string_view text);
    bool isFree(char letter) const;    ///< no action wants the button, and no other button is pressed
    void help(std::string_view text);  ///< adds a text to the help line, unless another action uses its button
    bool isHelped(char letter) const;  ///< true if the help line shows this button, whatever a press does
    bool isNamed(char letter) const;   ///< true if the help line shows this button and no other action uses it
    /// True while the button is held. Holding (R) to lift off doesn't count as pressing (R).
    bool hold(char letter) const;
    void end() { over_ = true; }  ///< takes the frame without offering anything
    bool isOver() const { return over_; }
    /// True if this text has to wait, because its button shows something newer. `offer` and `suggest` check that
    /// themselves.
    bool mustWait(std::string_view text, bool takesFrame) const;
    bool keepsWaiting() const;  ///< true if a text had to wait in this frame
    /// True if a text had to wait for an offer that has disappeared. All actions are then asked again.
    bool beginsAnew();
    void showHelp() const;

private:
    /// The person named in the line that is being pressed. They are kept even if the line has just changed, since the
    /// thumb was already on its way.
    static Ref<Character> whomPressed();
    bool isPressed(char letter, std::string_view text, bool isHelp) const;
    char pressedOf(std::string_view text) const;
    char ask(std::string_view text, std::string_view sound, Line line);
    void show(std::string_view text, Line line);

    static constexpr std::string_view helped = "BXYRL";  ///< the buttons of the help line, in order
    std::array<std::string_view, helped.size()> help_{};
    std::array<bool, helped.size()> isWanted_{}, isOffered_{};  ///< wanted by a press; offered by a visible line
    Ref<Character> nearest_, listener_;
    float seen_ = -1;  ///< position of the listener in the picture: 1 in the middle, 0 at the side, -1 behind
    bool looked_ = false, listened_ = false, over_ = false, pressed_ = false;
    bool isAGiven_ = false;  ///< (A) belongs to a person or thing beside the player
};

using Action = void (*)(Moment& now);
using Actions = std::span<const Action>;

/// " #7 Saki": the person a text is about.
std::string tag(const Character& who);

/// True if the two stand face to face. Friends beside the player don't count.
bool faces(const Character& player, const Character& who);
/// True if the player faces a person, with the back to this place. The place isn't meant then.
bool turnsBackTo(Moment& now, const Object& place);
/// True if the player is at this counter. If the counter is only a marked place, standing in front of its clerk also
/// counts, with something in between.
bool isAtCounter(const Moment& now, const ObjectRef& counter, int clerksNo);
/// The article on the shelf that the player faces across a counter.
ObjectRef goodBehindCounter(const Character& player);
void buyFromClerk(Character& player, const Object& thing);
/// Gives the clerk the money for something that the player has bought. If the clerk is near, they say thanks.
void payClerk(const Character& player, int clerksNo, const ObjectRef& bought, int price);
/// Turns the camera to look from the head of a lying player, not from the feet.
void lookFromHead(const Character& player);
/// True if the player stands, has both arms free, and has finished the last blow.
bool canStrike(const Moment& now);
/// True if this person crouches, so that others can get on their back.
bool offersBack(const Character& who);
/// Moves a text to another button: "(A)Get off" becomes "(B)Get off".
std::string onButton(char letter, std::string text);
/// Removes the part for (B) if the player is crouching or lying, since (B) is then for standing up.
std::string leaveB(const Character& player, std::string text);
/// " (B)Put down" if the player's arms are full and (A) is used for something else; otherwise empty.
std::string orPutDown(const Character& player);

/// "(A)Eat or put down", for the thing in the hand. Empty if there is none, while eating, and in a bath or a bed.
std::string_view itemMenuLine(const Character& player);
void openItemMenu(Moment& now);

/// The thing on the table in front of this seat. People who stand behind the seat can reach it, too.
ObjectRef onTableBefore(const Object& seat);
std::string pickUpLine(const ObjectRef& thing);  ///< "(A)Pick up apple"
void pickUp(Character& player, const ObjectRef& thing);
/// The thing that the player could steal from the person in front of them. Nothing if they are friends.
ObjectRef loot(Moment& now);
/// "(B)Steal apple", or (R) if (B) is used for "Follow me".
std::string stealingLine(const Character& player, const ObjectRef& thing);
void rob(Character& player, const ObjectRef& thing);

/// Opens the window for speaking to everybody nearby with (Y). Returns the pressed button, which closes the window, or
/// 0.
char chooseCall(Moment& now, std::string_view choices);

void actAsZombie(Moment& now);  ///< replaces all other actions for a zombie; see player/zombie.cpp

/// The lists of actions, one in each file.
namespace actions {
extern const Actions entrances;  ///< doors to walk through, and the way home
extern const Actions doors;      ///< doors and stairs, which always work, so that nobody is locked in
extern const Actions modes, phone, photoBooth, takeOff, itemWindow, lockerWindow, places, playground, goods, furniture,
    pickUps, counters, foodCounters, ways, seats, looks, ownBody, hands, lookingOver, leap;
extern const Actions standingUp;                 ///< standing up from the ground, even if another action has the frame
extern const Actions riding, rides, gettingOff;  ///< while driving; getting on; getting off a moving floor
extern const Actions vehicles;                   ///< the vehicles that are parked in the street
extern const Actions freedHand;  ///< counters, before the thing that the player has put down there to buy something
extern const Actions handingOver, gifts;  ///< food for other players
extern const Actions powers, closeRange;  ///< magic, bow and knives; syringe, knife and lighter
extern const Actions thefts;              ///< after everything else the player may want
extern const Actions detonator, ammunition;
extern const Actions carried;  ///< getting off a person's back, before the things that hang there
/// Actions on other people, alive or dead; and on people in the player's hands.
extern const Actions weapons, bodies, burdens;
extern const Actions talking, callingOut, people, pets;
// Followers don't come between the player and other things.
extern const Actions friends, friendsBacks;
extern const Actions guests;  ///< people the player has called, while a place has the frame
extern const Actions cardTable, drawing;
extern const Actions ballGames, looseBalls;  ///< balls in the hand, and balls that lie around
}  // namespace actions
