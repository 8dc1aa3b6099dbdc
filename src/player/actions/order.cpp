// The order of all actions. First come lasting states (flight, the camera, rides, games), then open windows and talks,
// the thing in the hand, places, the thing in reach, bodies, people, counters and shared seats, and last the player's
// own body and bag. Things that are used in place come before things that can be picked up.
#include <algorithm>

#include "character/information.h"
#include "character/poses.h"
#include "player/actions/actions.h"
#include "player/stance.h"
#include "town/furniture.h"

namespace {
// One line each, so that several people can add lists without conflicts.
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

/// The order while the player carries furniture: putting it down comes first. Only doors, talks and the way home still
/// work.
constexpr const Actions* laden[] = {
    &actions::modes,      &actions::phone,  &actions::talking,  &actions::itemWindow, &actions::entrances,
    &actions::gettingOff, &actions::people, &actions::vehicles, &actions::ownBody,    &actions::hands,
};

/// Actions with the thing in the hand. They are skipped in the pool and the baths, where that thing is put away.
constexpr const Actions* byHand[] = {
    &actions::itemWindow, &actions::gifts,   &actions::powers,     &actions::closeRange,
    &actions::ballGames,  &actions::weapons, &actions::ammunition,
};
bool isLaidAside(const Character& player) { return player.holdItem && !player.holdItem->isOn() && !isOffFeet(player); }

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

/// Closes the panel about a person even if a chair or a counter has the frame.
void closePanel(Moment& now) {
    Character& player = now.player;
    if (!player.informationWindow || !now.isFree('L') || !now.press(wording("(L)情報を閉じる", "(L)Close info")))
        return;
    player.playSound(Main::se22);
    lookOver(player, player.informationNo);
}

/// Lets the player jump with a tap if the help line shows it, even if something else has the frame. In flight mode (R)
/// has to be held.
void leapAnyway(Moment& now) {
    if (now.main.env1.flyMode == 1 && now.isNamed('R'))
        for (Action one : actions::leap) one(now);
}

/// Lets the player stand up in a crowd or at a counter, even if something else has the frame. Not during windows, talks
/// and rides, which show no (R), nor in bed, which shows no (Y).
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
