/*
 * Decides for one frame which texts the player sees and which button press counts. An action calls
 * offer, suggest, refuse or press. The first three ask mustWait before show writes the line, and a
 * press counts only when isPressed accepts it. The flag over_ means that the frame is taken,
 * pressed_ that a button has been used. Both last for one Moment, while doublePress and prompts
 * live at file level and remember earlier frames. showHelp comes last, since it needs to know
 * which buttons were offered and closes the frame for prompts.
 */
#include "player/actions/actions.h"

#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "items/kinds.h"
#include "player/actions/double_press.h"
#include "player/actions/prompts.h"
#include "player/joypad.h"
#include "player/stance.h"
#include "town/purse.h"

namespace {
/// Seconds after which a held (R) lifts the player off.
constexpr float longPress = 0.25f;

DoublePress doublePress;
Prompts prompts;
Ref<Character> whose;  ///< the player that both belong to; a new game starts with new ones

ObjectRef called(const ObjectRef& thing, std::initializer_list<const char*> names) {
    return names.size() == 0 || isCalled(thing, names) ? thing : nullptr;
}
}  // namespace

Moment::Moment(Character& player) : player(player), main(*player.main) {
    // The commas make one statement, so the reset of both memories happens only when the player
    // changes.
    if (whose != &player) whose = &player, doublePress = {}, prompts = {};
    doublePress.follow(player);
    prompts.follow(player);
    if (main.buttonRdown())
        player.heldR += frameTime;
    else if (!main.buttonR())  // in the frame of the release these still show what the press did
        player.heldR = 0, player.hasLifted = false;
}

ObjectRef Moment::thing(std::initializer_list<const char*> names) const { return called(player.pickupItemObj, names); }
ObjectRef Moment::held(std::initializer_list<const char*> names) const { return called(player.holdItem, names); }

// A null place is never near, and a distance of exactly `reach` is already too far.
bool Moment::at(const ObjectRef& place, float reach) const {
    return place && glm::distance(place->position(), player.object().position()) < reach;
}

// Prompts count people from 1, as tag writes them: "#7" is slot 6.
Ref<Character> Moment::whomPressed() { return person(prompts.whomPressed() - 1); }

// The order matters: a press is remembered only after it has passed every check, so a rejected one
// leaves no trace in doublePress. An (R) that has already lifted the player off is no press.
bool Moment::isPressed(char letter, std::string_view text, bool isHelp) const {
    if (!pressesButton(main, letter) || (letter == 'R' && player.hasLifted)) return false;
    if (doublePress.isSecond(letter, isHelp) || !prompts.isMeant(letter, text, isHelp)) return false;
    doublePress.remember(letter, isHelp);
    return true;
}

// Finds each letter between brackets and returns the first one pressed, in the order of the text.
// "(A)Drop (L)Throw" is tested at positions 0 and 8. A text shorter than three characters gives 0.
char Moment::pressedOf(std::string_view text) const {
    for (size_t at = 0; at + 2 < text.size(); at++)
        if (text[at] == '(' && text[at + 2] == ')' && isPressed(text[at + 1], text, false)) return text[at + 1];
    return 0;
}

void Moment::show(std::string_view text, Line line) {
    static std::string shown;  // static, so that no memory is needed in each frame
    shown.clear();
    for (char letter : text)  // removes spaces at the start of a line
        if (letter != ' ' || (!shown.empty() && shown.back() != '\n')) shown += letter;
    // Marks the buttons that this line uses, so that showHelp leaves them out and isFree denies
    // them. (A) isn't in `helped` and is tracked by isAGiven_ instead.
    for (size_t i = 0; i < helped.size(); i++)
        if (text.find(std::string{'(', helped[i], ')'}) != text.npos) isOffered_[i] = true;
    prompts.show(text);
    line == Line::usual ? player.showActionText1(shown) : player.showActionText2(shown);
}

// mustWait has to be asked before over_ is set, because it returns false for a frame that is
// already taken.
char Moment::offer(std::string_view text, std::string_view sound, Line line) {
    if (line == Line::usual && mustWait(text, true)) return 0;  // lasting lines come from the player's own actions
    over_ = true;
    return ask(text, sound, line);
}

char Moment::suggest(std::string_view text, std::string_view sound, Line line) {
    if (mustWait(text, false)) return 0;
    const bool wantsA = text.find("(A)") != text.npos;
    // The first suggestion with (A) claims it, and a second one returns 0 without being shown.
    // Once the frame is taken, the claim is neither checked nor made.
    if (!over_ && wantsA && std::exchange(isAGiven_, true)) return 0;  // a button has only one meaning at a time
    return ask(text, sound, line);
}

// The line is shown first, because isPressed then asks prompts whether the press was meant for
// this text. Without a press over_ stays as it was, which is how suggest leaves the frame to later
// actions.
char Moment::ask(std::string_view text, std::string_view sound, Line line) {
    show(text, line);
    const char button = pressedOf(text);
    if (!button) return 0;
    over_ = pressed_ = true;
    if (!sound.empty()) player.playSound(sound);
    return button;
}

// Right after paying, the price line is dropped. If `text` is empty too, nothing is shown and 0 is
// returned.
char Moment::askForFreeHand(const std::string& thing, int price, std::string text) {
    if (!doublePress.hasJustPaid()) text = freeYourHand(thing, price) + (text.empty() ? "" : "\n") + text;
    return text.empty() ? char(0) : suggest(text, "");
}

void Moment::refuse(std::string_view reason) {
    if (mustWait(reason, true)) return;
    over_ = true;
    show(reason, Line::usual);
}

// Looks up the text that the help line has for this button, so that isPressed can judge the press
// by it. A button without one, such as (A), is judged by an empty text.
bool Moment::press(char letter) {
    const size_t place = helped.find(letter);
    const std::string_view text = place != helped.npos ? help_[place] : "";
    if (!isPressed(letter, text, true)) return false;
    over_ = pressed_ = true;
    return true;
}

// The text must start with its button, as text[1] is read unchecked. help_ keeps only a view of
// it, so the characters must stay alive until showHelp. A text from help() is replaced here, since
// only isWanted_ protects a place.
bool Moment::press(std::string_view text) {
    // The first action that wants the button gets it.
    if (const size_t place = helped.find(text[1]); place != helped.npos && !isWanted_[place]) {
        help_[place] = text;
        isWanted_[place] = true;
        prompts.help(text);
    }
    return press(text[1]);
}

bool Moment::isFree(char letter) const {
    const size_t place = helped.find(letter);
    return !pressed_ && place != helped.npos && !isWanted_[place] && !isOffered_[place];
}

// Fills only an empty place and doesn't set isWanted_. The button therefore stays free, and a
// later press with a text can still take it over.
void Moment::help(std::string_view text) {
    if (const size_t place = helped.find(text[1]); place != helped.npos && help_[place].empty()) {
        help_[place] = text;
        prompts.help(text);
    }
}

bool Moment::isHelped(char letter) const {
    const size_t place = helped.find(letter);
    return place != helped.npos && !help_[place].empty();
}

bool Moment::isNamed(char letter) const { return isFree(letter) && isHelped(letter); }

bool Moment::mustWait(std::string_view text, bool takesFrame) const {
    return !over_ && prompts.mustWait(text, takesFrame);
}

bool Moment::keepsWaiting() const { return !over_ && prompts.hasWaited(); }

// Refuses after a press, since asking all actions again could carry out its effect twice. The
// people already found for this frame are kept; only lines, help texts and claims are reset.
bool Moment::beginsAnew() {
    if (pressed_ || !prompts.hasWaitedInVain()) return false;
    prompts.letGo();
    player.showActionText1("");
    player.showActionText2("");
    help_ = {};
    isWanted_ = isOffered_ = {};
    over_ = isAGiven_ = false;
    return true;
}

void Moment::showHelp() const {
    // Static, so that a frame with a press shows the text of the frame before.
    static std::string text;
    if (!pressed_) {  // otherwise the line would flicker with every press
        text.clear();
        const bool isReading = player.informationWindow;  // the panel needs the space
        if (Main::vr != Main::gogglesView && !Main::isBlackBoard)
            for (size_t i = 0; i < help_.size(); i++)
                if (!help_[i].empty() && !isOffered_[i] && (!isReading || helped[i] == 'L'))
                    (text += text.empty() ? "" : "\n") += help_[i];
        // People who use a touch screen see the icons instead.
        if (!text.empty() && input::lastUsed() == input::Device::gamepad) {
            const std::string start = words("START：メニュー", "START: menus");
            const bool isAlone = text.find('\n') == text.npos;  // otherwise its button would stand beside both lines
            text = isAlone ? start + "\n" + text : text + "\n" + start;
        }
    }
    prompts.finish(pressed_);
    player.showActionStatic(text);
}

// (R) counts as held only from 0.25 seconds on, which leaves shorter presses to isPressed.
bool Moment::hold(char letter) const { return letter == 'R' ? player.heldR >= longPress : holdsButton(main, letter); }

// Looks only at the first bracket. If no single letter is enclosed there, the text comes back
// unchanged.
std::string onButton(char letter, std::string text) {
    const size_t first = text.find('(');
    if (first + 2 < text.size() && text[first + 2] == ')') text[first + 1] = letter;
    return text;
}

// Cuts from "(B)" to the next button or the end, along with the spaces and line breaks before it:
// "(A)Eat (B)Put down" becomes "(A)Eat".
std::string leaveB(const Character& player, std::string text) {
    size_t from = text.find("(B)");
    if (!isLow(player) || from == text.npos) return text;
    const auto isButton = [&](size_t at) { return text[at] == '(' && at + 2 < text.size() && text[at + 2] == ')'; };
    size_t to = from + 3;
    while (to < text.size() && !isButton(to)) to++;
    while (from > 0 && (text[from - 1] == ' ' || text[from - 1] == '\n')) from--;
    return text.erase(from, to - from);
}

std::string tag(const Character& who) { return " #" + std::to_string(who.no + 1) + " " + Character::getName(who.no); }
