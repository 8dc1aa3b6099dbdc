// Which actions come before which. In this order belong: what goes on (flight, rides, games), open windows and talks,
// what is in the hand, places, the thing at hand, bodies, people, counters and shared seats, the own body and the bag.
// What is used where it stands comes before what can be picked up.
#include "player/actions/actions.h"

namespace {
// A line each, so that additions stay apart.
// clang-format off
constexpr const Actions* order[] = {
    &actions::modes,
    &actions::riding,
    &actions::cardTable,
    &actions::drawing,
    &actions::phone,
    &actions::talking,
    &actions::detonator,
    &actions::handingOver,
    &actions::itemWindow,
    &actions::lockerWindow,
    &actions::callingOut,
    &actions::gifts,
    &actions::powers,
    &actions::closeRange,
    &actions::ballGames,
    &actions::weapons,
    &actions::takeOff,
    &actions::rides,
    &actions::places,
    &actions::ammunition,
    &actions::looseBalls,
    &actions::pets,
    &actions::photoBooth,
    &actions::playground,
    &actions::foodCounters,
    &actions::goods,
    &actions::furniture,
    &actions::pickUps,
    &actions::bodies,
    &actions::people,
    &actions::counters,
    &actions::ways,
    &actions::seats,
    &actions::looks,
    &actions::friendsBacks,
    &actions::friends,
    &actions::ownBody,
    &actions::gettingOff,
    &actions::burdens,
    &actions::hands,
    &actions::lookingOver,
    &actions::leap,
};
// clang-format on

void act(Moment& now) {
    for (const Actions* list : order)
        for (Action one : *list) {
            one(now);
            if (now.isOver()) return;
        }
}
}  // namespace

void Character::Player2() {
    if (Main::isGameOver) return;
    if (!Main::isBlackBoard) PlayerControl();
    Moment now(*this);
    act(now);
    now.showHelp();
}
