/*
 * Recognises a double press by what the first press changed. follow() compares a snapshot of the
 * player with the one from the frame before; a fitting change within a quarter of a second of the
 * remembered press starts a rest, during which isSecond() is true for the same button. remember()
 * supplies that button and its time, so it has to be called for a press before follow() can judge
 * its effect. The time of the last payment is kept along the way.
 */
#include "player/actions/double_press.h"

#include "character/character.h"
#include "combat/bodies.h"
#include "core/main_manager.h"
#include "engine/scene/scene.h"

DoublePress::Situation DoublePress::situationOf(const Character& player) {
    return {.place = player.object().position(),
            .aboard = player.isMobile || player.isSki || player.isBus || player.object().parent() ||
                      Main::isBlackBoard || player.main->inPrecra,
            .carries = hasBurden(player),
            .sits = player.isSitdown,
            .reads = player.itemWindow || player.lockerWindow,
            .inHand = player.holdItem.get(),
            .money = player.money};
}

bool DoublePress::Situation::isElsewhere(const Situation& before) const {
    constexpr float leap = 3;
    return aboard != before.aboard || carries != before.carries || glm::distance(place, before.place) > leap;
}

// reads is compared with >, so only opening a window counts here; follow() handles closing one
// with B.
bool DoublePress::Situation::hasTaken(const Situation& before) const {
    return inHand != before.inHand || sits != before.sits || reads > before.reads || money < before.money;
}

void DoublePress::follow(const Character& player) {
    constexpr float moment = 0.5f, afterMenu = 0.8f;
    constexpr double atOnce = 0.25;
    const Situation now = situationOf(player);
    rests_ -= frameTime;
    if (now.money < before_.money) paidAt_ = timeNow();
    const bool hasClosed = button_ == 'B' && before_.reads && !now.reads;  // the second press doesn't sell the thing
    const bool isDone = now.isElsewhere(before_) || (button_ == 'A' && now.hasTaken(before_)) || hasClosed;
    // If A is pressed at 10.0 and the hand changes at 10.1, A rests until about 10.6. Other
    // buttons aren't held back.
    if (isDone && std::abs(timeNow() - pressedAt_) < atOnce) rests_ = hasClosed ? afterMenu : moment;
    before_ = now;
}

bool DoublePress::isSecond(char letter, bool isHelp) const {
    constexpr double moment = 0.8;
    const bool changesPosture = letter == 'B' && isHelp && !wasHelp_;
    return button_ == letter && (rests_ > 0 || (changesPosture && std::abs(timeNow() - pressedAt_) < moment));
}

bool DoublePress::hasJustPaid() const {
    // paidAt_ starts at -100, so a game that has just begun doesn't look like a recent payment.
    constexpr double justNow = 8;
    return std::abs(timeNow() - paidAt_) < justNow;
}

void DoublePress::remember(char letter, bool isHelp) {
    button_ = letter;
    wasHelp_ = isHelp;
    pressedAt_ = timeNow();
}
