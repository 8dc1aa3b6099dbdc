// What the player's buttons do, apart from walking and looking. An action is a function: it looks whether it applies,
// says what can be done, and does what is pressed. Whoever offers something has the frame; whoever offers nothing only
// acts, and the next one is asked. Each file ends with its list, and order.cpp puts the lists in their order, which is
// the priority between competing actions.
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

/// One frame of the player: what is in reach, in the hand and beside it, and what is pressed.
class Moment {
public:
    explicit Moment(Character& player);

    Character& player;
    Main& main;

    // --- what is there
    /// Does the player stand there?
    bool at(const ObjectRef& place, float reach = 1) const;
    /// The thing at hand, when it is called one of these; without names, whatever it is.
    ObjectRef thing(std::initializer_list<const char*> names = {}) const;
    /// What the hand holds, asked for in the same way.
    ObjectRef held(std::initializer_list<const char*> names = {}) const;
    /// The nearest person in sight, dead or alive, but nobody whom the player carries or drags. Looked for once a
    /// frame.
    Ref<Character> nearest();
    /// The nearest person, when near enough to touch.
    Ref<Character> other();
    /// Whom a word or a present is for: who is in the middle of the picture, else whom the body faces, else who is seen
    /// best, of those near enough to touch.
    Ref<Character> listener();
    bool looksAt(const Character& who);  ///< is that one in the middle of the picture, or before the player?
    float distance();                    ///< to the nearest person, in metres; 0 when there is none

    // --- what can be done
    /// Which of the lines on the screen says it: most things, or what goes on for a while.
    enum class Line : uint8_t { usual, lasting };
    /// Says what can be done, and answers which of the buttons that the text names is pressed; 0 for none. The press is
    /// heard: a click, or the sound that the deed has.
    char offer(std::string_view text, std::string_view sound = Main::se22, Line line = Line::usual);
    /// Offers something, but leaves the frame to the others until something is pressed.
    char suggest(std::string_view text, std::string_view sound = Main::se22, Line line = Line::usual);
    void refuse(std::string_view reason);  ///< says why not
    /// Tells what it would cost, unless the hand is full of what has just been paid for. What can be done with that
    /// instead stands below, and is answered as `suggest` does, but for the click.
    char askForFreeHand(const std::string& thing, int price, std::string text = {});
    /// Is this button pressed? A press has the frame.
    bool press(char letter);
    /// Is the button of this line pressed, which is free wherever one stands, "(B)Crouch"? The help line names it as
    /// long as nothing that comes before takes the frame.
    bool press(std::string_view text);
    bool isFree(char letter) const;    ///< so far nothing wants it, and nothing else is pressed
    void help(std::string_view text);  ///< names it in the help line, unless a press of the button does something else
    bool isHelped(char letter) const;  ///< in the help line, whatever a press does
    bool isNamed(char letter) const;   ///< in the help line, and nothing else wants that button
    /// Is it held down? An (R) that has lifted the player off is no press of (R).
    bool hold(char letter) const;
    void end() { over_ = true; }  ///< the frame is taken, though nothing is offered
    bool isOver() const { return over_; }
    /// Would this take a button from what has only just been shown? `offer` and `suggest` ask it themselves, and offer
    /// nothing then.
    bool mustWait(std::string_view text, bool takesFrame) const;
    bool keepsWaiting() const;  ///< has anything had to, in this frame?
    /// Has something been kept waiting for an offer that isn't there any more? Then all are asked once more.
    bool beginsAnew();
    void showHelp() const;

private:
    /// Who stood in the line that is pressed in this frame: the thumb was on its way there. None for other lines.
    static Ref<Character> whomPressed();
    bool isPressed(char letter, std::string_view text, bool isHelp) const;
    char pressedOf(std::string_view text) const;
    char ask(std::string_view text, std::string_view sound, Line line);
    void show(std::string_view text, Line line);

    static constexpr std::string_view helped = "BXYRL";  ///< buttons of the help line, in their order
    std::array<std::string_view, helped.size()> help_{};
    std::array<bool, helped.size()> isWanted_{}, isOffered_{};  ///< by a press; by a line that is shown
    Ref<Character> nearest_, listener_;
    float seen_ = -1;  ///< how far ahead of the eye the listener is: 1 in its line, 0 beside, -1 behind
    bool looked_ = false, listened_ = false, over_ = false, pressed_ = false;
    bool isAGiven_ = false;  ///< to somebody or something beside the player
};

using Action = void (*)(Moment& now);
using Actions = std::span<const Action>;

/// " #7 Saki": whom a prompt is about.
std::string tag(const Character& who);

/// Do they stand face to face? Friends are beside the player all the time.
bool faces(const Character& player, const Character& who);
/// Has the player its back to a place, and somebody before it? Then it doesn't mean the place.
bool turnsBackTo(Moment& now, const Object& place);
/// Does the player stand before a counter? Where that is only a place, also right before its clerk, with something in
/// between.
bool isAtCounter(const Moment& now, const ObjectRef& counter, int clerksNo);
/// What is for sale on the shelf that the player faces over a counter.
ObjectRef goodBehindCounter(const Character& player);
void buyFromClerk(Character& player, const Object& thing);
/// For whatever the player buys in a store, from the clerk or from a shelf: the clerk says thanks, if near enough.
void payClerk(const Character& player, int clerksNo, const ObjectRef& bought, int price);
/// Whoever lies down isn't looked at from the feet.
void lookFromHead(const Character& player);
/// On its own feet, with both arms free, and over with the last blow.
bool canStrike(const Moment& now);
/// Crouches, so that one can get on its back.
bool offersBack(const Character& who);
/// "(B)Get off" for "(A)Get off", where (A) is something else.
std::string onButton(char letter, std::string text);
/// A line without what (B) is for, when the player is low: there (B) is for getting up.
std::string leaveB(const Character& player, std::string text);
/// " (B)Put down" for whoever has its arms full, where (A) is about something else; otherwise nothing.
std::string orPutDown(const Character& player);

/// "(A)Eat or put down" for what the hand holds; nothing when it holds nothing, or rests.
std::string_view itemMenuLine(const Character& player);
void openItemMenu(Moment& now);

/// What whoever sits there would find before it. Whoever stands behind the seat reaches over it.
ObjectRef onTableBefore(const Object& seat);
std::string pickUpLine(const ObjectRef& thing);  ///< "(A)Pick up apple"
void pickUp(Character& player, const ObjectRef& thing);
/// What the player could snatch from whom it faces; none from friends.
ObjectRef loot(Moment& now);
/// "(B)Steal apple"; (R) with whoever would listen, for there (B) asks along.
std::string stealingLine(const Character& player, const ObjectRef& thing);
void rob(Character& player, const ObjectRef& thing);

/// (Y) opens a window of words to all who are near. Answers what is pressed there, which closes it; 0 for nothing.
char chooseCall(Moment& now, std::string_view choices);

void actAsZombie(Moment& now);  ///< instead of everything else; see player/zombie.cpp

/// The lists, a file each.
namespace actions {
extern const Actions entrances;  ///< ways that lead through doors, and home
extern const Actions doors;      ///< doors and stairs: what nobody may be locked in by
extern const Actions modes, phone, photoBooth, takeOff, itemWindow, lockerWindow, places, playground, goods, furniture,
    pickUps, counters, foodCounters, ways, seats, looks, ownBody, hands, lookingOver, leap;
extern const Actions standingUp;                 ///< from the ground, where something else has the frame
extern const Actions riding, rides, gettingOff;  ///< while one drives; getting on; off a moving floor
extern const Actions vehicles;                   ///< of the rides, those that stand in the street
extern const Actions freedHand;                  ///< counters, before what was put down there to buy something
extern const Actions handingOver, gifts;         ///< food for those who play elsewhere
extern const Actions powers, closeRange;         ///< magic, bow and knives; needle, blade and flame
extern const Actions thefts;                     ///< after all that one may have come for
extern const Actions detonator, ammunition;
extern const Actions carried;                   ///< on a back: off it, before what hangs there
extern const Actions weapons, bodies, burdens;  ///< what is done to others, alive and dead; what the hands drag
extern const Actions talking, callingOut, people, pets;
// Who comes along doesn't stand between the player and what it came for.
extern const Actions friends, friendsBacks;
extern const Actions guests;  ///< whom the player has called, where a place has the frame
extern const Actions cardTable, drawing;
extern const Actions ballGames, looseBalls;  ///< what the hand holds for a game; what lies about
}  // namespace actions
