#include "player/actions/prompts.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "character/bystanders.h"
#include "character/character.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"
#include "player/joypad.h"

namespace {
constexpr double longEnough = 1;  // seconds to read a line and press
constexpr double onItsWay = 0.3;  // seconds from seeing a line to pressing its button

bool walksBy(int number) {
    const Ref<Character> who = number > 0 ? person(number - 1) : nullptr;
    return who && isWalking(*who);
}

bool isSince(double moment, double seconds) { return std::abs(timeNow() - moment) < seconds; }
}  // namespace

bool Prompts::Deed::isLike(const Deed& other) const {
    const std::string_view one = what, two = other.what;
    if (one.empty() || two.empty()) return one == two;
    if (isHelp && other.isHelp) return true;                           // all help texts are about the player
    const bool isSame = one.starts_with(two) || two.starts_with(one);  // "Talk in 5 s" becomes "Talk"
    return isSame && (whom < 0 || other.whom < 0 || whom == other.whom);
}

Prompts::Deed Prompts::deedOf(std::string_view text, char letter) {
    const auto isButton = [&](size_t at) { return at + 2 < text.size() && text[at] == '(' && text[at + 2] == ')'; };
    Deed deed;
    size_t at = 0;
    while (at < text.size() && !(isButton(at) && text[at + 1] == letter)) at++;
    for (at += 3; at < text.size() && text[at] != '\n' && !isButton(at); at++)
        if (text[at] < '0' || text[at] > '9') deed.what += text[at];
    while (deed.what.ends_with(' ')) deed.what.pop_back();
    if (deed.what.empty()) return deed;
    if (const size_t whom = text.find(" #"); whom != text.npos) {
        deed.whom = 0;
        for (size_t i = whom + 2; i < text.size() && text[i] >= '0' && text[i] <= '9'; i++)
            deed.whom = deed.whom * 10 + text[i] - '0';
    }
    return deed;
}

bool Prompts::Rival::hasStayed(const Deed& now, double enough) {
    constexpr double blink = 0.2;  // longer than the time between two checks
    if (last != timeNow()) {       // the first check in this frame
        if (!isSince(last, blink) || !now.isLike(deed)) deed = now, since = timeNow();
        last = timeNow();
    }
    return now.isLike(deed) && !isSince(since, enough);
}

/// Notes whether the player is doing anything. If not, changes come from other people.
void Prompts::feel(const Character& player) {
    constexpr float step = 0.3f, turn = 0.97f;        // metres; and the cosine of 14 degrees
    constexpr double settles = 0.8, comesOfIt = 1.5;  // seconds after a step, and after a press
    if (bearing_.hasChanged(player, step, turn) || pushesStick(player)) movedAt_ = timeNow();
    isAtRest_ = !isSince(movedAt_, settles) && !isSince(pressedAt_, comesOfIt);
}

void Prompts::follow(const Character& player) {
    feel(player);
    for (size_t i = 0; i < letters.size(); i++) {
        Button& button = buttons_[i];
        button.isPressed = pressesButton(*player.main, letters[i]);
        if (std::exchange(button.isDown, holdsButton(*player.main, letters[i]))) continue;
        const bool wasSeen = button.before.what.empty() || !isSince(button.since, onItsWay);
        button.meant = wasSeen ? button.now : button.before;
    }
    // Nothing waits during danger, or in a window that has just been opened.
    isLetGo_ = player.main->isZombie || player.itemWindow || player.lockerWindow || player.messageWindow;
    startOver();
}

void Prompts::startOver() {
    hasWaited_ = false;
    for (Button& button : buttons_) button.next = {}, button.willBeOffered = button.isWaitedFor = false;
}

void Prompts::letGo() {
    isLetGo_ = true;
    startOver();
}

bool Prompts::mustWait(std::string_view text, bool takesFrame) {
    if (isLetGo_ || !isAtRest_) return false;
    for (size_t i = 0; i < letters.size(); i++)  // this person was meant when the thumb went down
        if (buttons_[i].isPressed && buttons_[i].meant.whom > 0 && deedOf(text, letters[i]).isLike(buttons_[i].meant))
            return false;
    bool waits = false;
    for (size_t i = 0; i < letters.size(); i++) {
        Button& button = buttons_[i];
        if (button.now.what.empty()) continue;
        const Deed deed = deedOf(text, letters[i]);
        const bool isTaken = deed.what.empty() ? takesFrame && button.isOffered : !deed.isLike(button.now);
        if (!isTaken) continue;
        const double enough = button.isOffered || walksBy(deed.whom) ? longEnough : 0;
        if (button.rival.hasStayed(deed, enough)) continue;
        waits = hasWaited_ = button.isWaitedFor = true;
    }
    return waits;
}

bool Prompts::hasWaitedInVain() const {
    return std::ranges::any_of(buttons_,
                               [](const Button& button) { return button.isWaitedFor && button.next.what.empty(); });
}

void Prompts::show(std::string_view text) {
    for (size_t i = 0; i < letters.size(); i++)
        if (Deed deed = deedOf(text, letters[i]); !deed.what.empty() && !buttons_[i].willBeOffered) {
            buttons_[i].next = std::move(deed);
            buttons_[i].willBeOffered = true;
        }
}

void Prompts::help(std::string_view text) {
    const size_t place = letters.find(text[1]);
    if (place == letters.npos || !buttons_[place].next.what.empty()) return;
    buttons_[place].next = deedOf(text, text[1]);
    buttons_[place].next.isHelp = true;
}

bool Prompts::isMeant(char letter, std::string_view text, bool isHelp) const {
    const size_t place = letters.find(letter);
    if (place == letters.npos) return true;
    const Deed& meant = buttons_[place].meant;
    Deed deed = deedOf(text, letter);
    deed.isHelp = isHelp;
    return meant.what.empty() || deed.what.empty() || deed.isLike(meant);
}

int Prompts::whomPressed() const {
    for (const Button& button : buttons_)
        if (button.isPressed && button.meant.whom > 0) return button.meant.whom;
    return 0;
}

void Prompts::change(Button& button, char letter) const {
    if (!button.next.isLike(button.now)) {
        // Right after an unexpected change, a press still counts for the previous text. Changes caused by the player's
        // own step or press are expected, unless the person named there walks past, or the player is about to jump on
        // the run.
        constexpr double atOnce = 0.1;
        const bool mayJump = letter == 'R' && button.now.isHelp && !isSince(pressedAt_, atOnce);
        const bool isSurprise = isAtRest_ || walksBy(button.now.whom) || mayJump;
        button.before = isSurprise ? button.now : Deed();
        button.since = timeNow();
    }
    button.now = button.next;
    button.isOffered = button.willBeOffered;
}

void Prompts::finish(bool isPressed) {
    if (isPressed)
        pressedAt_ = timeNow();  // the lines disappear for a frame
    else
        for (size_t i = 0; i < letters.size(); i++) change(buttons_[i], letters[i]);
}
