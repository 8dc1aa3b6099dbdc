// Which actions come before which. In this order belong: what goes on (flight, the camera, rides, games), open windows
// and talks, what is in the hand, places, the thing at hand, bodies, people, counters and shared seats, the own body
// and the bag. What is used where it stands comes before what can be picked up.
#include <algorithm>

#include "character/information.h"
#include "character/poses.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "town/furniture.h"

namespace {
// A line each, so that additions stay apart.
// clang-format off
constexpr const Actions* order[] = {
    &actions::modes,
    &actions::phone,
    &actions::riding,
    &actions::cardTable,
    &actions::drawing,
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
    &actions::carried,
    &actions::ammunition,
    &actions::looseBalls,
    &actions::pets,
    &actions::photoBooth,
    &actions::playground,
    &actions::foodCounters,
    &actions::goods,
    &actions::furniture,
    &actions::freedHand,
    &actions::pickUps,
    &actions::bodies,
    &actions::people,
    &actions::counters,
    &actions::ways,
    &actions::seats,
    &actions::looks,
    &actions::thefts,
    &actions::friendsBacks,
    &actions::friends,
    &actions::guests,
    &actions::ownBody,
    &actions::gettingOff,
    &actions::burdens,
    &actions::hands,
    &actions::lookingOver,
    &actions::leap,
};
// clang-format on

/// Whoever has furniture in the arms puts it down before anything else, but for doors, talks and the way home.
constexpr const Actions* laden[] = {
    &actions::modes,      &actions::phone,  &actions::talking,  &actions::itemWindow, &actions::entrances,
    &actions::gettingOff, &actions::people, &actions::vehicles, &actions::ownBody,    &actions::hands,
};

/// In the pool and the baths what the hand held is laid aside: nobody strikes with it, or shoots.
constexpr const Actions* byHand[] = {
    &actions::itemWindow, &actions::gifts,   &actions::powers,     &actions::closeRange,
    &actions::ballGames,  &actions::weapons, &actions::ammunition,
};
bool isLaidAside(const Character& player) {
    return player.holdItem && !player.holdItem->isOn() && !player.isBath && !isOffFeet(player);
}

void act(Moment& now) {
    const std::span<const Actions* const> lists =
        carriesFurniture(now.player) ? std::span<const Actions* const>(laden) : std::span<const Actions* const>(order);
    const bool rests = isLaidAside(now.player);
    for (const Actions* list : lists)
        for (Action one : *list) {
            if (rests && std::ranges::find(byHand, list) != std::end(byHand)) break;
            one(now);
            if (now.isOver()) return;
        }
}

/// The panel about somebody can also be closed beside a chair or a counter, which have the frame.
void closePanel(Moment& now) {
    Character& player = now.player;
    if (!player.informationWindow || !now.isFree('L') || !now.press(wording("(L)情報を閉じる", "(L)Close info")))
        return;
    player.playSound(Main::se22);
    lookOver(player, player.informationNo);
}

/// The screen names it, so a tap jumps also beside somebody or something that has the frame. Who flies holds (R).
void leapAnyway(Moment& now) {
    if (now.main.env1.flyMode == 1 && now.isNamed('R'))
        for (Action one : actions::leap) one(now);
}

/// Whoever crouches in a crowd, or before a counter, isn't kept down by what is offered there. Windows, talks and rides
/// leave (R) unnamed, and in bed (Y).
void standUpAnyway(Moment& now) {
    if (now.isFree('B') && now.isHelped(mustGetUpFirst(now.player) ? 'Y' : 'R'))
        for (Action one : actions::standingUp) one(now);
}
}  // namespace

void Character::Player2() {
    Moment now(*this);
    act(now);
    if (now.beginsAnew()) act(now);
    closePanel(now);
    standUpAnyway(now);
    for (Action one : actions::guests) one(now);
    leapAnyway(now);
    now.showHelp();
}
