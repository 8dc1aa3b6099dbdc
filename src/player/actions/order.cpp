// Which actions come before which. In this order belong: what goes on (flight, rides, games), open windows and talks,
// the help line, what is in the hand, places, the thing at hand, bodies, people, counters and shared seats, the own
// body and the bag. What is used where it stands comes before what can be picked up.
#include "player/actions/actions.h"

namespace {
// A line each, so that additions stay apart.
// clang-format off
constexpr const Actions* order[] = {
    &actions::modes,
    &actions::riding,
    &actions::phone,
    &actions::itemWindow,
    &actions::help,
    &actions::takeOff,
    &actions::rides,
    &actions::playground,
    &actions::pickUps,
    &actions::counters,
    &actions::places,
    &actions::seats,
    &actions::gettingOff,
    &actions::ownBody,
    &actions::hands,
    &actions::lookingOver,
    &actions::leap,
};
// clang-format on
}  // namespace

void Character::Player2() {
    if (Main::isGameOver) return;
    if (!Main::isBlackBoard) PlayerControl();
    Moment now(*this);
    for (const Actions* list : order)
        for (Action act : *list) {
            act(now);
            if (now.isOver()) return;
        }
}
